public sealed partial class DebugController
{
    private const string RecurringEventKey = "RecurringEvent";

    /// <summary>Puts a button into the list that opens the testers' pages of an event, if it has some.</summary>
    public void LoadFeatureTestPopup(int id)
    {
        if (id == FeatureIDs.PoolRace)
            AddDebugOption(
                RecurringEventKey + id,
                new("Open Pool Race Test Popup", new("33-RecurringEvent"), () => OpenFeatureTestPopup(id))
            );
    }

    public void RemoveRecurringEventDebugOption(int id) => RemoveDebugOption(RecurringEventKey + id);

    public static void OpenFeatureTestPopup(int id)
    {
        if (id == FeatureIDs.HotSales)
            TesterPopup.Open("HotSalesTesterPopup", HotSalesTester.Instance);
        else if (id == FeatureIDs.PoolRace)
            TesterPopup.Open("PoolRaceTestPopup", RaceTesterLog.Instance);
    }
}

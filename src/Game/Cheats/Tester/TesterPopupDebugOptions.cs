public sealed partial class DebugPanelController
{
    private const string FeatureStatePopupOptionKeyPrefix = "RecurringEvent";

    public void AddOptionToOpenTesterPopup(int eventId)
    {
        if (eventId == FeatureIDs.PoolRace)
            AddDebugOption(
                FeatureStatePopupOptionKeyPrefix + eventId,
                new("Open Pool Race Test Popup", new("33-RecurringEvent"), () => OpenFeatureStatePopup(eventId))
            );
    }

    public void RemoveOptionToOpenTesterPopup(int eventId) => RemoveDebugOption(FeatureStatePopupOptionKeyPrefix + eventId);

    public static void OpenFeatureStatePopup(int eventId)
    {
        if (eventId == FeatureIDs.HotSales)
            TesterPopup.Open("HotSalesTesterPopup", HotSalesTesterLog.Instance);
        else if (eventId == FeatureIDs.PoolRace)
            TesterPopup.Open("PoolRaceTestPopup", RaceTesterLog.Instance);
    }
}

public sealed partial class DebugPanelController
{
    /// <summary>
    /// Followed by the event ID, this forms the key under which an option is added and removed
    /// again, so both methods must build it alike.
    /// </summary>
    private const string FeatureStatePopupOptionKeyPrefix = "RecurringEvent";

    public void AddOptionToOpenFeatureStatePopup(int eventId)
    {
        // Other events get no option, although OpenFeatureStatePopup can also open the popup for
        // HotSales.
        if (eventId == FeatureIDs.PoolRace)
            AddDebugOption(
                FeatureStatePopupOptionKeyPrefix + eventId,
                new("Open Pool Race Test Popup", new("33-RecurringEvent"), () => OpenFeatureStatePopup(eventId))
            );
    }

    public void RemoveOptionToOpenFeatureStatePopup(int eventId) => RemoveDebugOption(FeatureStatePopupOptionKeyPrefix + eventId);

    public static void OpenFeatureStatePopup(int eventId)
    {
        // Pairs each view with the log that supplies its countdown; other IDs open nothing.
        if (eventId == FeatureIDs.HotSales)
            FeatureStatePopup.Open("HotSalesTesterPopup", HotSalesTesterLog.Instance);
        else if (eventId == FeatureIDs.PoolRace)
            FeatureStatePopup.Open("PoolRaceTestPopup", RaceTesterLog.Instance);
    }
}

public sealed partial class DebugPanelController
{
    /// <summary>
    /// The key is this prefix and the event ID. Adding and removing must build it the same way, or
    /// the option would stay in the panel.
    /// </summary>
    private const string TesterPopupOptionKeyPrefix = "RecurringEvent";

    public void AddOptionToOpenTesterPopup(int eventId)
    {
        // Only this event gets an option. The HotSales popup is opened by calling OpenTesterPopup
        // directly.
        if (eventId == FeatureIDs.PoolRace)
            AddDebugOption(
                TesterPopupOptionKeyPrefix + eventId,
                new("Open Pool Race Test Popup", new("33-RecurringEvent"), () => OpenTesterPopup(eventId))
            );
    }

    public void RemoveOptionToOpenTesterPopup(int eventId) => RemoveDebugOption(TesterPopupOptionKeyPrefix + eventId);

    public static void OpenTesterPopup(int eventId)
    {
        // The view name and the log that gives the remaining time belong together; an unknown ID
        // does nothing.
        if (eventId == FeatureIDs.HotSales)
            TesterPopup.Open("HotSalesTesterPopup", HotSalesTesterLog.Instance);
        else if (eventId == FeatureIDs.PoolRace)
            TesterPopup.Open("PoolRaceTestPopup", RaceTesterLog.Instance);
    }
}

namespace RibbonRoom;

/// <summary>
/// Manages board weeks, the events with a board of their own. The save keeps a finished event run until its end popup was shown.
/// </summary>
public sealed partial class BoardWeekHandler : FeatureHandlerBase, IBoardWeeks
{
    private const string EventReopeningTimeKeyPrefix = "board_week_closed_until_";
    private const long NoScheduledWeek = 0;

    private BoardWeeksConfig _config = new();
    private FeatureCalendarConfig? _featureCalendar;

    /// <summary>All enabled events and the event that the player has started, sorted by their start.</summary>
    private List<BoardWeekConfig> _weekConfigs = [];

    /// <summary>The running event. If several events could run, this is the first to start.</summary>
    public BoardWeekConfig? RunningWeekConfig
    {
        get
        {
            foreach (var week in _weekConfigs)
                if (IsWeekAnnouncedOrRunning(week))
                    return week;
            return null;
        }
    }

    /// <summary>The event whose board the player is on, even if it has ended, or else the running event.</summary>
    public BoardWeekConfig? ShownOrRunningWeekConfig =>
        CurrentGame.ShownEventRun is { Index: var index } ? FindWeekConfig(index) : RunningWeekConfig;

    public BoardWeekEntity? ShownOrRunningWeekEntity =>
        ShownOrRunningWeekConfig is { } week ? Player.FindBoardWeekEntity(week.Index) : null;

    private static PlayerSave Player => CurrentGame.Player!;
    private static long NowMs => DateUtils.GetCurrentUnixMilliseconds();

    public BoardWeekConfig? FindWeekConfig(int boardWeekId) => _weekConfigs.Find(week => week.Index == boardWeekId);

    public override void Initialize()
    {
        RestartUnfinishedEventTutorials();
        base.Initialize();
    }

    /// <summary>Closes an event for one day if its board could not be loaded.</summary>
    public static void CloseEventForOneDay(int boardWeekId) =>
        KeyValueStore.SetInt(EventReopeningTimeKeyPrefix + boardWeekId, (NowMs + DateUtils.MsPerDay) / 1000);

    public bool IsEventPlayable()
    {
        var week = RunningWeekConfig;
        if (week == null || !IsUnlockLevelReached(week))
            return false;
        return GetEventTheme(week.Index) != null && week.EventStartUnix <= NowMs;
    }

    /// <summary>Returns true if the player has the required level or has already been on the event's board.</summary>
    public static bool IsUnlockLevelReached(BoardWeekConfig weekConfig) =>
        Player.User.Level >= weekConfig.EventLevel || Player.FindBoardWeekEntity(weekConfig.Index) is { IsInitialized: true };

    /// <summary>Returns the package that the running event offers, or null if the player cannot buy it.</summary>
    public ShopTieredPackage? FindAvailableEventOffer()
    {
        if (!IAPController.CanTakePayments)
            return null;
        var week = ShownOrRunningWeekConfig;
        if (week == null || NowMs >= week.GetEventEndUnixMs())
            return null;
        var eventRun = ShownOrRunningWeekEntity;
        if (eventRun == null || eventRun.IsEventFinished || eventRun.GetPurchasedPackageCount() >= week.OfferMaxPurchase)
            return null;
        return IAPController.GetPackagesConfig().FindBoardEventOfferPackage(week.ActiveOfferPackageID);
    }

    private static bool IsWeekAnnouncedOrRunning(BoardWeekConfig weekConfig)
    {
        if (weekConfig.TeaserStartUnix >= NowMs)
            return false;

        if (IsEventClosed(weekConfig.Index) || NowMs >= weekConfig.GetEventEndUnixMs())
            return false;
        var eventRun = Player.FindBoardWeekEntity(weekConfig.Index);
        if (eventRun == null || eventRun.IsEventFinished)
            return false;
        return eventRun.IsInitialized || Player.User.Level >= weekConfig.TeaserShowLevel;
    }

    private static bool IsEventClosed(int boardWeekId)
    {
        // An event is closed for one day at most. If more time seems to be left, the system clock was set back, and the event is open
        // again.
        const long maxClosedSeconds = DateUtils.MsPerDay / 1000;
        var secondsUntilReopening = KeyValueStore.GetInt(EventReopeningTimeKeyPrefix + boardWeekId) - NowMs / 1000;
        return secondsUntilReopening is > 0 and <= maxClosedSeconds;
    }
}

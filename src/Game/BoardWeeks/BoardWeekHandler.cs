namespace RibbonRoom;

/// <summary>
/// Manages board weeks, the events with a board of their own. The save keeps a finished event run until its end popup was shown.
/// </summary>
public sealed partial class BoardWeekHandler : FeatureHandlerBase
{
    private const string EventClosedUntilStoreKeyPrefix = "board_week_closed_until_";
    private const long NoScheduledWeek = 0;

    private BoardWeeksConfig _config = new();
    private FeatureCalendarConfig? _featureCalendar;

    /// <summary>All enabled events and the event that the player has started, sorted by their start.</summary>
    private List<BoardWeekConfig> _weekConfigs = [];

    private long _featureCalendarReadAtMs;

    /// <summary>The end of the scheduled week, or <see cref="NoScheduledWeek"/>.</summary>
    private long _scheduledWeekEndsAtMs;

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
        CurrentGame.ShownBoard is { IsEventBoard: true, BoardWeekId: var index } ? FindWeekConfig(index) : RunningWeekConfig;

    public BoardWeekEntity? ShownOrRunningEventRun => ShownOrRunningWeekConfig is { } week ? Player.FindBoardWeekEntity(week.Index) : null;

    private static PlayerSave Player => CurrentGame.Player!;
    private static long NowMs => DateUtils.GetCurrentUnixMilliseconds();

    /// <summary>Returns the name of an event's board in reports and in the payment store.</summary>
    public static string GetEventTag(int boardWeekId) => $"BoardEventData{boardWeekId}";

    public BoardWeekConfig? FindWeekConfig(int boardWeekId) => _weekConfigs.Find(week => week.Index == boardWeekId);

    /// <summary>Schedules the weeks with a new copy of the remote config, because scheduling changes the config for this player.</summary>
    public void ScheduleWeeks(FeatureCalendarConfig? featureCalendar) =>
        ScheduleWeeks(featureCalendar, SaveCopier.CreateCopy(RemoteFeatures.BoardWeeks.Value));

    public void ScheduleWeeks(FeatureCalendarConfig? featureCalendar, BoardWeeksConfig config)
    {
        _featureCalendar = featureCalendar;
        _config = config;
        _featureCalendarReadAtMs = NowMs;
        _scheduledWeekEndsAtMs = NoScheduledWeek;
        UseMaxAmountsForLevelRewards(config);
        var startedRun = Player.BoardEventEntities?.Find(eventRun => eventRun is { IsInitialized: true } && eventRun.IsInProgress());
        if (config.Events.Count > 0)
            ApplyCalendarToConfig(config, startedRun);
        _weekConfigs = GetAvailableWeeksInOrder(config, startedRun);
        var weeksWithId = _weekConfigs.Where(week => week.Index >= 1);
        foreach (var week in weeksWithId)
            ContinueOrStartEventRun(week);

        RequestEndPopupsForUnclaimedRewards();

        // The event's levels may grant items of a feature that is not running.
        RegisterForItemRewardReplacement();
        LogManager.Log("InitializeEventsWithBoard finished");
    }

    private static void UseMaxAmountsForLevelRewards(BoardWeeksConfig config)
    {
        foreach (var level in config.Events.SelectMany(week => week.Levels?.LevelItems ?? []))
            level.LevelUpReward?.SetRandomAmountsToMax();
    }

    /// <summary>Returns all enabled weeks, and the started week even if it is disabled.</summary>
    private static List<BoardWeekConfig> GetAvailableWeeksInOrder(BoardWeeksConfig config, BoardWeekEntity? startedRun)
    {
        var availableWeeks = config.Events.Where(week => !week.Disabled || week.Index == startedRun?.Index);
        return [.. availableWeeks.OrderBy(week => week.EventStartUnix)];
    }

    private void ApplyCalendarToConfig(BoardWeeksConfig config, BoardWeekEntity? startedRun)
    {
        var schedule = GetSavedScheduleOfEvent(startedRun) ?? FeatureCalendar.FindScheduledBoardWeek(_featureCalendar, NowMs);
        if (schedule is not { } week)
            return;
        ApplyScheduleToWeekConfig(config.Events, week);
        _scheduledWeekEndsAtMs = week.EventStartMs + week.EventDurationMs;
    }

    public override void Initialize()
    {
        RestartUnfinishedEventTutorials();
        base.Initialize();
    }

    /// <summary>
    /// Schedules the next week when the current one is over or the system clock was set back. Scheduling waits while the player is on an
    /// event board or a popup is open.
    /// </summary>
    public override void UpdateFeature()
    {
        var isWeekOver = NowMs >= _scheduledWeekEndsAtMs;
        var wasClockSetBack = NowMs < _featureCalendarReadAtMs - DateUtils.MsPerMinute;
        if (_scheduledWeekEndsAtMs == NoScheduledWeek || (!isWeekOver && !wasClockSetBack))
            return;
        if (!GameRoot.Instance.IsEventSceneLoaded() && !PopupManager.IsAnyPopupActive())
            ScheduleWeeks(_featureCalendar);
    }

    /// <summary>Closes an event for one day if its board could not be loaded.</summary>
    public static void CloseEventForOneDay(int boardWeekId) =>
        Store.SetInt(EventClosedUntilStoreKeyPrefix + boardWeekId, (NowMs + DateUtils.MsPerDay) / 1000);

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
        var eventRun = ShownOrRunningEventRun;
        if (eventRun == null || eventRun.IsEventFinished || eventRun.GetPurchasedPackageCount() >= week.OfferMaxPurchase)
            return null;
        return IAPController.GetPackagesConfig().FindBoardEventOfferPackage(week.ActiveOfferPackageID);
    }

    /// <summary>Older versions did not always grant the remaining rewards, so the end popup is shown again.</summary>
    private static void RequestEndPopupsForUnclaimedRewards()
    {
        foreach (var eventRun in AllEventRuns.Where(eventRun => eventRun.IsFinishPopupShown && eventRun.HasRemainingRewards()))
            eventRun.IsFinishPopupShown = false;
    }

    /// <summary>
    /// Continues the event run of this week or starts a new one. The previous run stays in the save until its end popup was shown.
    /// </summary>
    private static void ContinueOrStartEventRun(BoardWeekConfig weekConfig)
    {
        var eventRun = RestoreEarlierRunIfInProgress(weekConfig.Index) ?? Player.FindBoardWeekEntity(weekConfig.Index);
        if (eventRun == null)
        {
            var hasWeekEnded = NowMs >= weekConfig.GetEventEndUnixMs();
            if (!hasWeekEnded)
                StartEventRun(weekConfig, previousRun: null);
            return;
        }

        // Disabling a week ends its event run. Enabling it before the planned end continues the run.
        if (weekConfig.Disabled)
            eventRun.IsEventFinished = true;
        else
            eventRun.ContinueEventIfEndedTooEarly();

        var isSavedRunOutdated = !eventRun.BelongsToEventRun(weekConfig);
        if (isSavedRunOutdated)
            StartEventRun(weekConfig, previousRun: eventRun);
        else if (eventRun is { IsInitialized: true, IsEventFinished: false } && weekConfig.Levels is { LevelItems.Count: > 0 })
            eventRun.ApplySavedLevelRewardsToTable(weekConfig.Levels);
    }

    private static BoardWeekEntity? RestoreEarlierRunIfInProgress(int boardWeekId)
    {
        var earlierRun = Player.FindBoardWeekEntity(boardWeekId)?.EarlierTurn;
        if (earlierRun == null || !earlierRun.IsInProgress())
            return null;
        Player.AddOrReplaceBoardWeekEntity(earlierRun);
        return earlierRun;
    }

    private static void StartEventRun(BoardWeekConfig weekConfig, BoardWeekEntity? previousRun)
    {
        previousRun?.ClaimPendingLevelChest(null);
        var runBeforeNewOne = previousRun?.IsInitialized == true ? previousRun : previousRun?.EarlierTurn;
        Player.AddOrReplaceBoardWeekEntity(new BoardWeekEntity(weekConfig) { EarlierTurn = runBeforeNewOne });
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
        // A longer time than one day means that the system clock was set back.
        const long maxClosedSeconds = DateUtils.MsPerDay / 1000;
        var secondsUntilReopening = Store.GetInt(EventClosedUntilStoreKeyPrefix + boardWeekId) - NowMs / 1000;
        return secondsUntilReopening is > 0 and <= maxClosedSeconds;
    }

    /// <summary>Returns the saved schedule of a started event, which stays valid even if the calendar changes.</summary>
    private static ScheduledBoardWeek? GetSavedScheduleOfEvent(BoardWeekEntity? startedEvent) =>
        startedEvent == null
            ? null
            : new(
                startedEvent.EventStartUnix,
                startedEvent.EventStartUnix,
                startedEvent.EventEndUnix - startedEvent.EventStartUnix,
                startedEvent.Index
            );

    /// <summary>
    /// Applies the schedule to the config of the event. If there is no config for this event, the config of another event is used for it.
    /// </summary>
    private static void ApplyScheduleToWeekConfig(List<BoardWeekConfig> weekConfigs, ScheduledBoardWeek schedule)
    {
        var configOfScheduledWeek = weekConfigs.Find(config => config.Index == schedule.BoardWeekId);
        var anyEnabledConfig = weekConfigs.Find(config => !config.Disabled);
        var week = configOfScheduledWeek ?? anyEnabledConfig ?? weekConfigs[0];
        week.Index = schedule.BoardWeekId;
        week.EventTag = GetEventTag(week.Index);
        week.TeaserStartUnix = schedule.TeaserStartMs;
        week.EventStartUnix = schedule.EventStartMs;
        week.EventDurationUnix = schedule.EventDurationMs;
        FeatureCalendar.UseItemSetIdsOfBoardWeek(week, week.Index);
    }
}

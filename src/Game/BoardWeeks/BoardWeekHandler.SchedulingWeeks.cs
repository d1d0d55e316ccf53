namespace RibbonRoom;

// Decides which event runs when, and starts or continues the player's event run.
public sealed partial class BoardWeekHandler
{
    private long _featureCalendarReadAtMs;

    /// <summary>The end of the scheduled week, or <see cref="NoScheduledWeek"/>.</summary>
    private long _scheduledWeekEndsAtMs;

    /// <summary>Schedules the weeks with a new copy of the remote config, because scheduling changes the config for this player.</summary>
    public void ScheduleWeeks(FeatureCalendarConfig? featureCalendar) =>
        ScheduleWeeks(featureCalendar, InMemorySaveCopier.CreateCopy(RemoteFeatures.BoardWeeks.Value));

    public void ScheduleWeeks(FeatureCalendarConfig? featureCalendar, BoardWeeksConfig config)
    {
        _featureCalendar = featureCalendar;
        _config = config;
        _featureCalendarReadAtMs = NowMs;
        _scheduledWeekEndsAtMs = NoScheduledWeek;
        SetRandomLevelRewardAmountsToMax(config);
        var startedRun = Player.BoardEventEntities?.Find(eventRun => eventRun is { IsInitialized: true } && eventRun.IsInProgress());
        if (config.Events.Count > 0)
            ApplyCalendarToConfig(config, startedRun);
        _weekConfigs = GetAvailableWeeksInOrder(config, startedRun);
        var weeksWithId = _weekConfigs.Where(week => week.Index >= 1);
        foreach (var week in weeksWithId)
            ContinueOrStartEventRun(week);

        RequestEndPopupsForUnclaimedRewards();

        // The event's levels may grant items of a feature that is not running. These items must be replaced.
        RegisterWithFeatureItemReplacer();
        LogManager.Log("InitializeEventsWithBoard finished");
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
        if (!GameRoot.Instance.SceneData.IsEventBoardLoaded && !PopupManager.IsAnyPopupActive())
            ScheduleWeeks(_featureCalendar);
    }

    private static void SetRandomLevelRewardAmountsToMax(BoardWeeksConfig config)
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
    /// Applies the schedule to the config of the scheduled event. If this event has no config, the config of another event is used.
    /// </summary>
    private static void ApplyScheduleToWeekConfig(List<BoardWeekConfig> weekConfigs, ScheduledBoardWeek schedule)
    {
        var configOfScheduledWeek = weekConfigs.Find(config => config.Index == schedule.BoardWeekId);
        var anyEnabledConfig = weekConfigs.Find(config => !config.Disabled);
        var week = configOfScheduledWeek ?? anyEnabledConfig ?? weekConfigs[0];
        week.Index = schedule.BoardWeekId;
        week.EventTag = BoardWeekConfig.GetEventTag(week.Index);
        week.TeaserStartUnix = schedule.TeaserStartMs;
        week.EventStartUnix = schedule.EventStartMs;
        week.EventDurationUnix = schedule.EventDurationMs;
        FeatureCalendar.ReplaceItemSetIdsForBoardWeek(week, week.Index);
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
            eventRun.SaveChestsAndRequiredPoints(weekConfig.Levels);
    }

    private static BoardWeekEntity? RestoreEarlierRunIfInProgress(int boardWeekId)
    {
        var earlierRun = Player.FindBoardWeekEntity(boardWeekId)?.PreviousRun;
        if (earlierRun == null || !earlierRun.IsInProgress())
            return null;
        Player.AddOrReplaceBoardWeekEntity(earlierRun);
        return earlierRun;
    }

    private static void StartEventRun(BoardWeekConfig weekConfig, BoardWeekEntity? previousRun)
    {
        previousRun?.ClaimPendingLevelChest(null);
        var runBeforeNewOne = previousRun?.IsInitialized == true ? previousRun : previousRun?.PreviousRun;
        Player.AddOrReplaceBoardWeekEntity(new BoardWeekEntity(weekConfig) { PreviousRun = runBeforeNewOne });
    }
}

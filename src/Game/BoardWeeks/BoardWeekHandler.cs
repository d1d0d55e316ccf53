namespace RibbonRoom;

/// <summary>Which board week runs follows from the calendar, and which one has yet to say farewell from the player's record.</summary>
public sealed partial class BoardWeekHandler : FeatureHandlerBase
{
    private const string ClosedUntilKeyPrefix = "board_week_closed_until_";

    private EventBoardConfig _config = new();
    private FeatureCalendarConfig? _calendar;

    /// <summary>The enabled events and the one that she is in, the first to begin before the others.</summary>
    private List<EventBoardConfigItem> _weeks = [];

    /// <summary>When the calendar was asked, and when it names another week.</summary>
    private long _scheduledAtMs,
        _weekEndMs;

    /// <summary>Of several events that could run, the first to begin does.</summary>
    public EventBoardConfigItem? RunningWeek
    {
        get
        {
            foreach (var week in _weeks)
                if (CanWeekRun(week))
                    return week;
            return null;
        }
    }

    /// <summary>On whose board the player is, for as long as she stays there; else the one that runs.</summary>
    public EventBoardConfigItem? CurrentWeek =>
        CurrentGame.ShownBoard is { IsEventBoard: true, EventIndex: var index } ? FindWeek(index) : RunningWeek;

    public EventEntity? CurrentEventRun => CurrentWeek is { } week ? Player.GetEventEntity(week.Index) : null;

    private static BoardEntity Player => CurrentGame.Player!;
    private static long NowMs => DateUtils.GetCurrentMilliseconds();

    /// <summary>The name of an event's board in reports and in the store.</summary>
    public static string GetEventTag(int index) => $"BoardEventData{index}";

    public EventBoardConfigItem? FindWeek(int index) => _weeks.Find(week => week.Index == index);

    /// <summary>Each week has a copy of its own, which also holds what this player was promised.</summary>
    public void ScheduleWeeks(FeatureCalendarConfig? calendar) =>
        ScheduleWeeks(calendar, SaveSnapshot.Create(RemoteFeatures.EventBoards.Value));

    public void ScheduleWeeks(FeatureCalendarConfig? calendar, EventBoardConfig config)
    {
        _calendar = calendar;
        _config = config;
        _scheduledAtMs = NowMs;
        _weekEndMs = 0;
        foreach (var level in config.Events.SelectMany(week => week.Levels?.LevelItems ?? []))
            level.LevelUpReward?.UseMaxAmounts();
        var startedRun = Player.BoardEventEntities?.Find(eventRun => eventRun is { IsInitialized: true } && eventRun.IsInProgress());
        if (config.Events.Count > 0)
        {
            var schedule = GetScheduleOfStartedEvent(startedRun) ?? FeatureCalendarResolver.ResolveBoardWeek(calendar, NowMs);
            if (schedule != null)
            {
                ApplySchedule(config.Events, schedule.Value);
                _weekEndMs = schedule.Value.EventStartMs + schedule.Value.EventDurationMs;
            }
        }
        var enabledWeeks = config.Events.Where(week => !week.Disabled || week.Index == startedRun?.Index);
        _weeks = [.. enabledWeeks.OrderBy(week => week.EventStartUnix)];
        foreach (var week in _weeks.Where(week => week.Index >= 1))
            KeepOrStartEventRun(week);

        // Older versions did not always grant the remaining rewards, so the end popup is shown again.
        foreach (var eventRun in AllEventRuns.Where(eventRun => eventRun.IsFinishPopupShown && eventRun.HasRemainingRewards()))
            eventRun.IsFinishPopupShown = false;

        // The event's levels may grant items of a feature that is not running.
        InitializeItemRewardConversion();
        LogManager.Log("InitializeEventsWithBoard finished");
    }

    public override void Initialize()
    {
        RestartUnfinishedTutorials();
        base.Initialize();
    }

    /// <summary>
    /// The week turns while the game is open, and back when a clock that ran ahead is put right. Whoever is on the event's board, or on her way
    /// there, plays on until she leaves it, and nothing changes under an open popup.
    /// </summary>
    public override void UpdateFeature()
    {
        var isWeekOver = NowMs >= _weekEndMs;
        var wasClockSetBack = NowMs < _scheduledAtMs - DateUtils.OneMinuteInMilliSeconds;
        if (_weekEndMs <= 0 || (!isWeekOver && !wasClockSetBack))
            return;
        if (!MasterController.Instance.IsEventScene() && !PopupManager.IsAnyPopupActive())
            ScheduleWeeks(_calendar);
    }

    /// <summary>A board could not be laid out, and the icon would lead to the same failure. In a day it may be mended.</summary>
    public static void CloseForADay(int index) =>
        Store.SetInt(ClosedUntilKeyPrefix + index, (NowMs + DateUtils.OneDayInMilliSeconds) / 1000);

    public bool IsEventPlayable()
    {
        var week = RunningWeek;
        if (week == null || !IsPlayerLevelReached(week))
            return false;
        return GetEventData(week.Index) != null && week.EventStartUnix <= NowMs;
    }

    /// <summary>The level is asked only of who has not been on its board.</summary>
    public static bool IsPlayerLevelReached(EventBoardConfigItem week) =>
        Player.User.Level >= week.EventLevel || Player.GetEventEntity(week.Index) is { IsInitialized: true };

    /// <summary>The package that the running event still has to sell; none where nothing can be paid, nor when its time is up.</summary>
    public ShopTieredPackage? FindAvailableOffer()
    {
        if (!IAPController.CanTakePayments)
            return null;
        var week = CurrentWeek;
        if (week == null || NowMs >= week.GetEventEndUnixMs())
            return null;
        var eventRun = CurrentEventRun;
        if (eventRun == null || eventRun.IsEventFinished || eventRun.GetPurchasedPackageCount() >= week.OfferMaxPurchase)
            return null;
        return IAPController.GetPackagesConfig().FindBoardEventOfferPackage(week.ActiveOfferPackageID);
    }

    /// <summary>The record of a turn under way stays, or comes back; else a new one begins, and keeps the last until its farewell.</summary>
    private static void KeepOrStartEventRun(EventBoardConfigItem week)
    {
        var eventRun = Player.GetEventEntity(week.Index);
        var earlierRun = eventRun?.EarlierTurn;
        if (earlierRun?.IsInProgress() == true)
        {
            Player.AddOrReplaceEventEntity(earlierRun);
            eventRun = earlierRun;
        }

        // Disabling a week ends its event run. Enabling it again before the planned end continues the run.
        if (week.Disabled)
            eventRun?.IsEventFinished = true;
        else
            eventRun?.ReopenIfInProgress();

        var needsNewRun = eventRun == null ? NowMs < week.GetEventEndUnixMs() : !eventRun.IsSameEventRun(week);
        if (needsNewRun)
            StartEventRun(week, eventRun);
        else if (eventRun is { IsInitialized: true, IsEventFinished: false } && week.Levels is { LevelItems.Count: > 0 })
            eventRun.ApplySavedLevelRewards(week.Levels);
    }

    private static void StartEventRun(EventBoardConfigItem week, EventEntity? previousRun)
    {
        previousRun?.ClaimPendingLevelChest(null);
        var runBeforeNewOne = previousRun?.IsInitialized == true ? previousRun : previousRun?.EarlierTurn;
        Player.AddOrReplaceEventEntity(new EventEntity(week) { EarlierTurn = runBeforeNewOne });
    }

    private static bool CanWeekRun(EventBoardConfigItem week)
    {
        if (week.TeaserStartUnix >= NowMs)
            return false;

        // A week is closed for one day at most. A longer time means that the system clock was set back.
        var closedSeconds = Store.GetInt(ClosedUntilKeyPrefix + week.Index) - NowMs / 1000;
        var isClosed = closedSeconds is > 0 and <= DateUtils.OneDayInMilliSeconds / 1000;
        if (isClosed || NowMs >= week.GetEventEndUnixMs())
            return false;
        var eventRun = Player.GetEventEntity(week.Index);
        if (eventRun == null || eventRun.IsEventFinished)
            return false;
        return eventRun.IsInitialized || Player.User.Level >= week.TeaserShowLevel;
    }

    /// <summary>Whoever is in a week plays it to the end that she was told, whatever the calendar says meanwhile.</summary>
    private static ScheduledBoardWeek? GetScheduleOfStartedEvent(EventEntity? startedEvent) =>
        startedEvent == null
            ? null
            : new(
                startedEvent.EventStartUnix,
                startedEvent.EventStartUnix,
                startedEvent.EventEndUnix - startedEvent.EventStartUnix,
                startedEvent.Index
            );

    /// <summary>The week's event takes the balance written for it, or else borrows another's.</summary>
    private static void ApplySchedule(List<EventBoardConfigItem> weeks, ScheduledBoardWeek next)
    {
        var week = weeks.Find(week => week.Index == next.BoardEventIndex) ?? weeks.Find(week => !week.Disabled) ?? weeks[0];
        (week.TeaserStartUnix, week.EventStartUnix, week.EventDurationUnix, week.Index) = next;
        week.EventTag = GetEventTag(week.Index);
        FeatureCalendarResolver.RemapBoardEventSetIDs(week, week.Index);
    }
}

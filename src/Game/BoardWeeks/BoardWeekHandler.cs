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
        (_calendar, _config, _scheduledAtMs, _weekEndMs) = (calendar, config, NowMs, 0);
        foreach (var level in config.Events.SelectMany(week => week.Levels?.LevelItems ?? []))
            level.LevelUpReward?.UseMaxAmounts();
        var played = Player.BoardEventEntities?.Find(turn => turn is { IsInitialized: true } && turn.IsInProgress());
        if (
            config.Events.Count > 0
            && (GetScheduleOfStartedEvent(played) ?? FeatureCalendarResolver.ResolveBoardWeek(calendar, NowMs)) is { } next
        )
        {
            ApplySchedule(config.Events, next);
            _weekEndMs = next.EventStartMs + next.EventDurationMs;
        }
        _weeks = [.. config.Events.Where(week => !week.Disabled || week.Index == played?.Index).OrderBy(week => week.EventStartUnix)];
        foreach (var week in _weeks.Where(week => week.Index >= 1))
            KeepOrStartEventRun(week);
        // Farewells did not always pay what still lay there.
        foreach (var turn in AllEventRuns.Where(turn => turn.IsFinishPopupShown && turn.HasRemainingRewards()))
            turn.IsFinishPopupShown = false;
        // Its levels may pay with items of a feature that does not run.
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
        var isOther = NowMs >= _weekEndMs || NowMs < _scheduledAtMs - DateUtils.OneMinuteInMilliSeconds;
        if (isOther && _weekEndMs > 0 && !MasterController.Instance.IsEventScene() && !PopupManager.IsAnyPopupActive())
            ScheduleWeeks(_calendar);
    }

    /// <summary>A board could not be laid out, and the icon would lead to the same failure. In a day it may be mended.</summary>
    public static void CloseForADay(int index) =>
        Store.SetInt(ClosedUntilKeyPrefix + index, (NowMs + DateUtils.OneDayInMilliSeconds) / 1000);

    public bool IsEventPlayable() =>
        RunningWeek is { } week && IsPlayerLevelReached(week) && GetEventData(week.Index) != null && week.EventStartUnix <= NowMs;

    /// <summary>The level is asked only of who has not been on its board.</summary>
    public static bool IsPlayerLevelReached(EventBoardConfigItem week) =>
        Player.User.Level >= week.EventLevel || Player.GetEventEntity(week.Index) is { IsInitialized: true };

    /// <summary>The package that the running event still has to sell; none where nothing can be paid, nor when its time is up.</summary>
    public ShopTieredPackage? FindAvailableOffer() =>
        IAPController.CanTakePayments
        && CurrentWeek is { } week
        && NowMs < week.GetEventEndUnixMs()
        && CurrentEventRun is { IsEventFinished: false } turn
        && turn.GetPurchasedPackageCount() < week.OfferMaxPurchase
            ? IAPController.GetPackagesConfig().FindBoardEventOfferPackage(week.ActiveOfferPackageID)
            : null;

    /// <summary>The record of a turn under way stays, or comes back; else a new one begins, and keeps the last until its farewell.</summary>
    private static void KeepOrStartEventRun(EventBoardConfigItem week)
    {
        var record = Player.GetEventEntity(week.Index);
        if (record?.EarlierTurn is { } earlier && earlier.IsInProgress())
            Player.AddOrReplaceEventEntity(record = earlier);
        // A switch is an end like any other for who is in the middle, and one that came too early is taken back.
        if (week.Disabled)
            record?.IsEventFinished = true;
        else
            record?.ReopenIfInProgress();
        if (record == null ? NowMs < week.GetEventEndUnixMs() : !record.IsSameEventRun(week))
        {
            record?.ClaimPendingLevelChest(null);
            Player.AddOrReplaceEventEntity(
                new EventEntity(week) { EarlierTurn = record?.IsInitialized == true ? record : record?.EarlierTurn }
            );
        }
        else if (record is { IsInitialized: true, IsEventFinished: false } && week.Levels is { LevelItems.Count: > 0 } levels)
            record.ApplySavedLevelRewards(levels);
    }

    private static bool CanWeekRun(EventBoardConfigItem week) =>
        week.TeaserStartUnix < NowMs
        && Store.GetInt(ClosedUntilKeyPrefix + week.Index) - NowMs / 1000 is <= 0 or > DateUtils.OneDayInMilliSeconds / 1000
        && NowMs < week.GetEventEndUnixMs()
        && Player.GetEventEntity(week.Index) is { IsEventFinished: false } turn
        && (turn.IsInitialized || Player.User.Level >= week.TeaserShowLevel);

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

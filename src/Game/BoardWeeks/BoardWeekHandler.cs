namespace RibbonRoom;

/// <summary>Which board week runs follows from the calendar, and which one has yet to say farewell from the player's record.</summary>
public sealed partial class BoardWeekHandler : FeatureHandlerBase
{
    private const string ClosedUntilKey = "board_week_closed_until_";

    private EventBoardConfig _config = new();
    private FeatureCalendarConfig? _calendar;

    /// <summary>The enabled events and the one that she is in, the first to begin before the others.</summary>
    private List<EventBoardConfigItem> _weeks = [];

    /// <summary>When the calendar was asked, and when it names another week.</summary>
    private long _plannedAt,
        _weekEnd;

    /// <summary>Of several events that could run, the first to begin does.</summary>
    public EventBoardConfigItem? Running
    {
        get
        {
            foreach (var week in _weeks)
                if (CanRun(week))
                    return week;
            return null;
        }
    }

    /// <summary>On whose board the player is, for as long as she stays there; else the one that runs.</summary>
    public EventBoardConfigItem? Current => CurrentGame.ShownBoard is { IsEventBoard: true, EventIndex: var index } ? Find(index) : Running;

    public EventEntity? CurrentTurn => Current is { } week ? Player.GetEventEntity(week.Index) : null;

    private static BoardEntity Player => CurrentGame.Player!;
    private static long Now => DateUtils.CurrentMillisecond();

    /// <summary>The name of an event's board in reports and in the store.</summary>
    public static string TagOf(int index) => $"BoardEventData{index}";

    public EventBoardConfigItem? Find(int index) => _weeks.Find(week => week.Index == index);

    /// <summary>Each week has a copy of its own, which also holds what this player was promised.</summary>
    public void Plan(FeatureCalendarConfig? calendar) => Plan(calendar, SaveSnapshot.Of(RemoteFeatures.EventBoards.Value));

    public void Plan(FeatureCalendarConfig? calendar, EventBoardConfig config)
    {
        (_calendar, _config, _plannedAt, _weekEnd) = (calendar, config, Now, 0);
        foreach (var level in config.Events.SelectMany(week => week.Levels?.LevelItems ?? []))
            level.LevelUpReward?.HoldMost();
        var played = Player.BoardEventEntities?.Find(turn => turn is { IsInitialized: true } && turn.IsUnderWay());
        if (config.Events.Count > 0 && (TurnOf(played) ?? FeatureCalendarResolver.ResolveBoardEvent(calendar, Now)) is { } next)
        {
            Schedule(config.Events, next);
            _weekEnd = next.EventStartUnix + next.EventDurationUnix;
        }
        _weeks = [.. config.Events.Where(week => !week.Disabled || week.Index == played?.Index).OrderBy(week => week.EventStartUnix)];
        foreach (var week in _weeks.Where(week => week.Index >= 1))
            KeepOrBeginTurn(week);
        // Farewells did not always pay what still lay there.
        foreach (var turn in Turns.Where(turn => turn.IsFinishPopupShown && turn.HasLeftovers()))
            turn.IsFinishPopupShown = false;
        // Its levels may pay with items of a feature that does not run.
        InitializeItemRewardConversion();
        LogManager.Log("InitializeEventsWithBoard finished");
    }

    public override void Initialize()
    {
        RestartLessons();
        base.Initialize();
    }

    /// <summary>
    /// The week turns while the game is open, and back when a clock that ran ahead is put right. Whoever is on the event's board, or on her way
    /// there, plays on until she leaves it, and nothing changes under an open popup.
    /// </summary>
    public override void Process()
    {
        var isOther = Now >= _weekEnd || Now < _plannedAt - DateUtils.OneMinuteInMilliSeconds;
        if (isOther && _weekEnd > 0 && !MasterController.Instance.IsEventScene() && !PopupManager.IsAnyPopupActive())
            Plan(_calendar);
    }

    /// <summary>A board could not be laid out, and the icon would lead to the same failure. In a day it may be mended.</summary>
    public static void CloseForADay(int index) => Store.SetInt(ClosedUntilKey + index, (Now + DateUtils.OneDayInMilliSeconds) / 1000);

    public bool IsEventPlayable() =>
        Running is { } week && IsOldEnough(week) && GetEventData(week.Index) != null && week.EventStartUnix <= Now;

    /// <summary>The level is asked only of who has not been on its board.</summary>
    public static bool IsOldEnough(EventBoardConfigItem week) =>
        Player.User.Level >= week.EventLevel || Player.GetEventEntity(week.Index) is { IsInitialized: true };

    /// <summary>The package that the running event still has to sell; none where nothing can be paid, nor when its time is up.</summary>
    public ShopTieredPackage? GetOpenOffer() =>
        IAPController.TakesPayments
        && Current is { } week
        && Now < week.EventFinishUnix()
        && CurrentTurn is { IsEventFinished: false } turn
        && turn.GetPurchasedPackageCount() < week.OfferMaxPurchase
            ? IAPController.GetIAPConfig().GetActiveBoardEventOfferPopupPackage(week.ActiveOfferPackageID)
            : null;

    /// <summary>The record of a turn under way stays, or comes back; else a new one begins, and keeps the last until its farewell.</summary>
    private static void KeepOrBeginTurn(EventBoardConfigItem week)
    {
        var record = Player.GetEventEntity(week.Index);
        if (record?.EarlierTurn is { } earlier && earlier.IsUnderWay())
            Player.AddEventEntity(record = earlier);
        // A switch is an end like any other for who is in the middle, and one that came too early is taken back.
        if (week.Disabled)
            record?.IsEventFinished = true;
        else
            record?.ReopenIfUnderWay();
        if (record == null ? Now < week.EventFinishUnix() : !record.IsSameTurn(week))
        {
            record?.ClaimOpenChest(null);
            Player.AddEventEntity(new EventEntity(week) { EarlierTurn = record?.IsInitialized == true ? record : record?.EarlierTurn });
        }
        else if (record is { IsInitialized: true, IsEventFinished: false } && week.Levels is { LevelItems.Count: > 0 } levels)
            record.KeepLevels(levels);
    }

    private static bool CanRun(EventBoardConfigItem week) =>
        week.TeaserStartUnix < Now
        && Store.GetInt(ClosedUntilKey + week.Index) - Now / 1000 is <= 0 or > DateUtils.OneDayInMilliSeconds / 1000
        && Now < week.EventFinishUnix()
        && Player.GetEventEntity(week.Index) is { IsEventFinished: false } turn
        && (turn.IsInitialized || Player.User.Level >= week.TeaserShowLevel);

    /// <summary>Whoever is in a week plays it to the end that she was told, whatever the calendar says meanwhile.</summary>
    private static ResolvedBoardEvent? TurnOf(EventEntity? played) =>
        played == null
            ? null
            : new(played.EventStartUnix, played.EventStartUnix, played.EventEndUnix - played.EventStartUnix, played.Index);

    /// <summary>The week's event takes the balance written for it, or else borrows another's.</summary>
    private static void Schedule(List<EventBoardConfigItem> weeks, ResolvedBoardEvent next)
    {
        var week = weeks.Find(week => week.Index == next.BoardEventIndex) ?? weeks.Find(week => !week.Disabled) ?? weeks[0];
        (week.TeaserStartUnix, week.EventStartUnix, week.EventDurationUnix, week.Index) = next;
        week.EventTag = TagOf(week.Index);
        FeatureCalendarResolver.RemapBoardEventSetIDs(week, week.Index);
    }
}

namespace RibbonRoom;

/// <summary>Knows which board week runs, and which has ended and still owes the player its last popup.</summary>
public partial class BoardWeekHandler
{
    private readonly Dictionary<int, EventBoardConfigItem> _runningEventBoardConfigItems = [];
    private EventBoardConfigItem? _finishWaitingEventBoardConfigItem;
    private EventBoardConfig _remappedEventBoardConfig = new();
    private int _runningEventBoardIndex;

    /// <summary>The enabled events, the latest first, and then those that have only a farewell left to say.</summary>
    private List<EventBoardConfigItem>? _allEvents;

    // A new player's record is not the master controller's until the first board is built.
    private BoardEntity _boardEntity = null!;

    private FeatureCalendarConfig? _calendarConfig;

    /// <summary>When the calendar was asked, and when it names another week.</summary>
    private long _askedAt,
        _weekEnd;

    /// <summary>Milliseconds until the running event starts or, once it has, until it ends.</summary>
    public long RemainingTime
    {
        get
        {
            if (_finishWaitingEventBoardConfigItem != null || GetActiveAndNonFinishedBoardConfigItem() is not { } item)
                return 0;
            return Math.Max(0, (Now < item.EventStartUnix ? item.EventStartUnix : item.EventFinishUnix()) - Now);
        }
    }

    /// <summary>The name of an event's board in reports and in the store.</summary>
    public static string TagOf(int index) => $"BoardEventData{index}";

    private static long Now => DateUtils.CurrentMillisecond();

    /// <summary>Each week has a copy of its own, which also holds what this player was promised.</summary>
    public void InitializeEventsWithBoard(BoardEntity boardEntity, FeatureCalendarConfig? calendarConfig) =>
        InitializeEventsWithBoard(boardEntity, calendarConfig, RecordCopy.Of(Features.EventBoards.Value));

    /// <summary>
    /// The week turns while the game is open, and back when a clock that ran ahead is put right. Whoever is on the event's board plays on until
    /// she leaves it.
    /// </summary>
    public void WatchCalendar()
    {
        var isOther = Now >= _weekEnd || Now < _askedAt - DateUtils.OneMinuteInMilliSeconds;
        if (isOther && _weekEnd > 0 && Live.ShownBoard is not { IsEventBoard: true })
            InitializeEventsWithBoard(_boardEntity, _calendarConfig);
    }

    public void InitializeEventsWithBoard(BoardEntity boardEntity, FeatureCalendarConfig? calendarConfig, EventBoardConfig config)
    {
        // After a restart inside the game the record and the configuration are new ones.
        _runningEventBoardConfigItems.Clear();
        (_finishWaitingEventBoardConfigItem, _runningEventBoardIndex) = (null, 0);
        (_boardEntity, _remappedEventBoardConfig, _calendarConfig) = (boardEntity, config, calendarConfig);
        (_askedAt, _weekEnd) = (Now, 0);

        foreach (var level in config.Events.SelectMany(item => item.Levels?.LevelItems ?? []))
            level.LevelUpReward?.HoldMost();
        var played = boardEntity.BoardEventEntities?.Find(record => record is { IsInitialized: true } && record.IsUnderWay());
        if (config.Events.Count > 0 && (TurnOf(played) ?? FeatureCalendarResolver.ResolveBoardEvent(calendarConfig, Now)) is { } week)
        {
            Schedule(config.Events, week);
            _weekEnd = week.EventStartUnix + week.EventDurationUnix;
        }
        // A switch is an end like any other for who is in the middle.
        foreach (var item in config.Events.Where(item => item.Disabled && item.Index == played?.Index))
            item.EventDurationUnix = Now - item.EventStartUnix;
        _allEvents =
        [
            .. config.Events.Where(item => !item.Disabled || item.Index == played?.Index).OrderByDescending(item => item.EventStartUnix),
        ];
        foreach (var item in _allEvents.Where(item => item.Index >= 1))
            KeepOrBeginTurn(item);
        _allEvents.AddRange(FindLeftBehind(config));
        FindFinishWaitingBoardEvent(boardEntity);
        FindActiveBoardEvent(boardEntity);
        LogManager.Log("InitializeEventsWithBoard finished");
    }

    /// <summary>The record of a turn under way stays, or comes back; else a new one begins, and keeps the last until its farewell.</summary>
    private void KeepOrBeginTurn(EventBoardConfigItem item)
    {
        var record = _boardEntity.GetEventEntity(item.Index);
        if (record?.EarlierTurn is { } earlier && earlier.IsUnderWay())
            _boardEntity.AddEventEntity(record = earlier);
        if (!item.Disabled)
            record?.ReopenIfUnderWay();
        if (record == null ? Now >= item.EventFinishUnix() : record.IsSameTurn(item))
            return;
        record?.ClaimOpenChest(null);
        _boardEntity.AddEventEntity(new EventEntity(item) { EarlierTurn = record?.IsInitialized == true ? record : record?.EarlierTurn });
        EventBusRaiser.SaveBoard();
    }

    public bool IsInitialized() => _allEvents != null;

    /// <summary>An event that ends without the player having seen it just disappears.</summary>
    public void FindFinishWaitingBoardEvent(BoardEntity boardEntity)
    {
        if (_allEvents == null || _finishWaitingEventBoardConfigItem != null)
            return;
        for (var i = _allEvents.Count - 1; i >= 0; i--)
        {
            var item = _allEvents[i];
            if (boardEntity.GetEventEntity(item.Index)?.EarlierTurn is { } earlier && earlier.OwesFarewell() && !earlier.IsUnderWay())
            {
                earlier.SetEventFinished();
                _finishWaitingEventBoardConfigItem = item;
                return;
            }
            if (boardEntity.GetEventEntity(item.Index) is not { } record || !record.OwesFarewell())
                continue;
            // An event that was won just before the game closed owes its popup too.
            if (item.EventFinishUnix() >= Now && !record.IsAllLevelsCompleted)
                continue;
            if (record.HasUserSeenEventBefore())
            {
                SetFinishWaitingEvent(item);
                continue;
            }
            RemoveRunningBoardConfigItem(item);
        }
    }

    /// <summary>Of several events that could run, the one that started first does.</summary>
    public void FindActiveBoardEvent(BoardEntity boardEntity)
    {
        if (_allEvents == null)
            return;
        int known = _runningEventBoardConfigItems.Count;
        foreach (var item in _allEvents)
        {
            if (
                item.TeaserStartUnix < Now
                && Now < item.EventFinishUnix()
                && boardEntity.GetEventEntity(item.Index) is { IsEventFinished: false } record
                && (record.IsInitialized || boardEntity.User.Level >= item.TeaserShowLevel)
            )
            {
                SetRunningBoardConfigItem(item);
                if (record.IsInitialized && item.Levels is { LevelItems.Count: > 0 } levels)
                    record.KeepLevels(levels);
            }
        }
        // Its levels may pay with items of a feature that does not run.
        if (_runningEventBoardConfigItems.Count > known)
            InitializeItemRewardConversion();
    }

    public void SetFinishWaitingEvent(EventBoardConfigItem item)
    {
        _finishWaitingEventBoardConfigItem = item;
        RemoveRunningBoardConfigItem(item);
        if (_boardEntity.GetEventEntity(item.Index) is not { IsEventFinished: false } record)
            return;
        record.ClaimOpenChest(null);
        record.SetEventFinished();
        record.SaveBoard();
    }

    public void RemoveFinishWaitingEvent() => _finishWaitingEventBoardConfigItem = null;

    public EventBoardConfigItem? GetFinishWaitingEventBoardConfigItem() => _finishWaitingEventBoardConfigItem;

    public EventBoardConfigItem? GetActiveAndNonFinishedBoardConfigItem() =>
        _runningEventBoardConfigItems.GetValueOrDefault(_runningEventBoardIndex);

    /// <summary>The event that the player is shown: an ended one goes before a running one.</summary>
    public EventBoardConfigItem? GetCurrentBoardWeekConfigItem() =>
        _finishWaitingEventBoardConfigItem ?? GetActiveAndNonFinishedBoardConfigItem();

    public EventBoardConfigItem? GetEventBoardConfigItem(int index) =>
        _finishWaitingEventBoardConfigItem?.Index == index
            ? _finishWaitingEventBoardConfigItem
            : _runningEventBoardConfigItems.GetValueOrDefault(index);

    public EventEntity? GetRunningEventEntity() =>
        _runningEventBoardIndex < 1 ? null : _boardEntity.GetEventEntity(_runningEventBoardIndex);

    public bool IsEventPlayable() =>
        GetActiveAndNonFinishedBoardConfigItem() is { } item
        && IsOldEnough(item)
        && GetEventData(item.Index) != null
        && item.EventStartUnix <= Now
        && Now < item.EventFinishUnix();

    /// <summary>The level is asked only of who has not been on its board.</summary>
    public bool IsOldEnough(EventBoardConfigItem item) =>
        _boardEntity.User.Level >= item.EventLevel || _boardEntity.GetEventEntity(item.Index) is { IsInitialized: true };

    /// <summary>The package that the running event still has to sell; none where nothing can be paid, nor when its time is up.</summary>
    public ShopTieredPackage? GetOpenOffer() =>
        PurchaseLimitReached()
        || !IAPController.TakesPayments
        || GetCurrentBoardWeekConfigItem() is not { } item
        || item.EventFinishUnix() <= Now
            ? null
            : IAPController.GetIAPConfig().GetActiveBoardEventOfferPopupPackage(item.ActiveOfferPackageID);

    public bool PurchaseLimitReached() =>
        GetCurrentBoardWeekConfigItem() is not { } item
        || GetRunningEventEntity() is not { } record
        || record.GetPurchasedPackageCount() >= item.OfferMaxPurchase;

    /// <summary>Whoever is in a week plays it to the end that she was told, whatever the calendar says meanwhile.</summary>
    private static ResolvedBoardEvent? TurnOf(EventEntity? played) =>
        played == null
            ? null
            : new(played.EventStartUnix, played.EventStartUnix, played.EventEndUnix - played.EventStartUnix, played.Index);

    /// <summary>The week's event takes the balance written for it, or else borrows another's.</summary>
    private static void Schedule(List<EventBoardConfigItem> events, ResolvedBoardEvent week)
    {
        var item = events.Find(item => item.Index == week.BoardEventIndex) ?? events.Find(item => !item.Disabled) ?? events[0];
        (item.TeaserStartUnix, item.EventStartUnix, item.EventDurationUnix, item.Index) = week;
        item.EventTag = TagOf(item.Index);
        FeatureCalendarResolver.RemapBoardEventSetIDs(item, item.Index);
    }

    private void SetRunningBoardConfigItem(EventBoardConfigItem item) =>
        _runningEventBoardConfigItems[_runningEventBoardIndex = item.Index] = item;

    private void RemoveRunningBoardConfigItem(EventBoardConfigItem item)
    {
        if (GetActiveAndNonFinishedBoardConfigItem()?.IsSameEvent(item) != true)
            return;
        _runningEventBoardConfigItems.Remove(_runningEventBoardIndex);
        _runningEventBoardIndex = -1;
    }
}

namespace RibbonRoom;

/// <summary>Where an album stands.</summary>
public enum CardCollectionState
{
    /// <summary>The player may collect, but has no record yet.</summary>
    None,
    BeforeStart,

    /// <summary>The player is on too low a level to hear of it.</summary>
    ActiveNonEligible,
    ActiveEligiblyOnlyTeaser,

    /// <summary>The player may begin.</summary>
    StartTime,
    Active,
    Finished,
}

/// <summary>One album from its teaser to its end.</summary>
public sealed partial class CardCollectionHandler : FeatureHandlerBase, IBoardEventProcessHandler, IContentTextsHandler
{
    private const string TriggerHeader = "cardcollection_";

    private readonly BoardEntity _player;
    private readonly CardCollectionHandlerManager _manager;
    private readonly LateContent<CardAlbumContent> _content;
    private CardCollectionAlbumEntity? _record;
    private long _endedAt;

    public CardCollectionHandler(BoardEntity player, CardAlbumConfig album, CardCollectionHandlerManager manager)
    {
        (ID, _player, Album, _manager) = (album.ID, player, album, manager);
        _content = new(() => CardAlbumContent.Find(Label));
    }

    public CardAlbumConfig Album { get; }

    /// <summary>The album's pictures. An album without them is not due yet.</summary>
    public CardAlbumContent Content => _content.Value!;

    public CardCollectionState CollectionState { get; private set; }

    public FeatureEndType FeatureEndType { get; private set; }

    public CardCollectionCardPackRewardController CardPackRewardController { get; private set; } = null!;

    public CardSalesHandler CardSales { get; private set; } = null!;

    public CardCollectionAlbumEntity AlbumEntity => _record!;

    public override bool IsActive => CollectionState == CardCollectionState.Active;

    public bool IsStarted => _record is { IsStarted: true };

    public bool IsCollectionFinished => CollectionState == CardCollectionState.Finished;

    public long RemainingTime => Album.EndTime - DateUtils.CurrentMillisecond();

    public string? LocalizationTableName => _content.Value?.TextTable;

    /// <summary>There is something to show: a teaser, an album to fill, or how it ended.</summary>
    internal bool IsDue =>
        IsInitialized && _content.IsHere && _record is { IsFinishedCompletely: false } && (!IsCollectionFinished || IsStarted);

    /// <summary>For the log: what an album lacks that is not due.</summary>
    internal string Obstacle =>
        _record == null ? "no entity"
        : !_content.IsHere ? $"no addressable. Label={Label}"
        : IsCollectionFinished && !IsStarted ? "Finished+NotStarted"
        : $"state={CollectionState} finished={_record.IsFinishedCompletely}";

    /// <summary>The player has begun it, and its pictures have been lost. No other takes its place meanwhile.</summary>
    internal bool IsAwaited => IsInitialized && !_content.IsHere && _record is { IsStarted: true, IsFinishedCompletely: false };

    internal bool IsOver => !IsInitialized;

    /// <summary>Without an argument "{0}" is the number of pages and "{1}" that of the cards on each.</summary>
    public string Text(string key, object? argument = null) =>
        Localizer.Instance.GetLocalizedStringFromTable(
            Content.TextTable,
            key,
            argument ?? (int[])[Album.Categories.Count, Album.Categories.FirstOrDefault()?.Cards.Length ?? 0]
        );

    public override void Initialize()
    {
        LogManager.LogAll($"CardCollection Initialize ID: {ID} State: {GetState()} IsInitialized: {IsInitialized}");
        IsInitialized = true;
        Begin();
    }

    public void ProcessBoardEvent() => Process();

    public override void Process()
    {
        if (IsClockPutRight)
            TakeBackEnd();
        if (!IsInitialized)
            return;
        switch (CollectionState)
        {
            case CardCollectionState.BeforeStart or CardCollectionState.ActiveNonEligible when GetState() != CollectionState:
            case CardCollectionState.ActiveEligiblyOnlyTeaser when GetState() == CardCollectionState.StartTime:
                Begin();
                break;
            case CardCollectionState.ActiveEligiblyOnlyTeaser or CardCollectionState.StartTime when RemainingTime < 1:
                FinishCollection(FeatureEndType.TimeOut);
                break;
            case CardCollectionState.Active when RemainingTime < 0:
                FinishCollection(FeatureEndType.TimeOut);
                break;
            // A clock that was set back may have opened an earlier album, which comes first.
            case CardCollectionState.Active when _manager.ActiveCardCollectionHandler == this:
                CardPackRewardController.ProcessCardPackReward();
                CardSales.Process();
                break;
        }
    }

    /// <summary>The player has opened the album, and understood it.</summary>
    public void StartCollection()
    {
        if (CollectionState != CardCollectionState.StartTime)
            return;
        AlbumEntity.IsStarted = true;
        AlbumEntity.KeepPrizes(Album);
        CollectionState = CardCollectionState.Active;
        TellActivity();
        SaveBoard();
    }

    /// <summary>Time is up, or the last page is full.</summary>
    public void FinishCollection(FeatureEndType featureEndType)
    {
        LogManager.LogAll(
            $"CardCollection FinishCollection ID: {ID} featureEndType: {featureEndType} isTutorialActive: {IsTutorialRunning}"
        );
        bool wasActive = IsActive;
        _endedAt = DateUtils.CurrentMillisecond();
        (CollectionState, FeatureEndType) = (CardCollectionState.Finished, featureEndType);
        if (wasActive)
            TellActivity();
        EventBus<CardCollectionEvent.FinishCollectionOnUpdateTick>.Raise(new(featureEndType, this));
        if (IsTutorialRunning)
            TutorialController.Instance.BreakOffSequence();
        if (!IsStarted)
            FinishCompletely();
    }

    /// <summary>From now on this is the album that the player sees.</summary>
    internal void InitializeCollectionHandler()
    {
        LogManager.LogAll($"CardCollection InitializeCollectionHandler Started ID: {ID}");
        CardPackRewardController = new(_player, this);
        CardSales = new(_player, this);
        if (IsCollectionFinished)
            FeatureEndType = AlbumEntity.IsAlbumRewardTaken ? FeatureEndType.MaxReached : FeatureEndType.TimeOut;
        if (IsActive)
            TellActivity();
        LogManager.LogAll($"CardCollection InitializeCollectionHandler Finished ID: {ID}");
    }

    /// <summary>An album begins when its time has come for the server, too. It ends with the player's clock.</summary>
    private bool IsClockAhead =>
        SDKController.Instance?.GetLastServerTime() is > 0 and var serverTime && Album.IsUpcomingCollection(serverTime);

    internal CardCollectionState GetState()
    {
        long now = DateUtils.CurrentMillisecond();
        int level = _player.User.Level;
        return !_content.IsHere ? CardCollectionState.BeforeStart
            : Album.IsCollectionAlreadyPassed(now) ? CardCollectionState.Finished
            : Album.IsUpcomingCollection(now) || IsClockAhead ? CardCollectionState.BeforeStart
            : IsStarted ? (_record!.IsAlbumRewardTaken ? CardCollectionState.Finished : CardCollectionState.Active)
            : level < Album.TeaserLevel ? CardCollectionState.ActiveNonEligible
            : level < Album.UnlockLevel ? CardCollectionState.ActiveEligiblyOnlyTeaser
            : _record == null ? CardCollectionState.None
            : CardCollectionState.StartTime;
    }

    /// <summary>Looks where the album stands, when the game starts and when its time or the player's level has come.</summary>
    private void Begin()
    {
        _record ??= _manager.FindRecord(ID);
        _record?.KeepTurn(Album.StartTime, Album.EndTime, Album.ContentLabel);
        CollectionState = GetState();
        // A switch or a wrong clock can end an album too early. That is taken back.
        if (IsActive)
            AlbumEntity.IsFinishedCompletely = false;
        if (CollectionState is CardCollectionState.BeforeStart or CardCollectionState.ActiveNonEligible)
            return;
        Album.FitInto(Content.Pages.Count);
        if (_record == null && !IsCollectionFinished)
        {
            _record = _manager.CreateRecord(Album);
            CollectionState = GetState();
        }
        if (CollectionState != CardCollectionState.Finished)
            _record?.AddPages(Album);
        _record?.KeepPrizes(Album);
        if (!IsDue)
        {
            IsInitialized = false;
            return;
        }
        _manager.SetActiveCollection();
    }

    /// <summary>The clock stands before the end that it has brought.</summary>
    private bool IsClockPutRight =>
        IsCollectionFinished
        && IsStarted
        && DateUtils.CurrentMillisecond() is var now
        && now < _endedAt
        && now < Album.EndTime
        && GetState() == CardCollectionState.Active;

    private void TakeBackEnd()
    {
        bool isStillShown = _manager.ActiveCardCollectionHandler == this;
        Initialize();
        if (isStillShown)
            TellActivity();
    }

    private void TellActivity()
    {
        ItemRewardConvertHandler.ChangeFeatureStatus(
            FeatureType.CardCollection,
            IsActive ? ItemRewardConvertType.FeatureItem : ItemRewardConvertType.GameItem
        );
        EventBus<ShelfEvents.Opened>.Raise(new());
    }
}

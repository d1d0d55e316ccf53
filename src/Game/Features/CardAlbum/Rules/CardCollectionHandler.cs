namespace RibbonRoom;

/// <summary>Where an album stands.</summary>
public enum CardCollectionState
{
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
public sealed partial class CardCollectionHandler : FeatureHandlerBase, IContentTextsHandler
{
    private const string TriggerHeader = "cardcollection_";

    private readonly BoardEntity _player;
    private readonly CardCollectionHandlerManager _manager;
    private readonly PackContent<CardAlbumContent> _content;
    private CardCollectionAlbumEntity? _record;

    public CardCollectionHandler(BoardEntity player, CardAlbumConfig album, CardCollectionHandlerManager manager)
    {
        (ID, _player, Album, _manager) = (album.ID, player, album, manager);
        _content = new(() => CardAlbumContent.Find(Label));
        _record = manager.FindRecord(ID);
    }

    public CardAlbumConfig Album { get; }

    /// <summary>The album's pictures. An album without them is not due yet.</summary>
    public CardAlbumContent Content => _content.Value!;

    /// <summary>Asked, never kept: the clock and the record may change at any time. What she has begun runs to its end.</summary>
    public CardCollectionState CollectionState
    {
        get
        {
            long now = DateUtils.CurrentMillisecond();
            int level = _player.User.Level;
            return !_content.IsHere ? CardCollectionState.BeforeStart
                : Album.IsCollectionAlreadyPassed(now) ? CardCollectionState.Finished
                : IsStarted ? (AlbumEntity.IsAlbumRewardTaken ? CardCollectionState.Finished : CardCollectionState.Active)
                : Album.IsUpcomingCollection(now) || IsClockAhead ? CardCollectionState.BeforeStart
                : level < Album.TeaserLevel ? CardCollectionState.ActiveNonEligible
                : level < Album.UnlockLevel ? CardCollectionState.ActiveEligiblyOnlyTeaser
                : CardCollectionState.StartTime;
        }
    }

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
        CollectionState switch
        {
            CardCollectionState.BeforeStart or CardCollectionState.ActiveNonEligible => false,
            CardCollectionState.Finished => _record is { IsStarted: true, IsFinishedCompletely: false },
            _ => true,
        };

    /// <summary>For the log: what an album lacks that is not due.</summary>
    internal string Obstacle =>
        _record == null ? "no entity"
        : !_content.IsHere ? $"no addressable. Label={Label}"
        : IsCollectionFinished && !IsStarted ? "Finished+NotStarted"
        : $"state={CollectionState} finished={_record.IsFinishedCompletely}";

    /// <summary>The player has begun it, and its pictures have been lost. No other takes its place meanwhile.</summary>
    internal bool IsAwaited => !_content.IsHere && _record is { IsStarted: true, IsFinishedCompletely: false };

    private bool IsShown => _manager.ActiveCardCollectionHandler == this;

    /// <summary>Without an argument "{0}" is the number of pages and "{1}" that of the cards on each.</summary>
    public string Text(string key, object? argument = null) =>
        Localizer.Instance.GetLocalizedStringFromTable(
            Content.TextTable,
            key,
            argument ?? (int[])[Album.Categories.Count, Album.Categories.FirstOrDefault()?.Cards.Length ?? 0]
        );

    public override void Initialize()
    {
        LogManager.LogToAll($"CardCollection Initialize ID: {ID} State: {CollectionState} IsInitialized: {IsInitialized}");
        base.Initialize();
    }

    /// <summary>The player has opened the album, and understood it.</summary>
    public void StartCollection()
    {
        if (CollectionState != CardCollectionState.StartTime)
            return;
        AlbumEntity.IsStarted = true;
        AlbumEntity.KeepPrizes(Album);
        _manager.Look();
        SaveBoard();
    }

    /// <summary>From now on this is the album that the player sees.</summary>
    internal void Open()
    {
        LogManager.LogToAll($"CardCollection InitializeCollectionHandler Started ID: {ID}");
        Album.FitInto(Content.Pages.Count);
        _record ??= _manager.CreateRecord(Album);
        _record.KeepTurn(Album.StartTime, Album.EndTime, Album.ContentLabel);
        if (!IsCollectionFinished)
        {
            // A switch or a wrong clock can end an album too early. That is taken back.
            _record.IsFinishedCompletely = false;
            _record.AddPages(Album);
        }
        _record.KeepPrizes(Album);
        CardPackRewardController = new(_player, this);
        CardSales = new(this);
        LogManager.LogToAll($"CardCollection InitializeCollectionHandler Finished ID: {ID}");
    }

    /// <summary>An album begins when its time has come for the server, too. It ends with the player's clock.</summary>
    private bool IsClockAhead =>
        SDKController.Instance?.GetLastServerTime() is > 0 and var serverTime && Album.IsUpcomingCollection(serverTime);
}

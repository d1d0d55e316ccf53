namespace RibbonRoom;

/// <summary>Where an album stands.</summary>
public enum CardAlbumState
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
public sealed partial class CardAlbumHandler : FeatureHandlerBase, IContentTextsHandler
{
    private const string ReasonPrefix = "cardcollection_";

    private readonly BoardEntity _player;
    private readonly CardAlbumManager _manager;
    private readonly PackContent<CardAlbumContent> _content;
    private CardCollectionAlbumEntity? _albumEntity;

    public CardAlbumHandler(BoardEntity player, CardAlbumConfig album, CardAlbumManager manager)
    {
        ID = album.ID;
        _player = player;
        AlbumConfig = album;
        _manager = manager;
        _content = new(() => CardAlbumContent.FindByLabel(ContentLabel));
        _albumEntity = manager.FindAlbumEntity(ID);
    }

    public CardAlbumConfig AlbumConfig { get; }

    /// <summary>The album's pictures. An album without them is not due yet.</summary>
    public CardAlbumContent Content => _content.Value!;

    /// <summary>Asked, never kept: the clock and the record may change at any time. What she has begun runs to its end.</summary>
    public CardAlbumState AlbumState
    {
        get
        {
            long now = DateUtils.GetCurrentMilliseconds();
            int playerLevel = _player.User.Level;
            if (!_content.IsAvailable)
                return CardAlbumState.BeforeStart;
            if (AlbumConfig.EndedBefore(now))
                return CardAlbumState.Finished;
            if (IsStarted)
                return AlbumEntity.IsAlbumRewardTaken ? CardAlbumState.Finished : CardAlbumState.Active;
            if (AlbumConfig.StartsAfter(now) || IsPlayerClockAhead)
                return CardAlbumState.BeforeStart;
            if (playerLevel < AlbumConfig.TeaserLevel)
                return CardAlbumState.ActiveNonEligible;
            return playerLevel < AlbumConfig.UnlockLevel ? CardAlbumState.ActiveEligiblyOnlyTeaser : CardAlbumState.StartTime;
        }
    }

    public CardPackHandler PackHandler { get; private set; } = null!;

    public CardSalesHandler CardSales { get; private set; } = null!;

    public CardCollectionAlbumEntity AlbumEntity => _albumEntity!;

    public override bool IsActive => AlbumState == CardAlbumState.Active;

    public bool IsStarted => _albumEntity is { IsStarted: true };

    public bool IsAlbumFinished => AlbumState == CardAlbumState.Finished;

    public long RemainingMs => AlbumConfig.EndTime - DateUtils.GetCurrentMilliseconds();

    public string? LocalizationTableName => _content.Value?.TextTable;

    /// <summary>There is something to show: a teaser, an album to fill, or how it ended.</summary>
    internal bool ShouldShowAlbum =>
        AlbumState switch
        {
            CardAlbumState.BeforeStart or CardAlbumState.ActiveNonEligible => false,
            CardAlbumState.Finished => _albumEntity is { IsStarted: true, IsFinishedCompletely: false },
            _ => true,
        };

    /// <summary>For the log: what an album lacks that is not due.</summary>
    internal string NotShownReason =>
        _albumEntity == null ? "no entity"
        : !_content.IsAvailable ? $"no addressable. Label={ContentLabel}"
        : IsAlbumFinished && !IsStarted ? "Finished+NotStarted"
        : $"state={AlbumState} finished={_albumEntity.IsFinishedCompletely}";

    /// <summary>The player has begun it, and its pictures have been lost. No other takes its place meanwhile.</summary>
    internal bool IsContentMissing => !_content.IsAvailable && _albumEntity is { IsStarted: true, IsFinishedCompletely: false };

    private bool IsCurrentAlbum => _manager.CurrentAlbum == this;

    /// <summary>Without an argument "{0}" is the number of pages and "{1}" that of the cards on each.</summary>
    public string GetText(string key, object? argument = null)
    {
        if (argument == null)
        {
            int cardsPerPage = AlbumConfig.Categories.FirstOrDefault()?.Cards.Length ?? 0;
            argument = (int[])[AlbumConfig.Categories.Count, cardsPerPage];
        }
        return Localizer.Instance.GetLocalizedStringFromTable(Content.TextTable, key, argument);
    }

    public override void Initialize()
    {
        LogManager.LogAlways($"CardCollection Initialize ID: {ID} State: {AlbumState} IsInitialized: {IsInitialized}");
        base.Initialize();
    }

    /// <summary>The player has opened the album, and understood it.</summary>
    public void StartAlbum()
    {
        if (AlbumState != CardAlbumState.StartTime)
            return;
        AlbumEntity.IsStarted = true;
        AlbumEntity.FreezeRewards(AlbumConfig);
        _manager.UpdateCurrentAlbum();
        SaveBoard();
    }

    /// <summary>From now on this is the album that the player sees.</summary>
    internal void MakeCurrent()
    {
        LogManager.LogAlways($"CardCollection InitializeCollectionHandler Started ID: {ID}");
        AlbumConfig.ReducePagesTo(Content.Pages.Count);
        _albumEntity ??= _manager.CreateAlbumEntity(AlbumConfig);
        _albumEntity.SetDatesAndContent(AlbumConfig.StartTime, AlbumConfig.EndTime, AlbumConfig.ContentLabel);
        if (!IsAlbumFinished)
        {
            // A switch or a wrong clock can end an album too early. That is taken back.
            _albumEntity.IsFinishedCompletely = false;
            _albumEntity.AddMissingPages(AlbumConfig);
        }
        _albumEntity.FreezeRewards(AlbumConfig);
        PackHandler = new(_player, this);
        CardSales = new(this);
        LogManager.LogAlways($"CardCollection InitializeCollectionHandler Finished ID: {ID}");
    }

    /// <summary>An album begins when its time has come for the server, too. It ends with the player's clock.</summary>
    private bool IsPlayerClockAhead
    {
        get
        {
            long serverTime = SDKController.Instance?.GetLastServerTimeMs() ?? 0;
            return serverTime > 0 && AlbumConfig.StartsAfter(serverTime);
        }
    }
}

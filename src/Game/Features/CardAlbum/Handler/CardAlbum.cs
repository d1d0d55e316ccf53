namespace RibbonRoom;

/// <summary>Manages one album, from its teaser to its end.</summary>
public sealed partial class CardAlbum : FeatureHandlerBase, IFeatureWithTextTable
{
    private const string RewardReasonPrefixForAnalytics = "cardcollection_";

    private readonly PlayerSave _player;
    private readonly CardAlbumManager _manager;
    private readonly DownloadablePackContent<CardAlbumContent> _content;
    private CardCollectionAlbumEntity? _albumEntity;

    public CardAlbum(PlayerSave player, CardAlbumConfig album, CardAlbumManager manager)
    {
        ID = album.ID;
        _player = player;
        AlbumConfig = album;
        _manager = manager;
        _content = new(() => CardAlbumContent.FindByContentLabel(ContentPackLabel));
        _albumEntity = manager.FindAlbumEntity(ID);
    }

    public CardAlbumConfig AlbumConfig { get; }

    /// <summary>The theme of the album. The album is not shown while this is null.</summary>
    public CardAlbumContent Content => _content.Content!;

    public CardPackHandler CardPackHandler { get; private set; } = null!;

    public CardPackOffersHandler CardPackOffers { get; private set; } = null!;

    public CardCollectionAlbumEntity AlbumEntity => _albumEntity!;

    public long MsUntilEnd => AlbumConfig.EndTime - DateUtils.GetCurrentUnixMilliseconds();

    public string? TextTableNameInContentPack => _content.Content?.TextTable;

    private bool IsCurrentAlbum => _manager.CurrentAlbum == this;

    /// <summary>
    /// Returns a text of the album. By default, "{0}" becomes the number of pages and "{1}" the number of cards on each page.
    /// </summary>
    public string GetAlbumText(string textKey, object? placeholderValue = null)
    {
        if (placeholderValue == null)
        {
            int cardsPerPage = AlbumConfig.Categories.FirstOrDefault()?.Cards.Length ?? 0;
            placeholderValue = (int[])[AlbumConfig.Categories.Count, cardsPerPage];
        }
        return Localizer.Instance.GetLocalizedStringFromTable(Content.TextTable, textKey, placeholderValue);
    }

    public override void Initialize()
    {
        LogManager.LogAlways($"CardCollection Initialize ID: {ID} State: {AlbumState} IsInitialized: {IsAvailable}");
        base.Initialize();
    }

    public void StartAlbum()
    {
        if (AlbumState != CardAlbumState.StartTime)
            return;
        AlbumEntity.IsStarted = true;
        AlbumEntity.ApplySavedRewardsAndPagesToConfig(AlbumConfig);
        _manager.UpdateCurrentAlbum();
        SavePlayerData();
    }

    /// <summary>Makes this the album that the player sees.</summary>
    internal void ActivateAsCurrentAlbum()
    {
        LogManager.LogAlways($"CardCollection InitializeCollectionHandler Started ID: {ID}");
        AlbumConfig.LimitPageCount(Content.Pages.Count);
        CreateOrUpdateAlbumEntity();
        CardPackHandler = new(_player, this);
        CardPackOffers = new(this);
        LogManager.LogAlways($"CardCollection InitializeCollectionHandler Finished ID: {ID}");
    }

    private void CreateOrUpdateAlbumEntity()
    {
        _albumEntity ??= _manager.CreateAlbumEntity(AlbumConfig);
        _albumEntity.SetDatesAndContentLabel(AlbumConfig.StartTime, AlbumConfig.EndTime, AlbumConfig.ContentLabel);
        if (!IsAlbumFinished)
        {
            // A disabled config or a wrong clock can end an album too early, so an active album must not count as finished.
            _albumEntity.IsFinishedCompletely = false;
            _albumEntity.AddMissingPages(AlbumConfig);
        }
        _albumEntity.ApplySavedRewardsAndPagesToConfig(AlbumConfig);
    }

    /// <summary>True if the album has started by the player's clock, but not yet by the server's clock.</summary>
    private bool IsPlayerClockAheadOfServer
    {
        get
        {
            long serverTime = Installation.LastKnownServerTimeMs;
            return serverTime > 0 && AlbumConfig.StartsAfter(serverTime);
        }
    }

    public List<AlbumCard> GetCards(CardCategoryConfig category) =>
        [.. category.Cards.Select(card => AlbumCard.Create(category.ID, card, AlbumEntity))];

    public void MarkCardsSeen(int categoryID)
    {
        var newCards = AlbumEntity
            .CategoryEntities.Where(category => category.ID == categoryID)
            .SelectMany(category => category.TakenCards);
        foreach (var card in newCards)
            card.IsNew = false;
        SavePlayerData();
    }
}

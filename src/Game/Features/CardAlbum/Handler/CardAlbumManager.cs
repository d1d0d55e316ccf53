namespace RibbonRoom;

/// <summary>Manages the card albums, and chooses the current one.</summary>
public sealed partial class CardAlbumManager
    : FeatureHandlerBase,
        ICardAlbumManager,
        ISplashScreenClosedHandler,
        IFeatureUpdatedOnEventBoard,
        IFeatureWithShopSection
{
    private readonly PlayerSave _player;
    private readonly SeasonalCycleConfig? _seasonCycle;
    private readonly List<CardAlbum> _albums = [];
    private CardAlbum? _activeAlbum;

    public CardAlbumManager(PlayerSave player, CardCollectionConfig config, SeasonalCycleConfig? cycle)
    {
        ID = FeatureIDs.CardAlbumManager;
        _player = player;
        Config = config;
        _seasonCycle = cycle;
    }

    public static CardAlbumManager? Current => CurrentGame.Features?.GetHandler<CardAlbumManager>();

    public CardCollectionConfig Config { get; }

    /// <summary>The album that the player sees. If several albums could be shown, this is the one that started first.</summary>
    public CardAlbum? CurrentAlbum { get; private set; }

    public IReadOnlyList<CardAlbum> Albums => _albums;

    public override bool IsActive => CurrentAlbum is { IsActive: true };

    private List<CardCollectionAlbumEntity> AlbumEntities => (_player.FeatureEntity!.CardCollectionEntity ??= new()).AlbumEntities;

    public override void Initialize()
    {
        // The manager is registered first, because the album handlers use it.
        GetFeatureManager().RegisterHandler(this);
        IsAvailable = true;
        if (Config.Disable)
            return;
        var scheduledAlbums = CardAlbumScheduler.GetScheduledAlbums(
            Config.Collections,
            _seasonCycle,
            AlbumEntities,
            DateUtils.GetCurrentUnixMilliseconds()
        );
        ClearCardsOfPastAlbums(scheduledAlbums);
        var supportedAlbums = scheduledAlbums.Where(album => album.Type == CardAlbumType.Simple);
        foreach (var album in supportedAlbums.OrderBy(album => album.StartTime))
            AddAlbum(album);
        UpdateCurrentAlbum();
    }

    private void ClearCardsOfPastAlbums(List<CardAlbumConfig> scheduledAlbums)
    {
        var pastAlbums = AlbumEntities.FindAll(record =>
            record.IsFinishedCompletely && !scheduledAlbums.Exists(album => album.ID == record.ID)
        );
        // Keeps the cards of the latest past album, which continues if a wrong clock has ended it.
        foreach (var record in pastAlbums.SkipLast(1))
            record.DeleteCardsAndPacks();
    }

    private void AddAlbum(CardAlbumConfig album)
    {
        if (album.DisableCollection)
        {
            var isEndPopupPending = FindAlbumEntity(album.ID)?.IsEndPopupPending() == true;
            if (!isEndPopupPending)
                return;
            // A disabled album that the player has started ends as if its time were up.
            EndAlbumNow(album);
        }
        var handler = new CardAlbum(_player, album, this);
        handler.RequestContentDownload();
        _albums.Add(handler);
        GetFeatureManager().StartHandler(handler);
    }

    private static void EndAlbumNow(CardAlbumConfig album)
    {
        long justPassedMs = DateUtils.GetCurrentUnixMilliseconds() - 1;
        album.EndTime = Math.Min(album.EndTime, justPassedMs);
    }

    public override void UpdateFeature()
    {
        UpdateCurrentAlbum();
        _activeAlbum?.CardPackHandler.RefillCardReplacementsAndRemoveExpiredJokers();
        _activeAlbum?.CardPackOffers.RestockIfDue();
    }

    public void UpdateOnEventBoard() => UpdateFeature();

    public void OnSplashScreenClosed()
    {
        CurrentGame.SoundController?.AddFeatureSounds(CardSounds.AllSounds);
        RegisterWithFeatureItemReplacer();
    }

    public ShopSectionOrder ShopSectionOrder => ShopSectionOrder.CardPacks;

    public void AddShopSection(ShopPagesController shop)
    {
        if (CurrentAlbum?.CardPackOffers is not { AreOffersAvailable: true } offers)
            return;
        var section = shop.AddSectionToTodayPage<ShopCardPackOffersSection>("CardSalesSection");
        section.TitleText.Text = offers.ShopSectionTitle;
        section.Initialize(offers);
    }

    public IRewardTooltipContent? GetCardPackTooltipContent(ItemInfo pack) => CurrentAlbum?.GetCardPackTooltipContent(pack);

    /// <summary>True if the calendar gives both albums the same pages.</summary>
    internal bool DoAlbumsHaveSamePages(int albumID, int otherID) =>
        FeatureCalendar.GetSeasonContentLabel(_seasonCycle, albumID) == FeatureCalendar.GetSeasonContentLabel(_seasonCycle, otherID);

    internal bool HasPlayerStartedOtherAlbumWithSamePages(int albumID) =>
        AlbumEntities.Exists(record => record.IsStarted && record.ID != albumID && DoAlbumsHaveSamePages(record.ID, albumID));

    internal CardCollectionAlbumEntity? FindAlbumEntity(int albumID) => AlbumEntities.Find(record => record.ID == albumID);

    internal CardCollectionAlbumEntity CreateAlbumEntity(CardAlbumConfig album)
    {
        var record = new CardCollectionAlbumEntity(album);
        AlbumEntities.Add(record);
        return record;
    }

    /// <summary>Updates which album the player sees. Called in every frame, and right after changes of the saved data.</summary>
    internal void UpdateCurrentAlbum()
    {
        var dueAlbum = _albums.Find(album => album.ShouldShowAlbum || album.IsContentMissing);
        // While the content of a started album is missing, no album is shown.
        var albumToShow = dueAlbum?.ShouldShowAlbum == true ? dueAlbum : null;
        if (albumToShow != CurrentAlbum)
            SwitchToAlbum(albumToShow);
        UpdateActiveAlbum();
    }

    private void UpdateActiveAlbum()
    {
        var activeAlbum = IsActive ? CurrentAlbum : null;
        if (activeAlbum == _activeAlbum)
            return;
        _activeAlbum = activeAlbum;
        InactiveFeatureItemReplacer.ReplaceItemsInBackground(
            FeatureType.CardCollection,
            IsActive ? ReplacementItemKind.FeatureItem : ReplacementItemKind.GameItem
        );
        EventBus<ShopShelfEvents.ShelfAvailabilityChanged>.Raise(new());
    }

    private void SwitchToAlbum(CardAlbum? newAlbum)
    {
        LogSkippedAlbums(newAlbum);
        var previousAlbum = CurrentAlbum;
        if (previousAlbum is { IsTutorialRunning: true })
            Tutorials.CancelFeatureTutorial();
        CurrentAlbum = newAlbum;
        newAlbum?.ActivateAsCurrentAlbum();
        // Packs are replaced only if the previous album has ended. An album that was only hidden by a wrong clock may return.
        if (previousAlbum is { IsAlbumFinished: true })
            ReplaceCardPacksAndShowPlaceholders();
    }

    private void LogSkippedAlbums(CardAlbum? newAlbum)
    {
        LogManager.LogAlways($"CardCollection SetActiveCollection: {_albums.Count} handlers");
        foreach (var album in _albums.TakeWhile(album => album != newAlbum))
            LogManager.LogAlways($"CardCollection SetActiveCollection: handler {album.ID} skipped — {album.ReasonAlbumNotShown}");
    }
}

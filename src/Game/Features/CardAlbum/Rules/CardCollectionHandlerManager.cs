namespace RibbonRoom;

/// <summary>Keeps the albums, knows which one the player collects, and answers for it to the rest of the game.</summary>
public sealed partial class CardCollectionHandlerManager
    : FeatureHandlerBase,
        ICardCollectionHandler,
        IMainSceneStartedHandler,
        IBoardEventProcessHandler
{
    private readonly BoardEntity _player;
    private readonly SeasonalCycleConfig? _cycle;
    private readonly List<CardCollectionHandler> _albums = [];
    private CardCollectionHandler? _filled;

    public CardCollectionHandlerManager(BoardEntity player, CardCollectionConfig config, SeasonalCycleConfig? cycle)
    {
        ID = FeatureIDs.CardCollectionTemp;
        (_player, Config, _cycle) = (player, config, cycle);
    }

    public static CardCollectionHandlerManager? Current => CurrentGame.Features?.GetHandler<CardCollectionHandlerManager>();

    public CardCollectionConfig Config { get; }

    /// <summary>The one album that the player sees: of those that are due the one that began first.</summary>
    public CardCollectionHandler? ActiveCardCollectionHandler { get; private set; }

    public IReadOnlyList<CardCollectionHandler> CardCollectionHandlers => _albums;

    public override bool IsActive => ActiveCardCollectionHandler is { IsActive: true };

    private List<CardCollectionAlbumEntity> Records => (_player.FeatureEntity!.CardCollectionEntity ??= new()).AlbumEntities;

    public override void Initialize()
    {
        // Whoever asks for an album while it starts finds it here.
        GetMasterFeatureHandler().ActivateProcessingHandler(this);
        IsInitialized = true;
        if (Config.Disable)
            return;
        var albums = CardAlbumSeasons.Resolve(Config.Collections, _cycle, Records, DateUtils.CurrentMillisecond());
        // The last one comes back if it was a wrong clock that ended it.
        foreach (
            var record in Records.Where(record => record.IsFinishedCompletely && !albums.Exists(album => album.ID == record.ID)).SkipLast(1)
        )
            record.ForgetCards();
        foreach (var album in albums.Where(album => album.Type == CardCollectionType.Simple).OrderBy(album => album.StartTime))
        {
            // A switch is an end like any other for who is in the middle.
            if (album.DisableCollection)
            {
                if (FindRecord(album.ID) is not { IsStarted: true, IsFinishedCompletely: false })
                    continue;
                album.EndTime = Math.Min(album.EndTime, DateUtils.CurrentMillisecond() - 1);
            }
            var handler = new CardCollectionHandler(_player, album, this);
            handler.RequestContent();
            _albums.Add(handler);
            GetMasterFeatureHandler().StartHandler(handler);
        }
        Look();
    }

    public override void Process()
    {
        Look();
        _filled?.CardPackRewardController.ProcessCardPackReward();
        _filled?.CardSales.Process();
    }

    public void ProcessBoardEvent() => Process();

    public void OnMainSceneStarted()
    {
        CurrentGame.Sound?.AddSounds(CardSounds.All);
        InitializeItemRewardConversion();
    }

    public IRewardBubbleInfo? GetCardPackBubbleInfo(ItemInfo pack) => ActiveCardCollectionHandler?.GetCardPackBubbleInfo(pack);

    /// <summary>Whether the calendar gives both albums the same pages.</summary>
    internal bool IsSameBook(int albumID, int otherID) =>
        FeatureCalendarResolver.GetSeasonLabel(_cycle, albumID) == FeatureCalendarResolver.GetSeasonLabel(_cycle, otherID);

    internal bool HasMetBook(int albumID) =>
        Records.Exists(record => record.IsStarted && record.ID != albumID && IsSameBook(record.ID, albumID));

    internal CardCollectionAlbumEntity? FindRecord(int albumID) => Records.Find(record => record.ID == albumID);

    internal CardCollectionAlbumEntity CreateRecord(CardAlbumConfig album)
    {
        var record = new CardCollectionAlbumEntity(album);
        Records.Add(record);
        return record;
    }

    /// <summary>Which album she sees, and whether she fills it. In each frame, and at once for whoever changes the record.</summary>
    internal void Look()
    {
        var due = _albums.Find(album => album.IsDue || album.IsAwaited);
        if (due is { IsDue: false })
            due = null;
        if (due != ActiveCardCollectionHandler)
            Show(due);
        var filled = IsActive ? ActiveCardCollectionHandler : null;
        if (filled == _filled)
            return;
        _filled = filled;
        ItemRewardConvertHandler.ChangeFeatureStatus(
            FeatureType.CardCollection,
            IsActive ? ItemRewardConvertType.FeatureItem : ItemRewardConvertType.GameItem
        );
        EventBus<ShelfEvents.Opened>.Raise(new());
    }

    private void Show(CardCollectionHandler? due)
    {
        LogManager.LogToAll($"CardCollection SetActiveCollection: {_albums.Count} handlers");
        foreach (var album in _albums.TakeWhile(album => album != due))
            LogManager.LogToAll($"CardCollection SetActiveCollection: handler {album.ID} skipped — {album.Obstacle}");
        var last = ActiveCardCollectionHandler;
        if (last is { IsTutorialRunning: true })
            TutorialController.Instance.BreakOffSequence();
        ActiveCardCollectionHandler = due;
        due?.Open();
        // One that a clock has only hidden comes back for its packs.
        if (last is { IsCollectionFinished: true })
            new GrantedRewards(ExchangePacks()).ShowWhenFree(new() { Title = "key_offer_gifts_arrive" }).Forget();
    }
}

namespace RibbonRoom;

// Pages and the album are paid in the moment in which their last card arrives. The player sees it when the cards have flown home.
public sealed partial class CardCollectionHandler
{
    private readonly Queue<(int CategoryID, GrantedRewards Payment)> _completedCategories = [];
    private GrantedRewards? _completedAlbum;

    public List<CardCollectionCardViewInfo> GetCards(CardCategoryConfig category) =>
        [.. category.Cards.Select(card => CardCollectionCardViewInfo.Of(category.ID, card, AlbumEntity))];

    /// <summary>The player looks at a page: none of its cards is new any more.</summary>
    public void UpdateNewOpenedCards(int categoryID)
    {
        var newCards = AlbumEntity
            .CategoryEntities.Where(category => category.ID == categoryID)
            .SelectMany(category => category.TakenCards);
        foreach (var card in newCards)
            card.IsNew = false;
        SaveBoard();
    }

    /// <summary>Nobody gives stars for nothing.</summary>
    public IEnumerable<StarStoreChestConfig> StarStoreChests =>
        Album.StarStoreConfig.ChestConfigs.Where(chest => chest.Reward.HoldsAnything());

    public bool CanOpenStarStoreChest() => StarStoreChests.Any(chest => chest.StarPrice <= AlbumEntity.StarCount);

    /// <returns>None if the stars don't reach.</returns>
    public GrantedRewards? BuyStarStoreChest(StarStoreChestConfig chest)
    {
        if (chest.StarPrice > AlbumEntity.StarCount || chest.Reward is not { } reward || !IsStarStoreOpen)
            return null;
        AlbumEntity.StarCount -= chest.StarPrice;
        var payment = reward.Pay($"{TriggerHeader}starstore_{ID}_{reward.ID}");
        EventBus<CardCollectionEvent.StarCountChanged>.Raise(new(AlbumEntity.StarCount));
        EventBus<ReportEvent.CardCollectionCardStarSpend>.Raise(new(chest.StarPrice, $"star_chest_{reward.ID}", AlbumEntity.StarCount));
        return payment;
    }

    /// <summary>Pays what the last cards have completed.</summary>
    public void PayFullPages()
    {
        foreach (var category in Album.Categories.FindAll(category => AlbumEntity.IsCategoryReadyToComplete(category.ID)))
        {
            var payment = category.Reward.Pay($"{TriggerHeader}categorycomplete_{ID}_{category.ID}");
            _completedCategories.Enqueue((category.ID, payment));
        }
        if (AlbumEntity.IsAlbumReadyToComplete(Album))
        {
            _completedAlbum = Album.Reward.Pay($"{TriggerHeader}albumcomplete_{ID}");
            _manager.Look();
        }
        SaveBoard();
    }

    /// <summary>Shows each completed page, then the album. The pages' rewards fly together after the last show.</summary>
    public void CelebrateFullPages() => CelebrateNext([]);

    /// <summary>For testers: pays and shows a page, or the album, whether or not it is full.</summary>
    internal void PayAnyway(int categoryID = 0)
    {
        if (Album.Categories.Find(category => category.ID == categoryID) is { } category)
            _completedCategories.Enqueue((categoryID, category.Reward.Pay(PlayerCheats.Trigger)));
        else
            _completedAlbum = Album.Reward.Pay(PlayerCheats.Trigger);
        CelebrateFullPages();
    }

    private void CelebrateNext(List<RewardEntry> shown)
    {
        if (_completedCategories.TryDequeue(out var page))
        {
            shown.AddRange(page.Payment.Prizes);
            RewardsShowAreaRaiser.Raise(page.Payment.Prizes, new CardPageLook(this, page.CategoryID), () => CelebrateNext(shown));
            return;
        }
        var album = _completedAlbum;
        _completedAlbum = null;
        if (album != null)
            RewardsShowAreaRaiser.Raise(album.Prizes, new CardAlbumLook(this), () => GoHomeAfter([.. shown, .. album.Prizes]));
        else if (shown.Count > 0)
            new GrantedRewards(shown).Fly();
    }

    /// <summary>The prizes land where they were won. Then the full book is looked at where it stands.</summary>
    private static void GoHomeAfter(List<RewardEntry> rewards) =>
        new GrantedRewards(rewards).Fly(() =>
        {
            if (!CurrentGame.IsHomeChosen)
                SceneController.Instance?.ScreenNavigator.OpenMetaScreen();
        });
}

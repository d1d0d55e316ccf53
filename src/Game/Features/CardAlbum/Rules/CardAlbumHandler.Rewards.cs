namespace RibbonRoom;

// Pages and the album are paid in the moment in which their last card arrives. The player sees it when the cards have flown home.
public sealed partial class CardAlbumHandler
{
    private readonly Queue<(int CategoryID, GrantedRewards Payment)> _unshownCategoryRewards = [];
    private GrantedRewards? _unshownAlbumRewards;

    public List<AlbumCardInfo> GetCards(CardCategoryConfig category) =>
        [.. category.Cards.Select(card => AlbumCardInfo.Create(category.ID, card, AlbumEntity))];

    /// <summary>The player looks at a page: none of its cards is new any more.</summary>
    public void MarkCardsSeen(int categoryID)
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
        AlbumConfig.StarStoreConfig.ChestConfigs.Where(chest => chest.Reward.HasAnyReward());

    public bool CanAffordStarStoreChest() => StarStoreChests.Any(chest => chest.StarPrice <= AlbumEntity.StarCount);

    /// <returns>None if the stars don't reach.</returns>
    public GrantedRewards? BuyStarStoreChest(StarStoreChestConfig chest)
    {
        if (chest.StarPrice > AlbumEntity.StarCount || chest.Reward is not { } reward || !IsStarStoreOpen)
            return null;
        AlbumEntity.StarCount -= chest.StarPrice;
        var payment = reward.GrantReward($"{ReasonPrefix}starstore_{ID}_{reward.ID}");
        EventBus<CardAlbumEvents.StarCountChanged>.Raise(new(AlbumEntity.StarCount));
        EventBus<ReportEvents.CardStarsSpent>.Raise(new(chest.StarPrice, $"star_chest_{reward.ID}", AlbumEntity.StarCount));
        return payment;
    }

    /// <summary>Pays what the last cards have completed.</summary>
    public void GrantCompletionRewards()
    {
        foreach (var category in AlbumConfig.Categories.FindAll(category => AlbumEntity.TryCompleteCategory(category.ID)))
        {
            var payment = category.Reward.GrantReward($"{ReasonPrefix}categorycomplete_{ID}_{category.ID}");
            _unshownCategoryRewards.Enqueue((category.ID, payment));
        }
        if (AlbumEntity.TryCompleteAlbum(AlbumConfig))
        {
            _unshownAlbumRewards = AlbumConfig.Reward.GrantReward($"{ReasonPrefix}albumcomplete_{ID}");
            _manager.UpdateCurrentAlbum();
        }
        SaveBoard();
    }

    /// <summary>Shows each completed page, then the album. The pages' rewards fly together after the last show.</summary>
    public void ShowCompletionRewards() => ShowNextCompletionReward([]);

    /// <summary>For testers: pays and shows a page, or the album, whether or not it is full.</summary>
    internal void GrantAndShowRewards(int categoryID = 0)
    {
        if (AlbumConfig.Categories.Find(category => category.ID == categoryID) is { } category)
            _unshownCategoryRewards.Enqueue((categoryID, category.Reward.GrantReward(PlayerCheats.CheatReason)));
        else
            _unshownAlbumRewards = AlbumConfig.Reward.GrantReward(PlayerCheats.CheatReason);
        ShowCompletionRewards();
    }

    private void ShowNextCompletionReward(List<RewardEntry> shown)
    {
        if (_unshownCategoryRewards.TryDequeue(out var page))
        {
            shown.AddRange(page.Payment.Rewards);
            RewardsShowOpener.OpenRewardsShow(page.Payment.Rewards, new CardPageRewardsShowOptions(this, page.CategoryID), () =>
                ShowNextCompletionReward(shown)
            );
            return;
        }
        var album = _unshownAlbumRewards;
        _unshownAlbumRewards = null;
        if (album != null)
            RewardsShowOpener.OpenRewardsShow(album.Rewards, new CardAlbumRewardsShowOptions(this), () =>
                FlyRewardsAndOpenHome([.. shown, .. album.Rewards])
            );
        else if (shown.Count > 0)
            new GrantedRewards(shown).FlyToCounters();
    }

    /// <summary>The prizes land where they were won. Then the full book is looked at where it stands.</summary>
    private static void FlyRewardsAndOpenHome(List<RewardEntry> rewards) =>
        new GrantedRewards(rewards).FlyToCounters(() =>
        {
            if (!CurrentGame.IsHomeScreenSelected)
                SceneController.Instance?.ScreenNavigator.OpenMetaScreen();
        });
}

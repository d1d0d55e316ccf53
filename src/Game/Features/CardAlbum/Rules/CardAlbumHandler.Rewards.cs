namespace RibbonRoom;

// Pages and the album are paid in the moment in which their last card arrives. The player sees it when the cards have flown home.
public sealed partial class CardAlbumHandler
{
    private readonly Queue<(int CategoryID, GrantedRewards Rewards)> _unshownCategoryRewards = [];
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
        if (!IsStarStoreOpen || chest.Reward == null || chest.StarPrice > AlbumEntity.StarCount)
            return null;
        AlbumEntity.StarCount -= chest.StarPrice;
        var grantedRewards = chest.Reward.GrantReward($"{ReasonPrefix}starstore_{ID}_{chest.Reward.ID}");
        EventBus<CardAlbumEvents.StarCountChanged>.Raise(new(AlbumEntity.StarCount));
        EventBus<ReportEvents.CardStarsSpent>.Raise(new(chest.StarPrice, $"star_chest_{chest.Reward.ID}", AlbumEntity.StarCount));
        return grantedRewards;
    }

    /// <summary>Pays what the last cards have completed.</summary>
    public void GrantCompletionRewards()
    {
        foreach (var page in MarkFullPagesCompleted())
        {
            var pageRewards = page.Reward.GrantReward($"{ReasonPrefix}categorycomplete_{ID}_{page.ID}");
            _unshownCategoryRewards.Enqueue((page.ID, pageRewards));
        }
        var isAlbumJustCompleted = AlbumEntity.TryCompleteAlbum(AlbumConfig);
        if (isAlbumJustCompleted)
        {
            _unshownAlbumRewards = AlbumConfig.Reward.GrantReward($"{ReasonPrefix}albumcomplete_{ID}");
            _manager.UpdateCurrentAlbum();
        }
        SaveBoard();
    }

    private List<CardCategoryConfig> MarkFullPagesCompleted()
    {
        List<CardCategoryConfig> completedPages = [];
        foreach (var page in AlbumConfig.Categories)
        {
            var isJustCompleted = AlbumEntity.TryCompleteCategory(page.ID);
            if (isJustCompleted)
                completedPages.Add(page);
        }
        return completedPages;
    }

    /// <summary>Shows each completed page, then the album. The pages' rewards fly together after the last show.</summary>
    public void ShowCompletionRewards() => ShowNextCompletionReward([]);

    /// <summary>For testers: pays and shows a page, or the album, whether or not it is full.</summary>
    internal void GrantAndShowRewards(int categoryID = 0)
    {
        var category = AlbumConfig.Categories.Find(category => category.ID == categoryID);
        if (category != null)
            _unshownCategoryRewards.Enqueue((categoryID, category.Reward.GrantReward(PlayerCheats.CheatReason)));
        else
            _unshownAlbumRewards = AlbumConfig.Reward.GrantReward(PlayerCheats.CheatReason);
        ShowCompletionRewards();
    }

    private void ShowNextCompletionReward(List<RewardEntry> shownRewards)
    {
        if (_unshownCategoryRewards.Count > 0)
        {
            var (categoryID, pageRewards) = _unshownCategoryRewards.Dequeue();
            shownRewards.AddRange(pageRewards.Rewards);
            RewardsShowOpener.OpenRewardsShow(pageRewards.Rewards, new CardPageRewardsShowOptions(this, categoryID), () =>
                ShowNextCompletionReward(shownRewards)
            );
            return;
        }
        var albumRewards = _unshownAlbumRewards;
        _unshownAlbumRewards = null;
        if (albumRewards != null)
            RewardsShowOpener.OpenRewardsShow(albumRewards.Rewards, new CardAlbumRewardsShowOptions(this), () =>
                FlyRewardsAndOpenHome([.. shownRewards, .. albumRewards.Rewards])
            );
        else if (shownRewards.Count > 0)
            new GrantedRewards(shownRewards).FlyToCounters();
    }

    /// <summary>The prizes land where they were won. Then the full book is looked at where it stands.</summary>
    private static void FlyRewardsAndOpenHome(List<RewardEntry> rewards) =>
        new GrantedRewards(rewards).FlyToCounters(() =>
        {
            if (!CurrentGame.IsHomeScreenSelected)
                SceneController.Instance?.ScreenNavigator.OpenMetaScreen();
        });
}

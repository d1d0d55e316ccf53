namespace RibbonRoom;

// Grants the rewards for full pages and albums as soon as the player gets the last card. They are shown after the cards have flown to the
// album.
public sealed partial class CardAlbum
{
    private readonly Queue<(int CategoryID, GrantedRewards Rewards)> _unshownPageRewards = [];
    private GrantedRewards? _unshownAlbumRewards;

    public void GrantPageAndAlbumCompletionRewards()
    {
        foreach (var page in MarkFullPagesCompleted())
        {
            var pageRewards = page.Reward.GrantReward($"{RewardReasonPrefixForAnalytics}categorycomplete_{ID}_{page.ID}");
            SaveChanges.RunWhenComplete(() => _unshownPageRewards.Enqueue((page.ID, pageRewards)));
        }
        var isAlbumJustCompleted = AlbumEntity.TryCompleteAlbum(AlbumConfig);
        if (isAlbumJustCompleted)
        {
            var albumRewards = AlbumConfig.Reward.GrantReward($"{RewardReasonPrefixForAnalytics}albumcomplete_{ID}");
            SaveChanges.RunWhenComplete(() => _unshownAlbumRewards = albumRewards);
            SaveChanges.RunWhenComplete(_manager.UpdateCurrentAlbum);
        }
        SavePlayerData();
    }

    private List<CardCategoryConfig> MarkFullPagesCompleted()
    {
        List<CardCategoryConfig> completedPages = [];
        foreach (var page in AlbumConfig.Categories)
        {
            var isJustCompleted = AlbumEntity.TryCompletePage(page.ID);
            if (isJustCompleted)
                completedPages.Add(page);
        }
        return completedPages;
    }

    /// <summary>
    /// Shows the rewards of each completed page in its own popup, and then those of the album. All rewards fly to their counters after the
    /// last popup.
    /// </summary>
    public void ShowPageAndAlbumCompletionRewards() => ShowNextCompletionRewards([]);

    /// <summary>For testers: grants and shows the reward of a page or of the album, even if it is not complete.</summary>
    internal void GrantAndShowRewardsForTest(int categoryID = 0)
    {
        var category = AlbumConfig.Categories.Find(category => category.ID == categoryID);
        if (category != null)
            _unshownPageRewards.Enqueue((categoryID, category.Reward.GrantReward(PlayerCheats.CheatReasonForAnalytics)));
        else
            _unshownAlbumRewards = AlbumConfig.Reward.GrantReward(PlayerCheats.CheatReasonForAnalytics);
        ShowPageAndAlbumCompletionRewards();
    }

    private void ShowNextCompletionRewards(List<RewardEntry> rewardsShownSoFar)
    {
        if (_unshownPageRewards.Count > 0)
            ShowPageRewards(rewardsShownSoFar);
        else if (_unshownAlbumRewards != null)
            ShowAlbumRewards(_unshownAlbumRewards, rewardsShownSoFar);
        else if (rewardsShownSoFar.Count > 0)
            new GrantedRewards(rewardsShownSoFar).FlyToCounters();
    }

    private void ShowPageRewards(List<RewardEntry> rewardsShownSoFar)
    {
        var (categoryID, pageRewards) = _unshownPageRewards.Dequeue();
        rewardsShownSoFar.AddRange(pageRewards.Rewards);
        RewardPresentationOpener.OpenRewardPresentation(pageRewards.Rewards, new CardPageRewardPresentationOptions(this, categoryID), () =>
            ShowNextCompletionRewards(rewardsShownSoFar)
        );
    }

    private void ShowAlbumRewards(GrantedRewards albumRewards, List<RewardEntry> rewardsShownSoFar)
    {
        _unshownAlbumRewards = null;
        RewardPresentationOpener.OpenRewardPresentation(albumRewards.Rewards, new CardAlbumRewardPresentationOptions(this), () =>
            FlyRewardsAndOpenHomeScreen([.. rewardsShownSoFar, .. albumRewards.Rewards])
        );
    }

    private static void FlyRewardsAndOpenHomeScreen(List<RewardEntry> rewards) =>
        new GrantedRewards(rewards).FlyToCounters(() =>
        {
            if (!CurrentGame.IsHomeScreenSelected)
                BoardSceneController.Instance?.ScreenNavigator.OpenMetaScreen();
        });
}

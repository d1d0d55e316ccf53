namespace Tests.RewardFxTests;

public sealed class FeatureRewardTests : RewardTestBase
{
    [Fact]
    public void TheCoinCounterRisesWhenTheRewardsFlyAfterTheirShow()
    {
        GoHome();
        CreateRewardsWithCoins().ShowThenFly();
        AssertCoinsAreShownButNotCounted();

        TapRewardsShow();
        AssertAllRewardsHaveLanded();
    }

    [Fact]
    public void TheCoinCounterWaitsForQueuedRewardsToFly()
    {
        GoHome();
        CreateRewardsWithCoins().ShowAndQueueForFlight(new(), Game.Master.DestroyToken).FireAndForget();
        AssertCoinsAreShownButNotCounted();

        TapRewardsShow();
        Game.RunFor(2);
        Assert.Equal(User.Coin - CoinsInRewards, CurrencyCounters.DisplayedCoins);
        GrantedRewards.FlyQueuedRewards();
        AssertAllRewardsHaveLanded();
    }

    private const int CoinsInRewards = 5 + 10;

    /// <summary>Adds the coins to the save, but not yet to the counter.</summary>
    private GrantedRewards CreateRewardsWithCoins()
    {
        User.ChangeCoins(CoinsInRewards, sendUpdate: false);
        return new([RewardEntry.CreateCurrency(CoinId, 5), RewardEntry.CreateCurrency(CoinId, 10), RewardEntry.CreateBooster(1, 1)]);
    }

    private void AssertCoinsAreShownButNotCounted()
    {
        WaitForRewardsShow();
        Game.RunFor(4);
        // The two amounts of coins are shown as one reward, beside the booster.
        Assert.Equal(2, RewardPictures.Count);
        Assert.Equal(User.Coin - CoinsInRewards, CurrencyCounters.DisplayedCoins);
    }

    private void AssertAllRewardsHaveLanded()
    {
        WaitUntilRewardsHaveLanded();
        AssertCountersMatchSave();
        Assert.Equal("none", Game.PopupName);
        Assert.Empty(RewardPictures);
    }

    [Fact]
    public void ARewardViewReplacesAFeaturesItemByItsPlaceholder()
    {
        const string FeatureItem = "11_2",
            Placeholder = "12_3";
        var rewardView = ViewFactory.Create<RewardView>("RewardView", RewardLayer.LayerNode);
        rewardView.ShowReward(RewardEntry.CreateItem(11, 2, 1));
        FeatureItemReplacer.Initialize();
        FeatureItemReplacer.AddPlaceholdersOfFeature(
            FeatureType.CardCollection,
            [new() { FeatureItemSetIDLevel = FeatureItem, GameItemSetIDLevel = Placeholder }]
        );
        PackageContents package = new()
        {
            Items =
            [
                new()
                {
                    SetID = 11,
                    LevelID = 2,
                    Amount = 3,
                },
            ],
        };
        Assert.Equal([(12, 3, 3)], package.ResolveRandomAmounts().Items.Select(item => (item.SetID, item.LevelID, item.Amount)));
        FeatureItemReplacer.UpdateRewardImages();
        Game.RunFor(0.5f);
        Assert.Equal(Sprite.Get($"items/{Placeholder}"), rewardView.RewardImage.Sprite);
        Assert.Equal(Vector2.One, rewardView.Node.Scale);
    }
}

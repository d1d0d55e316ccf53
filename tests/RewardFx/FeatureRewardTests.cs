namespace Tests.RewardFxTests;

public sealed class FeatureRewardTests : RewardGame
{
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void TheCounterShowsAllCoinsAfterARewardsShow(bool queuesFlight)
    {
        GoHome();
        const int Coins = 5 + 10;
        User.ChangeCoin(Coins, sendUpdate: false);
        GrantedRewards rewards = new([
            RewardEntry.CreateCurrency(Coin, 5),
            RewardEntry.CreateCurrency(Coin, 10),
            RewardEntry.CreateBooster(1, 1),
        ]);
        if (queuesFlight)
            rewards.ShowAndQueueForFlight(new(), Game.Master.DestroyToken).FireAndForget();
        else
            rewards.ShowThenFly();
        WaitForRewardsShow();
        Game.RunFor(4);
        // The two amounts of coins are shown as one reward, beside the booster, and the counter waits for them to land.
        Assert.Equal(2, RewardPictures.Count);
        Assert.Equal(User.Coin - Coins, Counters.Coin);

        TapRewardsShow();
        if (queuesFlight)
        {
            Game.RunFor(2);
            Assert.Equal(User.Coin - Coins, Counters.Coin);
            GrantedRewards.FlyQueuedRewards();
        }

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
        var rewardView = Views.Create<RewardView>("RewardView", RewardLayer.LayerNode);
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

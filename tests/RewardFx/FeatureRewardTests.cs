using static Tests.ItemCodes;

namespace Tests.RewardFxTests;

public sealed class FeatureRewardTests : RewardTestBase
{
    [Fact]
    public void TheCoinCounterRisesWhenTheRewardsFlyAfterTheirPresentation()
    {
        GoHome();
        CreateRewardsWithCoins().ShowThenFly();
        AssertCoinsAreShownButNotCounted();

        TapRewardPresentation();
        AssertAllRewardsHaveLanded();
    }

    [Fact]
    public void TheCoinCounterWaitsForQueuedRewardsToFly()
    {
        GoHome();
        CreateRewardsWithCoins().ShowAndQueueForFlight(new(), Game.Master.DestroyToken).FireAndForget();
        AssertCoinsAreShownButNotCounted();

        TapRewardPresentation();
        Game.RunFor(2);
        Assert.Equal(User.Coin - CoinsInRewards, CurrencyCounters.DisplayedCoins);
        GrantedRewards.FlyQueuedRewards();
        AssertAllRewardsHaveLanded();
    }

    private const int CoinsInRewards = 5 + 10;

    /// <summary>Adds the coins to the save, but not yet to the counter.</summary>
    private GrantedRewards CreateRewardsWithCoins()
    {
        User.ChangeCoins(CoinsInRewards, updatesCounter: false);
        return new([RewardEntry.CreateCurrency(CoinId, 5), RewardEntry.CreateCurrency(CoinId, 10), RewardEntry.CreateBooster(1, 1)]);
    }

    private void AssertCoinsAreShownButNotCounted()
    {
        WaitForRewardPresentation();
        Game.RunFor(4);
        Assert.Equal(2, DisplayedRewards.Count);
        Assert.Equal(User.Coin - CoinsInRewards, CurrencyCounters.DisplayedCoins);
    }

    private void AssertAllRewardsHaveLanded()
    {
        WaitUntilRewardsHaveLanded();
        AssertCountersMatchSave();
        Assert.Equal("none", Game.PopupName);
        Assert.Empty(DisplayedRewards);
    }

    private const string FeatureItem = Makeup2,
        Placeholder = Hair3;

    [Fact]
    public void ARewardViewShowsThePlaceholderOfAFeatureItem()
    {
        var rewardView = ViewFactory.Create<RewardView>("RewardView", RewardLayer.LayerNode);
        var featureItem = RewardEntry.CreateItem(MakeupSetId, 2, 1);
        rewardView.ShowReward(featureItem);
        ReplaceFeatureItemByPlaceholder();
        FeatureItemReplacer.UpdateRewardImages();
        Game.RunFor(0.5f);
        Assert.Equal(Sprite.Get($"items/{Placeholder}"), rewardView.RewardImage.Sprite);
        // The animation that replaces the picture has ended.
        Assert.Equal(Vector2.One, rewardView.Node.Scale);
    }

    [Fact]
    public void AGrantedPackageContainsThePlaceholderOfAFeatureItem()
    {
        const int Amount = 3;
        ReplaceFeatureItemByPlaceholder();
        PackageContents packageWithFeatureItem = new()
        {
            Items =
            [
                new()
                {
                    SetID = MakeupSetId,
                    LevelID = 2,
                    Amount = Amount,
                },
            ],
        };
        var grantedItem = Assert.Single(packageWithFeatureItem.GetContentsToGrant().Items);
        Assert.Equal(Placeholder, $"{new ItemInfo(grantedItem.SetID, grantedItem.LevelID)}");
        Assert.Equal(Amount, grantedItem.Amount);
    }

    private static void ReplaceFeatureItemByPlaceholder()
    {
        FeatureItemReplacer.Initialize();
        FeatureItemReplacer.AddPlaceholderPairs(
            FeatureType.CardCollection,
            [new() { FeatureItemSetIDLevel = FeatureItem, GameItemSetIDLevel = Placeholder }]
        );
    }
}

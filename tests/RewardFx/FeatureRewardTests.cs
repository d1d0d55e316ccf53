/*
 * Checks that the coin counter lags behind the save until presented rewards have landed, and that
 * a placeholder stands in for an item whose feature is disabled. The coin tests save the coins
 * silently, show the rewards, tap the presentation and let the pieces fly, comparing counter and
 * save at each stage. The placeholder tests register a pair of items first and then look at a
 * reward view or at the contents picked from a package.
 */
using static Tests.ItemCodes;

namespace Tests.RewardFxTests;

public sealed class FeatureRewardTests : RewardTestBase
{
    [Fact]
    public void TheCoinCounterRisesWhenTheRewardsFlyAfterTheirPresentation()
    {
        GoHome();
        CreateRewardsWithCoins().ShowThenFly();
        AssertShownRewardCoinsAreNotYetInCoinCounter();

        TapRewardPresentation();
        WaitUntilRewardsHaveLanded();
        AssertCurrencyCountersMatchSave();
        AssertPresentationIsClosed();
    }

    [Fact]
    public void TheCoinCounterWaitsForQueuedRewardsToFly()
    {
        GoHome();
        // Started without waiting for its end, since the test itself has to step the game and tap
        // afterwards.
        CreateRewardsWithCoins().ShowAndQueueForFlight(new(), Game.GameRoot.DestroyToken).FireAndForget();
        AssertShownRewardCoinsAreNotYetInCoinCounter();

        TapRewardPresentation();
        // Two seconds after the tap the counter still lacks the 15 coins: closing the presentation
        // starts no flight here, only FlyQueuedRewards does.
        Game.RunFor(2);
        Assert.Equal(User.Coin - CoinsInRewards, CurrencyCounters.DisplayedCoins);
        GrantedRewards.FlyQueuedRewards();
        WaitUntilRewardsHaveLanded();
        AssertCurrencyCountersMatchSave();
        AssertPresentationIsClosed();
    }

    /// <summary>
    /// Must equal the sum of the coin entries in CreateRewardsWithCoins, because the assertions
    /// subtract it from the saved coins.
    /// </summary>
    private const int CoinsInRewards = 5 + 10;

    private GrantedRewards CreateRewardsWithCoins()
    {
        // The save runs ahead of the counter by these coins. If the counter were updated here, the
        // later checks for a lag of 15 would fail.
        User.ChangeCoins(CoinsInRewards, updatesCounter: false);
        return new([
            RewardEntry.CreateForCurrency(CoinCurrencyId, 5),
            RewardEntry.CreateForCurrency(CoinCurrencyId, 10),
            RewardEntry.CreateForBooster(1, 1),
        ]);
    }

    private void AssertShownRewardCoinsAreNotYetInCoinCounter()
    {
        WaitForRewardPresentation();
        Game.RunFor(4);
        // Three entries make two pictures, as the 5 and the 10 coins are shown as one reward
        // beside the booster.
        Assert.Equal(2, DisplayedRewards.Count);
        Assert.Equal(User.Coin - CoinsInRewards, CurrencyCounters.DisplayedCoins);
    }

    private void AssertPresentationIsClosed()
    {
        Assert.Equal("none", Game.PopupName);
        Assert.Empty(DisplayedRewards);
    }

    /// <summary>A placeholder replaces this item until its feature is enabled.</summary>
    private static readonly ItemInfo FeatureItem = new(MakeupSetId, 2);

    private const string PlaceholderItemCode = HairLevel3;

    [Fact]
    public void ARewardViewShowsThePlaceholderOfAnItemWhoseFeatureIsDisabled()
    {
        var rewardView = ViewFactory.Create<RewardView>("RewardView", FlyingRewardsLayer.LayerNode);
        rewardView.ShowReward(RewardEntry.CreateForItem(FeatureItem, 1));
        // The pair is registered after the view has shown the item, so UpdateRewardImages has to
        // change a picture that is already on display.
        ReplaceFeatureItemByPlaceholder();
        InactiveFeatureItemReplacer.UpdateRewardImages();
        Game.RunFor(0.5f);
        Assert.Equal(Sprite.Get($"items/{PlaceholderItemCode}"), rewardView.RewardImage.Sprite);
        // The animation that replaces the picture has ended.
        Assert.Equal(Vector2.One, rewardView.Node.Scale);
    }

    [Fact]
    public void AGrantedPackageContainsThePlaceholderOfAnItemWhoseFeatureIsDisabled()
    {
        const int Amount = 3;
        ReplaceFeatureItemByPlaceholder();
        PackageContents packageWithFeatureItem = new()
        {
            Items =
            [
                new()
                {
                    SetID = FeatureItem.SetID,
                    LevelID = FeatureItem.Level,
                    Amount = Amount,
                },
            ],
        };
        // The package still names the feature item. The exchange happens while its contents are
        // picked, and the amount of 3 carries over.
        var grantedItem = Assert.Single(packageWithFeatureItem.PickExactContentsToGrant().Items);
        Assert.Equal(PlaceholderItemCode, $"{new ItemInfo(grantedItem.SetID, grantedItem.LevelID)}");
        Assert.Equal(Amount, grantedItem.Amount);
    }

    private static void ReplaceFeatureItemByPlaceholder()
    {
        InactiveFeatureItemReplacer.AddFeatureItemAndPlaceholderPairs(
            FeatureType.CardCollection,
            [new() { FeatureItemSetIDLevel = $"{FeatureItem}", GameItemSetIDLevel = PlaceholderItemCode }]
        );
    }
}

/*
 * Checks that lost, unstarted or interrupted flights block neither the level-up chest nor the
 * callbacks, and leave the counters correct. The two chest tests share one procedure and differ
 * only in how they find flying objects and how they lose them. The remaining tests cover an object
 * that never takes off, and a long mix of grants, spending and destroyed pieces.
 */
namespace Tests.RewardFxTests;

public sealed class InterruptedRewardFlightTests : RewardTestBase
{
    [Fact]
    public void TheLevelUpChestOpensEvenIfTheItemsForTheLastCustomerNeverArrive()
    {
        // Killing the tweens leaves the item on the board, but it no longer moves towards the
        // customer.
        AssertChestOpensDespiteLostFlyingObjects(FindItemsFlyingToCustomer, item => item.KillTweens());

        List<Node> FindItemsFlyingToCustomer() => [.. Game.Board.Items.Where(item => item.Locks.IsFlyingToTask).Select(item => item.Node)];
    }

    [Fact]
    public void TheLevelUpChestOpensEvenIfTheRewardsOfTheLastCustomerNeverLand()
    {
        // Here the whole node goes, so nothing is left that could report a landing.
        AssertChestOpensDespiteLostFlyingObjects(FindFlyingRewards, reward => reward.Destroy());

        static List<Node> FindFlyingRewards() => Node.Root.GetComponentsInChildren<FlyingBoardReward>().ConvertAll(reward => reward.Node);
    }

    /// <summary>
    /// Loses the flying objects after every frame until the presentation opens, then plays it to
    /// its end. The finder returns a finished list, so that losing an object cannot disturb the
    /// search.
    /// </summary>
    private void AssertChestOpensDespiteLostFlyingObjects(Func<List<Node>> findFlyingObjects, Action<Node> loseObject)
    {
        ServeLastCustomerOfPlayerLevel();
        // A set, because an object that is only stopped can be found again in the next frame.
        HashSet<Node> lostObjects = [];
        Game.FrameCompleted = LoseFlyingObjects;
        Game.RunUntil(() => PopupManager.IsPopupActive<RewardPresentationPopup>(), 10);
        // Guards against a run in which nothing flew and so nothing was lost.
        Assert.NotEmpty(lostObjects);
        // Has to come before the tap, so that the rewards of the chest can land.
        Game.FrameCompleted = null;
        WaitForRewardPresentation();
        TapRewardPresentation();
        Game.RunUntil(() => RewardFlights.AreRewardsFlying);
        WaitUntilRewardsHaveLanded();
        Assert.Equal(2, User.Level);
        AssertCurrencyCountersMatchSave();

        void LoseFlyingObjects()
        {
            var flyingObjects = findFlyingObjects();
            flyingObjects.ForEach(loseObject);
            lostObjects.UnionWith(flyingObjects);
        }
    }

    /// <summary>The next rewards wait until all flying objects have landed.</summary>
    [Fact]
    public void AFlyingObjectWhoseFlightNeverStartsCountsAsLanded()
    {
        var hasLanded = false;
        // The object is created but never initialized with a flight, and still has to run its
        // callback and leave the count within half a second.
        FlyingObject.Create<FlyingReward>(FlyingRewardsLayer.LayerNode!, worldPosition: default, () => hasLanded = true);
        Game.RunFor(0.5f);
        Assert.True(hasLanded);
        Assert.Equal(0, FlyingObject.FlyingObjectCount);
    }

    [Fact]
    public void TheCountersMatchTheSaveAfterFlyingRewardsWereLostOrSpent()
    {
        const int Rounds = 12;
        GoHome();
        var random = new Random(3);
        int completedFlights = 0;
        for (int round = 1; round <= Rounds; round++)
        {
            // Round 1 grants 10 coins, 10 / 2 = 5 gems and 10 / 3 = 3 energy, as the division
            // drops the remainder. Round 12 grants 120, 60 and 40.
            CreateReward(10 * round).GrantReward("test").FlyToCounters(() => completedFlights++);
            Game.RunFor((float)random.NextDouble());
            // Spending falls between two random waits, so it meets pieces at different stages of
            // their flight.
            SpendSomeCoinsAndGems();
            Game.RunFor((float)random.NextDouble() * 2);
            DestroyOneThirdOfFlyingObjects();
            // The counters do not include rewards that still fly.
            Assert.True(CurrencyCounters.DisplayedCoins <= User.Coin && CurrencyCounters.DisplayedGems <= User.Gem);
        }

        WaitUntilRewardsHaveLanded();
        // Destroyed pieces must not swallow the callback of their grant, nor run it twice.
        Assert.Equal(Rounds, completedFlights);
        AssertCurrencyCountersMatchSave();

        // After some seconds, the game corrects wrong counters and logs it.
        Game.RunFor(4);
        Assert.DoesNotContain(Game.LogMessages, message => message.Contains("Counters reloaded"));

        static IReward CreateReward(int amount) =>
            new CombinedReward
            {
                Collectables =
                [
                    new() { Id = CoinCurrencyId, Quantity = amount },
                    new() { Id = GemCurrencyId, Quantity = amount / 2 },
                    new() { Id = EnergyCurrencyId, Quantity = amount / 3 },
                ],
                Boosters = [new() { Id = 1, Quantity = 1 }],
            };

        void SpendSomeCoinsAndGems()
        {
            User.ChangeCoins(-7);
            User.ChangeGems(-1);
        }

        void DestroyOneThirdOfFlyingObjects()
        {
            var flyingObjects = Node.Root.GetComponentsInChildren<FlyingObject>();
            // Each object has a chance of one in three, so the share varies by round. The list is
            // complete before the first node is destroyed.
            flyingObjects.Where(_ => random.Next(3) == 0).ToList().ForEach(flyingObject => flyingObject.Node.Destroy());
        }
    }
}

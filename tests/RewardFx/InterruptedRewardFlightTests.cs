namespace Tests.RewardFxTests;

public sealed class InterruptedRewardFlightTests : RewardTestBase
{
    [Fact]
    public void TheLevelUpChestOpensEvenIfTheItemsForTheLastCustomerNeverArrive() =>
        CompleteLevelWithLostFlyingObjects(() =>
        {
            var flyingItems = Game.Board.Items.Where(item => item.ItemRuntimeData.IsFlyingToTask).Select(item => item.Node).ToList();
            flyingItems.ForEach(item => item.KillTweens());
            return flyingItems;
        });

    [Fact]
    public void TheLevelUpChestOpensEvenIfTheRewardsOfTheLastCustomerNeverLand() =>
        CompleteLevelWithLostFlyingObjects(() =>
        {
            var flyingRewards = Node.Root.GetComponentsInChildren<FlyingCollectable>().ConvertAll(reward => reward.Node);
            flyingRewards.ForEach(reward => reward.Destroy());
            return flyingRewards;
        });

    /// <param name="stopFlyingObjects">Called in each frame. Returns the objects that it stopped.</param>
    private void CompleteLevelWithLostFlyingObjects(Func<List<Node>> stopFlyingObjects)
    {
        ServeLastCustomerOfLevel();
        HashSet<Node> stopped = [];
        Game.FrameCompleted = () => stopped.UnionWith(stopFlyingObjects());

        Game.RunUntil(() => PopupManager.IsPopupActive<RewardPresentationPopup>(), 10);
        Assert.NotEmpty(stopped);
        Game.FrameCompleted = null;
        WaitForRewardPresentation();
        TapRewardPresentation();
        Game.RunUntil(() => RewardFlights.AreRewardsFlying);
        WaitUntilRewardsHaveLanded();
        Assert.Equal(2, User.Level);
        AssertCountersMatchSave();
    }

    [Fact]
    public void TheCountersMatchTheSaveAfterFlyingRewardsWereLostOrSpent()
    {
        const int Rounds = 12;
        GoHome();
        var random = new Random(3);
        int callbacks = 0;
        for (int round = 1; round <= Rounds; round++)
        {
            CreateReward(10 * round).GrantReward("test").FlyToCounters(() => callbacks++);
            Game.RunFor((float)random.NextDouble());
            User.ChangeCoins(-7);
            User.ChangeGems(-1);
            Game.RunFor((float)random.NextDouble() * 2);
            DestroyOneThirdOfFlyingObjects();
            Assert.True(CurrencyCounters.DisplayedCoins <= User.Coin && CurrencyCounters.DisplayedGems <= User.Gem);
        }

        WaitUntilRewardsHaveLanded();
        Assert.Equal(Rounds, callbacks);
        AssertCountersMatchSave();

        // After some seconds, the game corrects wrong counters and logs it. That was not necessary here.
        Game.RunFor(4);
        Assert.DoesNotContain(Game.LogMessages, message => message.Contains("Counters reloaded"));

        static IReward CreateReward(int amount) =>
            new CombinedReward
            {
                Collectables =
                [
                    new() { Id = CoinId, Quantity = amount },
                    new() { Id = GemId, Quantity = amount / 2 },
                    new() { Id = EnergyId, Quantity = amount / 3 },
                ],
                Boosters = [new() { Id = 1, Quantity = 1 }],
            };

        void DestroyOneThirdOfFlyingObjects()
        {
            var flyingObjects = Node.Root.GetComponentsInChildren<FlyingObject>();
            flyingObjects.Where(_ => random.Next(3) == 0).ToList().ForEach(flyingObject => flyingObject.Node.Destroy());
        }
    }
}

/*
 * Breaks flights on purpose and checks that the game goes on and that its counters agree with the
 * save. The first test hooks into each completed frame to lose whatever flies for the last task,
 * then expects the level-up chest all the same. The second mixes grants, spending and destroyed
 * pieces over twelve rounds.
 */
namespace Tests.RewardFxTests;

public sealed class InterruptedFlightTests : RewardTestBase
{
    [Theory]
    [InlineData("items")]
    [InlineData("rewards")]
    public void TheLevelUpChestOpensEvenIfAFlightOfTheLastTaskNeverLands(string lost)
    {
        ServeLastCustomerOfLevel();
        HashSet<Node> stopped = [];
        Game.FrameCompleted = () =>
        {
            // The parameter is part of the filter, so just one of the two loops finds anything in
            // a given case. Items survive without their tweens, whereas reward pieces are
            // destroyed.
            foreach (var item in Game.Board.Items.Where(item => lost == "items" && item.ItemRuntimeData.IsFlyingToTask))
            {
                item.Node.KillTweens();
                stopped.Add(item.Node);
            }

            foreach (var piece in Node.Root.GetComponentsInChildren<FlyingCollectable>().Where(_ => lost == "rewards"))
            {
                piece.Node.Destroy();
                stopped.Add(piece.Node);
            }
        };

        Game.RunUntil(() => PopupManager.IsPopupActive<RewardsShowPopup>(), 10);
        // Without a lost piece the test would pass without having tested anything.
        Assert.NotEmpty(stopped);
        // The rewards of the chest itself must fly undisturbed from here on.
        Game.FrameCompleted = null;
        WaitForRewardsShow();
        TapRewardsShow();
        Game.RunUntil(() => RewardFlights.AreRewardsFlying);
        WaitUntilRewardsHaveLanded();
        Assert.Equal(2, User.Level);
        AssertCountersMatchSave();
    }

    [Fact]
    public void CountersMatchTheSaveAfterRewardsSpendingAndInterruptedFlights()
    {
        GoHome();
        // A fixed seed repeats the same waits and losses in every run.
        var random = new Random(3);
        IReward CreateReward(int amount) =>
            new GameMainReward
            {
                Collectables =
                [
                    new() { Id = CoinId, Quantity = amount },
                    new() { Id = GemId, Quantity = amount / 2 },
                    new() { Id = EnergyId, Quantity = amount / 3 },
                ],
                Boosters = [new() { Id = 1, Quantity = 1 }],
            };

        int landed = 0;
        for (int round = 1; round <= 12; round++)
        {
            CreateReward(10 * round).GrantReward("test").FlyToCounters(() => landed++);
            Game.RunFor((float)random.NextDouble());
            User.ChangeCoins(-7);
            User.ChangeGems(-1);
            Game.RunFor((float)random.NextDouble() * 2);
            var pieces = Node.Root.GetComponentsInChildren<FlyingObject>();
            pieces.Where(_ => random.Next(3) == 0).ToList().ForEach(piece => piece.Node.Destroy());
            Assert.True(CurrencyCounters.DisplayedCoins <= User.Coin && CurrencyCounters.DisplayedGems <= User.Gem);
        }

        WaitUntilRewardsHaveLanded();
        // Each grant reports its end once, even if some of its pieces were destroyed.
        Assert.Equal(12, landed);
        AssertCountersMatchSave();
        Game.RunFor(4);
        Assert.DoesNotContain(Game.LogMessages, message => message.Contains("Counters reloaded"));
    }
}

namespace Tests.RewardFxTests;

public sealed class LostFlightTests : RewardGame
{
    [Theory]
    [InlineData("items")]
    [InlineData("pay")]
    public void A_levels_chest_opens_although_the_last_tasks_flight_never_lands(string lost)
    {
        ServeLastCustomerOfLevel();
        HashSet<Node> stopped = [];
        Game.FrameCompleted = () =>
        {
            foreach (var item in Game.Board.Items.Where(item => lost == "items" && item.ItemRuntimeData.IsFlyingToTask))
            {
                item.Node.KillTweens();
                stopped.Add(item.Node);
            }

            foreach (var piece in Node.Root.GetComponentsInChildren<FlyingCollectable>().Where(_ => lost == "pay"))
            {
                piece.Node.Destroy();
                stopped.Add(piece.Node);
            }
        };

        Game.RunUntil(() => PopupManager.IsPopupActive<RewardsShowPopup>(), 10);
        Assert.NotEmpty(stopped);
        Game.FrameCompleted = null;
        WaitForShow();
        TapShow();
        Game.RunUntil(() => Flights.IsAnimating);
        WaitUntilAllHasLanded();
        Assert.Equal(2, User.Level);
        AssertCountersShowTheRecord();
    }

    [Fact]
    public void Counters_show_the_record_after_payments_spending_and_killed_flights()
    {
        GoHome();
        var chance = new Random(3);
        IReward Purse(int amount) =>
            new GameMainReward
            {
                Collectables =
                [
                    new() { Id = Coin, Quantity = amount },
                    new() { Id = Gem, Quantity = amount / 2 },
                    new() { Id = Energy, Quantity = amount / 3 },
                ],
                Boosters = [new() { Id = 1, Quantity = 1 }],
            };

        int landed = 0;
        for (int round = 1; round <= 12; round++)
        {
            Purse(10 * round).GrantReward("test").FlyToCounters(() => landed++);
            Game.RunFor((float)chance.NextDouble());
            User.ChangeCoin(-7);
            User.ChangeGem(-1);
            Game.RunFor((float)chance.NextDouble() * 2);
            var pieces = Node.Root.GetComponentsInChildren<FlyingObject>();
            pieces.Where(_ => chance.Next(3) == 0).ToList().ForEach(piece => piece.Node.Destroy());
            Assert.True(Counters.Coin <= User.Coin && Counters.Gem <= User.Gem);
        }

        WaitUntilAllHasLanded();
        Assert.Equal(12, landed);
        AssertCountersShowTheRecord();
        Game.RunFor(4);
        Assert.DoesNotContain(Game.LogMessages, message => message.Contains("Counters reloaded"));
    }
}

namespace Tests.StartupTests;

public sealed class TaskProgressTests
{
    /// <summary>Challenges and events live on it.</summary>
    [Fact]
    public void FeaturesHearOfAllThatAPlayerDoes()
    {
        using var game = new HeadlessGame().Start();
        var feature = new Listener { ID = 987_654 };
        game.Master.MasterFeatureHandler.StartHandler(feature);
        game.Drag("1,5", "2,5");
        game.Step(1);
        Wallet.Gain(CollectableType.Coin, 7, "test");
        Wallet.Spend(CollectableType.Coin, 6, "test");
        Wallet.Gain(CollectableType.Gem, 5, "test");
        Wallet.Spend(CollectableType.Gem, 4, "test");
        Wallet.Gain(CollectableType.Energy, 3, "test");
        Wallet.Spend(CollectableType.Energy, 2, "test");
        var booster = game.User.Boosters[0];
        booster.BoosterCount = 1;
        booster.DecreaseBoosterCount();
        booster.DecreaseBoosterCount();
        Assert.Equal(["merge", "coins 7 for test", "coins 7", "gems -4", "energy -2", "boosters 1"], feature.Heard);
        Assert.Equal((0, 1), (booster.BoosterCount, booster.TotalUseCount));

        feature.Heard.Clear();
        game.Put("11_5 bubbled", 3, 4);
        game.Step(1);
        game.Tap("3,4");
        game.Step(1);
        game.Tap("BubbleGemSkipButtonView");
        game.Step(1);
        Assert.Equal(["gems -5", "a bubble"], feature.Heard);
    }

    private sealed class Listener : FeatureHandlerBase, ITaskProgressHandler, ICoinCurrencyHandler
    {
        public List<string> Heard { get; } = [];

        public void MergeItem() => Heard.Add("merge");

        public void SpendEnergy(int addedPoint) => Heard.Add($"energy {addedPoint}");

        public void SpendGem(int addedPoint) => Heard.Add($"gems {addedPoint}");

        public void CollectCoin(int addedPoint) => Heard.Add($"coins {addedPoint}");

        public void UseBooster(int addedPoint) => Heard.Add($"boosters {addedPoint}");

        public void CollectableCollect(int amount, string trigger) => Heard.Add($"coins {amount} for {trigger}");

        public void BuyBubble() => Heard.Add("a bubble");

        public void CurrencyCollectVisualUpdate() { }
    }
}

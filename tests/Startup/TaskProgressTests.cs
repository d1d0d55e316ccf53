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
        game.RunFor(1);
        Wallet.Add(CollectableType.Coin, 7, "test");
        Wallet.TrySpend(CollectableType.Coin, 6, "test");
        Wallet.Add(CollectableType.Gem, 5, "test");
        Wallet.TrySpend(CollectableType.Gem, 4, "test");
        Wallet.Add(CollectableType.Energy, 3, "test");
        Wallet.TrySpend(CollectableType.Energy, 2, "test");
        var booster = game.User.Boosters[0];
        booster.BoosterCount = 1;
        booster.DecreaseBoosterCount();
        booster.DecreaseBoosterCount();
        Assert.Equal(["merge", "coins 7 for test", "coins 7", "gems -4", "energy -2", "boosters 1"], feature.Heard);
        Assert.Equal((0, 1), (booster.BoosterCount, booster.TotalUseCount));

        feature.Heard.Clear();
        game.PutItem("11_5 bubbled", 3, 4);
        game.RunFor(1);
        game.Tap("3,4");
        game.RunFor(1);
        game.Tap("PopWithGemsButton");
        game.RunFor(1);
        Assert.Equal(["gems -5", "a bubble"], feature.Heard);
    }

    private sealed class Listener : FeatureHandlerBase, IPlayerActionHandler, ICoinCurrencyHandler
    {
        public List<string> Heard { get; } = [];

        public void OnItemMerged() => Heard.Add("merge");

        public void OnEnergySpent(int amountChange) => Heard.Add($"energy {amountChange}");

        public void OnGemsSpent(int amountChange) => Heard.Add($"gems {amountChange}");

        public void OnCoinsCollected(int amountChange) => Heard.Add($"coins {amountChange}");

        public void OnBoosterUsed(int useCount) => Heard.Add($"boosters {useCount}");

        public void OnCurrencyCollected(int amount, string reason) => Heard.Add($"coins {amount} for {reason}");

        public void OnBubbleBought() => Heard.Add("a bubble");

        public void UpdateIconProgress() { }
    }
}

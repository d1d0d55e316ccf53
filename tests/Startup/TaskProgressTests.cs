/*
 * Checks which notifications a running feature gets when the player merges, earns, spends, uses a
 * booster or pops a bubble. Each test starts a game, registers a RecordingFeature through
 * StartHandler and then acts; the recorder turns each callback into a text, and the test compares
 * the whole list. An action is therefore also tested for what it does not report, and for the
 * order of its notifications.
 */
namespace Tests.StartupTests;

/// <summary>The notifications by which daily challenges and events measure progress.</summary>
public sealed class TaskProgressTests
{
    [Fact]
    public void FeaturesAreNotifiedOfThePlayersActions()
    {
        using var game = new HeadlessGame().Start();
        var feature = new RecordingFeature { ID = 987_654 };
        game.Master.MasterFeatureHandler.StartHandler(feature);
        game.Drag("1,5", "2,5");
        game.RunFor(1);
        // The amounts differ from call to call, so each expected text points to one action.
        Wallet.Add(CollectableType.Coin, 7, "test");
        Wallet.TrySpend(CollectableType.Coin, 6, "test");
        Wallet.Add(CollectableType.Gem, 5, "test");
        Wallet.TrySpend(CollectableType.Gem, 4, "test");
        Wallet.Add(CollectableType.Energy, 3, "test");
        Wallet.TrySpend(CollectableType.Energy, 2, "test");
        var booster = game.User.Boosters[0];
        // The second use fails, because there is only one booster.
        booster.BoosterCount = 1;
        booster.DecreaseBoosterCount();
        booster.DecreaseBoosterCount();
        // Earned coins are reported twice, first with the reason. Spent coins and added gems or
        // energy leave no entry, and spent gems and energy arrive as negative numbers.
        Assert.Equal(["merge", "coins 7 for test", "coins 7", "gems -4", "energy -2", "boosters 1"], feature.Notifications);
        // The failed second use neither takes the count below 0 nor adds to the total.
        Assert.Equal((0, 1), (booster.BoosterCount, booster.TotalUseCount));
    }

    [Fact]
    public void FeaturesAreNotifiedOfABubblePoppedWithGems()
    {
        using var game = new HeadlessGame().Start();
        var feature = new RecordingFeature { ID = 987_654 };
        game.Master.MasterFeatureHandler.StartHandler(feature);
        Wallet.Add(CollectableType.Gem, 5, "test");
        const string BubbledPowderCompact = "11_5 bubbled";
        game.PutItem(BubbledPowderCompact, 3, 4);
        game.RunFor(1);
        game.Tap("3,4");
        game.RunFor(1);
        game.Tap("PopWithGemsButton");
        game.RunFor(1);
        // The payment is reported before the bubble. The 5 gems added above leave no entry of
        // their own.
        Assert.Equal(["gems -5", "a bubble"], feature.Notifications);
    }

    private sealed class RecordingFeature : FeatureHandlerBase, IPlayerActionHandler, ICoinCurrencyHandler
    {
        public List<string> Notifications { get; } = [];

        public void OnItemMerged() => Notifications.Add("merge");

        public void OnEnergySpent(int amountChange) => Notifications.Add($"energy {amountChange}");

        public void OnGemsSpent(int amountChange) => Notifications.Add($"gems {amountChange}");

        public void OnCoinsCollected(int amountChange) => Notifications.Add($"coins {amountChange}");

        public void OnBoosterUsed(int useCount) => Notifications.Add($"boosters {useCount}");

        public void OnCurrencyCollected(int amount, string reason) => Notifications.Add($"coins {amount} for {reason}");

        public void OnBubbleBought() => Notifications.Add("a bubble");

        /// <summary>
        /// Records nothing, so a refresh of the icon does not show up in the compared lists.
        /// </summary>
        public void UpdateIconProgress() { }
    }
}

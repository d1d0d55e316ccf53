/*
 * Checks which player actions reach a feature that implements IPlayerActionHandler, and with what
 * amounts. A test starts a HeadlessGame, registers a NotificationRecorder with its FeatureManager,
 * acts through the board, the wallet, a booster or the user, and compares the recorded texts with
 * an exact list. A missing, surplus or misordered notification therefore fails the test. The
 * recorder must be started before the action, because it lists only what arrives while it is
 * registered.
 */
using static Tests.ItemCodes;

namespace Tests.StartupTests;

public sealed class PlayerActionHandlerTests
{
    [Fact]
    public void FeaturesAreNotifiedOfMerges()
    {
        // The start board must hold equal items in these two cells, or the drag merges nothing and
        // the list stays empty.
        const string ItemPosition = "1,5",
            PositionOfEqualItem = "2,5";
        using var game = new HeadlessGame().Start();
        var feature = StartNotificationRecorder(game);
        game.Drag(ItemPosition, PositionOfEqualItem);
        game.RunFor(1);
        Assert.Equal(["merge"], feature.Notifications);
    }

    [Fact]
    public void FeaturesAreNotifiedOfCollectedCoinsButNotOfSpentOnes()
    {
        using var game = new HeadlessGame().Start();
        var feature = StartNotificationRecorder(game);
        game.GameRoot.PlayerSave.Wallet.Add(CollectableType.Coin, 7, "test");
        // Spending 6 of at least 7 coins can succeed, so the missing second entry shows that
        // spending coins is silent, not that the purchase failed.
        game.GameRoot.PlayerSave.Wallet.TrySpend(CollectableType.Coin, 6, "test");
        Assert.Equal(["coins 7 for test"], feature.Notifications);
    }

    [Fact]
    public void FeaturesAreNotifiedOfSpentGemsAndEnergyButNotOfCollectedOnes()
    {
        using var game = new HeadlessGame().Start();
        var feature = StartNotificationRecorder(game);
        game.GameRoot.PlayerSave.Wallet.Add(CollectableType.Gem, 5, "test");
        game.GameRoot.PlayerSave.Wallet.TrySpend(CollectableType.Gem, 4, "test");
        game.GameRoot.PlayerSave.Wallet.Add(CollectableType.Energy, 3, "test");
        game.GameRoot.PlayerSave.Wallet.TrySpend(CollectableType.Energy, 2, "test");
        // The added and spent amounts differ (5 and 4, 3 and 2), so a notification about the wrong
        // half of a pair would show.
        Assert.Equal(["gems 4", "energy 2"], feature.Notifications);
    }

    [Fact]
    public void FeaturesAreNotifiedOfAUsedBoosterOnlyIfThePlayerHadOne()
    {
        using var game = new HeadlessGame().Start();
        var feature = StartNotificationRecorder(game);
        var booster = game.User.Boosters[0];
        booster.BoosterCount = 1;
        booster.DecreaseBoosterCount();
        // The count is already 0 here, so this call must change neither the count, the total use
        // count nor the notifications.
        booster.DecreaseBoosterCount();
        Assert.Equal(["boosters 1"], feature.Notifications);
        Assert.Equal(0, booster.BoosterCount);
        Assert.Equal(1, booster.TotalUseCount);
    }

    [Fact]
    public void FeaturesAreNotifiedOfABubblePoppedWithGems()
    {
        // Must match the price the game asks, because the test expects this amount in the gem
        // notification.
        const int PriceOfBubble = 5;
        using var game = new HeadlessGame().Start();
        var feature = StartNotificationRecorder(game);
        game.GameRoot.PlayerSave.Wallet.Add(CollectableType.Gem, PriceOfBubble, "test");
        game.PutItem($"{MakeupLevel5} bubbled", 3, 4);
        game.RunFor(1);
        game.Tap("3,4");
        game.RunFor(1);
        game.Tap("PopWithGemsButton");
        game.RunFor(1);
        Assert.Equal([$"gems {PriceOfBubble}", "a bubble"], feature.Notifications);
    }

    [Fact]
    public void FeaturesAreNotifiedOfEachWonItem()
    {
        using var game = new HeadlessGame().Start();
        var feature = StartNotificationRecorder(game);
        // Two items won in one call must arrive as two notifications, not as one with a count.
        game.User.AddWonItem(MakeupSetId, level: 2, reason: "test", itemCount: 2);
        Assert.Equal([$"{MakeupSetId}_2", $"{MakeupSetId}_2"], feature.Notifications);
    }

    private static NotificationRecorder StartNotificationRecorder(HeadlessGame game)
    {
        var feature = new NotificationRecorder { ID = 987_654 };
        game.GameRoot.FeatureManager.StartHandler(feature);
        return feature;
    }

    private sealed class NotificationRecorder : FeatureHandlerBase, IPlayerActionHandler
    {
        public List<string> Notifications { get; } = [];

        public void OnItemMerged() => Notifications.Add("merge");

        public void OnEnergySpent(int amount) => Notifications.Add($"energy {amount}");

        public void OnGemsSpent(int amount) => Notifications.Add($"gems {amount}");

        public void OnCoinsCollected(int amount, string reason) => Notifications.Add($"coins {amount} for {reason}");

        public void OnBoosterUsed(int useCount) => Notifications.Add($"boosters {useCount}");

        /// <summary>
        /// Relies on the text form of ItemInfo, set and level joined by an underscore, which the
        /// won item test expects.
        /// </summary>
        public void OnItemWon(ItemInfo item) => Notifications.Add($"{item}");

        public void OnBubbleBought() => Notifications.Add("a bubble");
    }
}

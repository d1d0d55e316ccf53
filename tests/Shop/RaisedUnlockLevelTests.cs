namespace Tests.ShopTests;

public class RaisedUnlockLevelTests
{
    private const int PlayerLevelAfterUnlocks = 9,
        PlayerLevelBeforeUnlocks = 2;

    [Fact]
    public void PrizeWheelAndDailySuppliesStayUnlockedIfTheirLevelIsRaisedLater()
    {
        using var game = new HeadlessGame();
        game.StartAtLevel(PlayerLevelAfterUnlocks);
        // The saved field calls the prize wheel "jackpot".
        game.User.SeenDailyJackpotBefore = true;
        RestartBelowUnlockLevels(game);
        Assert.NotNull(PrizeWheelHandler.Current!.GetNextSpin());
        Assert.True(DailySuppliesHandler.Current!.IsUnlocked);
    }

    [Fact]
    public void PrizeWheelAndDailySuppliesAreLockedBelowTheirLevelIfThePlayerHasNeverSeenThem()
    {
        using var game = new HeadlessGame();
        game.StartAtLevel(PlayerLevelAfterUnlocks);
        ForgetThatPlayerHasSeenThem();
        RestartBelowUnlockLevels(game);
        Assert.Null(PrizeWheelHandler.Current!.GetNextSpin());
        Assert.False(DailySuppliesHandler.Current?.IsUnlocked == true);

        void ForgetThatPlayerHasSeenThem()
        {
            game.User.SeenDailyJackpotBefore = false;
            game.GameRoot.PlayerSave.GetShopEntity().DailySuppliesEntity.DailySupplies.Clear();
        }
    }

    /// <summary>An update may raise the unlock levels. Lowering the player's level has the same effect.</summary>
    private static void RestartBelowUnlockLevels(HeadlessGame game)
    {
        game.User.Level = PlayerLevelBeforeUnlocks;
        game.Restart();
    }
}

namespace Tests.ShopTests;

public class RaisedUnlockLevelTests
{
    [Fact]
    public void PrizeWheelAndDailySuppliesStayUnlockedIfTheirLevelIsRaisedLater()
    {
        using var game = new HeadlessGame();
        game.StartAtLevel(9);
        game.User.SeenDailyJackpotBefore = true;
        RestartBelowUnlockLevels(game);
        Assert.NotNull(PrizeWheelHandler.Current!.GetNextSpin());
        Assert.True(DailySuppliesHandler.Current!.IsUnlocked);
    }

    [Fact]
    public void PrizeWheelAndDailySuppliesAreLockedBelowTheirLevelIfThePlayerHasNeverSeenThem()
    {
        using var game = new HeadlessGame();
        game.StartAtLevel(9);
        game.User.SeenDailyJackpotBefore = false;
        game.Master.PlayerSave.GetShopEntity().DailySuppliesEntity.DailySupplies.Clear();
        RestartBelowUnlockLevels(game);
        Assert.Null(PrizeWheelHandler.Current!.GetNextSpin());
        Assert.False(DailySuppliesHandler.Current?.IsUnlocked == true);
    }

    /// <summary>An update may raise the unlock levels. Lowering the player's level has the same effect.</summary>
    private static void RestartBelowUnlockLevels(HeadlessGame game)
    {
        game.User.Level = 2;
        game.Restart();
    }
}

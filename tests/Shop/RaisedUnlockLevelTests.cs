namespace Tests.ShopTests;

public class RaisedUnlockLevelTests
{
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void PrizeWheelAndDailySuppliesStayUnlockedIfTheirLevelIsRaisedLater(bool wasUnlocked)
    {
        using var game = new HeadlessGame();
        game.StartAtLevel(9);
        // An update may raise the unlock levels. The test lowers the player's level, which has the same effect.
        (game.User.Level, game.User.SeenDailyJackpotBefore) = (2, wasUnlocked);
        if (!wasUnlocked)
            game.Master.BoardEntity.GetShopEntity().DailySuppliesEntity.DailySupplies.Clear();
        game.Restart();
        Assert.Equal(wasUnlocked, PrizeWheelHandler.Current!.GetNextSpin() != null);
        Assert.Equal(wasUnlocked, DailySuppliesHandler.Current?.IsUnlocked == true);
    }
}

/*
 * Starts a player at level 9, drops her to level 2 and restarts, expecting wheel and supplies to
 * stay available only if the save shows she met them.
 */
namespace Tests.ShopTests;

public class RaisedLevelTests
{
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void WheelAndSuppliesStayWithWhoHasMetThem(bool hasMet)
    {
        using var game = new HeadlessGame();
        game.ReturnAt(9);
        // As if both opened later than where she is.
        (game.User.Level, game.User.SeenDailyJackpotBefore) = (2, hasMet);
        // The flag covers the wheel; stored supplies would still count as a meeting.
        if (!hasMet)
            game.Master.BoardEntity.GetShopEntity().DailySuppliesEntity.DailySupplies.Clear();
        game.Restart();
        Assert.Equal(
            (hasMet, hasMet),
            (PrizeWheelHandler.Current!.GetNextSpin() != null, DailySuppliesHandler.Current?.IsUnlocked == true)
        );
    }
}

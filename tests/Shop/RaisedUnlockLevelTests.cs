/*
 * Checks that features a player has already seen survive an unlock level above hers, and that
 * unseen ones lock. Each test starts at level 9, prepares the saved traces, then drops the level
 * to 2 and restarts before asking the handlers.
 */
namespace Tests.ShopTests;

public class RaisedUnlockLevelTests
{
    private const int PlayerLevelAfterUnlocks = 9,
        PlayerLevelBeforeUnlocks = 2;

    [Fact]
    public void PrizeWheelAndDailySuppliesStayUnlockedIfTheirLevelIsRaisedAfterThePlayerHasSeenThem()
    {
        using var game = new HeadlessGame();
        game.StartAtLevel(PlayerLevelAfterUnlocks);
        // The saved field calls the prize wheel "jackpot".
        game.User.SeenDailyJackpotBefore = true;
        RaiseUnlockLevelsAbovePlayerLevel(game);
        Assert.NotNull(PrizeWheelHandler.Current!.GetNextSpin());
        Assert.True(DailySuppliesHandler.Current!.IsUnlocked);
    }

    [Fact]
    public void PrizeWheelAndDailySuppliesAreLockedIfTheirLevelIsRaisedBeforeThePlayerHasSeenThem()
    {
        using var game = new HeadlessGame();
        game.StartAtLevel(PlayerLevelAfterUnlocks);
        // Both traces must go before the restart: the flag for the wheel and the stored supplies
        // for the other.
        ForgetThatPlayerHasSeenThem();
        RaiseUnlockLevelsAbovePlayerLevel(game);
        Assert.Null(PrizeWheelHandler.Current!.GetNextSpin());
        // A missing handler passes too, since null compared with true is false.
        Assert.False(DailySuppliesHandler.Current?.IsUnlocked == true);

        void ForgetThatPlayerHasSeenThem()
        {
            game.User.SeenDailyJackpotBefore = false;
            game.GameRoot.PlayerSave.GetShopEntity().DailySuppliesEntity.DailySupplies.Clear();
        }
    }

    /// <summary>Lowers the player's level instead, which has the same effect.</summary>
    private static void RaiseUnlockLevelsAbovePlayerLevel(HeadlessGame game)
    {
        game.User.Level = PlayerLevelBeforeUnlocks;
        game.Restart();
    }
}

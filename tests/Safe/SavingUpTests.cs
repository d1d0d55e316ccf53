/*
 * Serves one guest, on the main board or in a board week, crashes once the game has saved, and
 * checks the gems in the safe.
 */
using Tests.BoardWeeksTests;

namespace Tests.SafeTests;

public sealed class SavingUpTests
{
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void ACustomerLeavesGemsInTheSafeAndABoardWeeksGuestDoesNot(bool isBoardWeek)
    {
        using var game = new EventPlay(14, developer: true);
        HeadlessEngine.AlsoRun("Safe");
        SafeHandler.Record.SeenPiggyBankInfoPopupBefore = true;
        // Saved before reopening, or the mark that the safe was introduced could be lost.
        game.User.SaveBoard();
        game.Reopen();
        game.ListenFor(() => false);
        if (isBoardWeek)
        {
            game.GoHome();
            game.Enter();
        }
        game.Stock();
        game.Step(1.5f);
        game.Tap("DoneButton");
        game.Step(1);
        game.CrashWhenSaved();
        var safe = SafeHandler.Record;
        Assert.Equal(isBoardWeek ? 0 : SafeHandler.Data.GetConsecutiveReward(0), safe.PiggyBankTotalGemCount);
        // No popup has shown the gems yet, so all still wait.
        Assert.Equal(safe.PiggyBankTotalGemCount, safe.WaitingPiggyBankGems);
    }
}

/*
 * Completes one task in a running game and crashes after saving, so that the checks read what was
 * stored in the safe. StartWithSafe restarts the game with the safe already introduced, and the
 * tests differ only in the board on which the task is done.
 */
using Tests.BoardWeeksTests;

namespace Tests.SafeTests;

public sealed class SafeTaskGemTests
{
    [Fact]
    public void ATaskOfTheMainBoardPutsGemsIntoTheSafe()
    {
        using var game = StartWithSafe();
        CompleteTaskAndCrash(game);
        // 0 is the count of tasks that a new safe starts from, so this is the reward of the first
        // one.
        AssertGemsInSafe(SafeHandler.SafeData.GetTaskGemReward(0));
    }

    [Fact]
    public void ATaskOfABoardWeekPutsNoGemsIntoTheSafe()
    {
        using var game = StartWithSafe();
        game.GoHome();
        game.OpenEventBoard();
        CompleteTaskAndCrash(game);
        AssertGemsInSafe(0);
    }

    private static BoardWeekGame StartWithSafe()
    {
        var game = new BoardWeekGame(14, developer: true);
        HeadlessEngine.EnableFeatures("Safe");
        SafeHandler.PlayerSafe.SeenPiggyBankInfoPopupBefore = true;
        game.User.SaveBoard();
        game.Restart();
        game.ClosePopupsUntil(() => false);
        return game;
    }

    private static void CompleteTaskAndCrash(BoardWeekGame game)
    {
        game.PutItemsForTasks();
        game.RunFor(1.5f);
        game.Tap("DoneButton");
        game.RunFor(1);
        game.CrashAfterSaving();
    }

    private static void AssertGemsInSafe(int expectedGems)
    {
        Assert.Equal(expectedGems, SafeHandler.PlayerSafe.PiggyBankTotalGemCount);
        Assert.Equal(expectedGems, SafeHandler.PlayerSafe.WaitingPiggyBankGems);
    }
}

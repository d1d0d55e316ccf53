using Tests.BoardWeeksTests;

namespace Tests.SafeTests;

public sealed class GemSafeTaskTests
{
    [Fact]
    public void ATaskOfTheMainBoardPutsGemsIntoTheSafe()
    {
        using var game = StartWithSafe();
        CompleteTaskAndCrash(game);
        AssertSavedGemsInSafe(SafeHandler.SafeRules.GetTaskGemReward(taskIndex: 0));
    }

    [Fact]
    public void ATaskOfABoardWeekPutsNoGemsIntoTheSafe()
    {
        using var game = StartWithSafe();
        game.GoHome();
        game.OpenEventBoard();
        CompleteTaskAndCrash(game);
        AssertSavedGemsInSafe(0);
    }

    private static BoardWeekTestGame StartWithSafe()
    {
        var game = new BoardWeekTestGame(14, developer: true);
        HeadlessEngine.EnableFeatures("Safe");
        SafeHandler.SavedSafe.SeenPiggyBankInfoPopupBefore = true;
        game.User.SavePlayerData();
        game.Restart();
        game.ClosePopupsUntil(() => false);
        return game;
    }

    private static void CompleteTaskAndCrash(BoardWeekTestGame game)
    {
        game.PutItemsForTasks();
        game.RunFor(1.5f);
        game.Tap("DoneButton");
        game.RunFor(1);
        game.SaveCrashAndRestart();
    }

    private static void AssertSavedGemsInSafe(int expectedGems)
    {
        Assert.Equal(expectedGems, SafeHandler.SavedSafe.PiggyBankTotalGemCount);
        Assert.Equal(expectedGems, SafeHandler.SavedSafe.WaitingPiggyBankGems);
    }
}

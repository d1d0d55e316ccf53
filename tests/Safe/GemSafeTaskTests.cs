using Tests.BoardWeeksTests;

namespace Tests.SafeTests;

public sealed class GemSafeTaskTests
{
    [Fact]
    public void ATaskOfTheMainBoardPutsGemsIntoTheSafe()
    {
        using var game = StartGameWithSafe();
        CompleteTaskAndCrash(game);
        AssertSavedGemsInSafe(SafeHandler.SafeRules.GetTaskGemReward(taskIndex: 0));
    }

    [Fact]
    public void ATaskOfABoardWeekPutsNoGemsIntoTheSafe()
    {
        using var game = StartGameWithSafe();
        game.GoHome();
        game.OpenEventBoard();
        CompleteTaskAndCrash(game);
        AssertSavedGemsInSafe(0);
    }

    private static BoardWeekTestGame StartGameWithSafe()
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
        game.PutItemsForNextTaskOnBoard();
        game.RunFor(1.5f);
        game.Tap("DoneButton");
        game.RunFor(1);
        game.SaveThenCrashAndRestart();
    }

    private static void AssertSavedGemsInSafe(int expectedGems)
    {
        Assert.Equal(expectedGems, SafeHandler.SavedSafe.PiggyBankTotalGemCount);
        Assert.Equal(expectedGems, SafeHandler.SavedSafe.WaitingPiggyBankGems);
    }
}

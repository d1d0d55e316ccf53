/*
 * Plays one task in a headless game and checks what the safe holds after a crash and restart, so
 * that only saved gems count. A task of the main board must add the first task reward, and a task
 * of an event board must add nothing.
 */
using Tests.BoardWeeksTests;

namespace Tests.SafeTests;

public sealed class GemSafeTaskTests
{
    [Fact]
    public void ATaskOfTheMainBoardPutsGemsIntoTheSafe()
    {
        using var game = StartGameWithSafe();
        CompleteTaskAndRestart(game);
        AssertSavedGemsInSafe(GemSafeHandler.GemSafeRules.GetTaskGemReward(taskIndex: 0));
    }

    [Fact]
    public void ATaskOfABoardWeekPutsNoGemsIntoTheSafe()
    {
        using var game = StartGameWithSafe();
        game.GoHome();
        game.OpenEventBoard();
        CompleteTaskAndRestart(game);
        AssertSavedGemsInSafe(0);
    }

    private static BoardWeekTestGame StartGameWithSafe()
    {
        var game = new BoardWeekTestGame(14, developer: true);
        HeadlessGame.EnableGameFeatures("Safe");
        // The introduction counts as seen, and this is saved before the restart so that the
        // restarted game knows it.
        GemSafeHandler.SavedGemSafe.SeenPiggyBankInfoPopupBefore = true;
        game.User.SavePlayerData();
        game.Restart();
        game.ClosePopupsUntil(() => false);
        return game;
    }

    private static void CompleteTaskAndRestart(BoardWeekTestGame game)
    {
        game.PutItemsForNextTaskOnBoard();
        game.RunFor(1.5f);
        game.Tap("DoneButton");
        game.RunFor(1);
        game.SaveThenCrashAndRestart();
    }

    private static void AssertSavedGemsInSafe(int expectedGems)
    {
        // The gems of the task are still unseen, so both counts hold the same number.
        Assert.Equal(expectedGems, GemSafeHandler.SavedGemSafe.PiggyBankTotalGemCount);
        Assert.Equal(expectedGems, GemSafeHandler.SavedGemSafe.WaitingPiggyBankGems);
    }
}

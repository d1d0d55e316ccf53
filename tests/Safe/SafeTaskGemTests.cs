using Tests.BoardWeeksTests;

namespace Tests.SafeTests;

public sealed class SafeTaskGemTests
{
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void TasksOfTheMainBoardPutGemsIntoTheSafeAndTasksOfABoardWeekDoNot(bool isBoardWeek)
    {
        using var game = new BoardWeekGame(14, developer: true);
        HeadlessEngine.EnableFeatures("Safe");
        SafeHandler.PlayerSafe.SeenPiggyBankInfoPopupBefore = true;
        game.User.SaveBoard();
        game.Restart();
        game.ClosePopupsUntil(() => false);
        if (isBoardWeek)
        {
            game.GoHome();
            game.OpenEventBoard();
        }
        game.PutTaskItems();
        game.RunFor(1.5f);
        game.Tap("DoneButton");
        game.RunFor(1);
        game.CrashAfterSaving();
        var safe = SafeHandler.PlayerSafe;
        var expectedGems = isBoardWeek ? 0 : SafeHandler.SafeData.GetTaskGemReward(0);
        Assert.Equal(expectedGems, safe.PiggyBankTotalGemCount);
        Assert.Equal(expectedGems, safe.WaitingPiggyBankGems);
    }
}

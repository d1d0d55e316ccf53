using Tests.BoardWeeksTests;

namespace Tests.SafeTests;

public sealed class SafeTaskGemTests
{
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void TasksOfTheMainBoardPutGemsIntoTheSafeAndTasksOfABoardWeekDoNot(bool isBoardWeek)
    {
        using var game = new EventPlay(14, developer: true);
        HeadlessEngine.EnableFeatures("Safe");
        SafeHandler.PlayerSafe.SeenPiggyBankInfoPopupBefore = true;
        game.User.SaveBoard();
        game.Restart();
        game.ListenFor(() => false);
        if (isBoardWeek)
        {
            game.GoHome();
            game.Enter();
        }
        game.PutTaskItems();
        game.RunFor(1.5f);
        game.Tap("DoneButton");
        game.RunFor(1);
        game.CrashWhenSaved();
        var safe = SafeHandler.PlayerSafe;
        var expectedGems = isBoardWeek ? 0 : SafeHandler.SafeData.GetTaskGemReward(0);
        Assert.Equal(expectedGems, safe.PiggyBankTotalGemCount);
        Assert.Equal(expectedGems, safe.WaitingPiggyBankGems);
    }
}

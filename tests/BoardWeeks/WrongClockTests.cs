namespace Tests.BoardWeeksTests;

/// <summary>The clock of the computer was more than a year ahead during one run of the game, and is right again.</summary>
public sealed class WrongClockTests
{
    private const int YearAndFourWeeks = 392;

    [Theory]
    [InlineData(0)]
    [InlineData(YearAndFourWeeks)]
    public void TheBoardWeekStartsAgainAfterAWeek(int daysAhead)
    {
        using var game = new EventPlay();
        game.Restart(daysAhead * EventPlay.Day);
        game.GoHome();
        game.Enter();
        (game.Record.IsEventFinished, game.Record.IsFinishPopupShown, game.Record.IsAllLevelsCompleted) = (true, true, true);
        game.Restart((7 - daysAhead) * EventPlay.Day);
        game.GoHome();
        Assert.True(EventPlay.ShowsIcon);
    }

    [Theory]
    [InlineData(0)]
    [InlineData(YearAndFourWeeks)]
    public void TheEndlessTreasureStartsAgain(int daysAhead)
    {
        using var game = new HeadlessGame();
        HeadlessEngine.EnableFeatures("EndlessTreasure");
        game.ReturnAt(24);
        game.Restart(daysAhead * EventPlay.Day);
        game.User.EndlessTreasureIndex = 5;
        game.Restart((20 - daysAhead) * EventPlay.Day);
        // Closes the end popup, which gives the rewards that were left.
        game.ListenFor(() => false);
        Assert.Equal(0, game.User.EndlessTreasureIndex);
    }
}

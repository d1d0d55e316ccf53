namespace Tests.BoardWeeksTests;

/// <summary>The clock ran more than a year ahead for one start, and then was right again.</summary>
public sealed class AheadTests
{
    [Theory]
    [InlineData(0)]
    [InlineData(392)]
    public void TheGardenComesEachWeek(int days)
    {
        using var game = new EventPlay();
        game.Reopen(days * EventPlay.Day);
        game.GoHome();
        game.Enter();
        (game.Record.IsEventFinished, game.Record.IsFinishPopupShown, game.Record.IsAllLevelsCompleted) = (true, true, true);
        game.Reopen((7 - days) * EventPlay.Day);
        game.GoHome();
        Assert.True(EventPlay.ShowsIcon);
    }

    [Theory]
    [InlineData(0)]
    [InlineData(392)]
    public void TheTrailBeginsAnew(int days)
    {
        using var game = new HeadlessGame();
        HeadlessEngine.AlsoRun("EndlessTreasure");
        game.ReturnAt(24);
        game.Reopen(days * 86400);
        game.User.EndlessTreasureIndex = 5;
        game.Reopen((20 - days) * 86400);
        game.ListenFor(() => false); // to the goodbye, with what the trail still owed
        Assert.Equal(0, game.User.EndlessTreasureIndex);
    }
}

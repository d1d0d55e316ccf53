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
        game.Restart(days * EventPlay.Day);
        game.GoHome();
        game.Enter();
        (game.Record.IsEventFinished, game.Record.IsFinishPopupShown, game.Record.IsAllLevelsCompleted) = (true, true, true);
        game.Restart((7 - days) * EventPlay.Day);
        game.GoHome();
        Assert.True(EventPlay.ShowsIcon);
    }

    [Theory]
    [InlineData(0)]
    [InlineData(392)]
    public void TheTrailBeginsAnew(int days)
    {
        using var game = new HeadlessGame();
        HeadlessEngine.EnableFeatures("EndlessTreasure");
        game.ReturnAt(24);
        game.Restart(days * 86400);
        game.User.EndlessTreasureIndex = 5;
        game.Restart((20 - days) * 86400);
        game.ListenFor(() => false); // to the goodbye, with what the trail still owed
        Assert.Equal(0, game.User.EndlessTreasureIndex);
    }
}

/*
 * Checks that timed features come back when they are due even if progress was made while the clock
 * was far ahead. Each test restarts with the clock moved forward, makes progress, and restarts
 * again with the clock set to the real waiting time. The row with 0 days is the same course with a
 * correct clock, for comparison.
 */
using Tests.StartupTests;

namespace Tests.BoardWeeksTests;

/// <summary>The player's clock was more than a year ahead, and is then corrected.</summary>
public sealed class WrongClockTests
{
    /// <summary>
    /// 392 days are 56 whole weeks, so the weekday is the same with both clocks.
    /// </summary>
    private const int DaysCorrectClockIsAhead = 0,
        DaysWrongClockIsAhead = 392;

    [Theory]
    [InlineData(DaysCorrectClockIsAhead)]
    [InlineData(DaysWrongClockIsAhead)]
    public void TheBoardWeekStartsAgainAfterAWeekEvenIfTheClockWasAhead(int daysAhead)
    {
        using var game = new BoardWeekTestGame();
        game.Restart(daysAhead * BoardWeekTestGame.SecondsPerDay);
        game.GoHome();
        game.OpenEventBoard();
        FinishEvent();
        // The clock is right again.
        game.Restart((7 - daysAhead) * BoardWeekTestGame.SecondsPerDay);
        game.GoHome();
        Assert.True(BoardWeekTestGame.IsHomeIconVisible);

        // Marks the event as won and its last popup as seen, so nothing of the old turn is left to
        // show.
        void FinishEvent() =>
            (game.EventSave.IsEventFinished, game.EventSave.IsFinishPopupShown, game.EventSave.IsAllLevelsCompleted) = (true, true, true);
    }

    [Theory]
    [InlineData(DaysCorrectClockIsAhead)]
    [InlineData(DaysWrongClockIsAhead)]
    public void TheEndlessTreasureStartsAgainAfterTwentyDaysEvenIfTheClockWasAhead(int daysAhead)
    {
        using var game = new HeadlessGame();
        HeadlessGame.EnableGameFeatures("EndlessTreasure");
        game.StartAtLevel(24);
        game.Restart(daysAhead * BoardWeekTestGame.SecondsPerDay);
        const int FirstStepIndex = 0;
        // Any step but the first will do, as the last check looks for the return to it.
        game.User.EndlessTreasureIndex = FirstStepIndex + 5;
        // The clock is right again.
        game.Restart((20 - daysAhead) * BoardWeekTestGame.SecondsPerDay);
        game.CloseAllPopups();
        Assert.Equal(FirstStepIndex, game.User.EndlessTreasureIndex);
    }
}

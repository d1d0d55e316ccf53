/*
 * Checks when the task strip scrolls to an event icon with a ready reward and when it scrolls
 * back. The constructor runs before each test: it records the scroll offset at the customers and
 * then completes the current step, so the tests begin with an unclaimed reward. They then let game
 * time pass with or without taps and compare the offset with the recorded one.
 */
using Tests.TasksTests;

namespace Tests.RecurringEventsTests;

/// <summary>
/// When the reward of an event is ready, the task strip scrolls to the event's icon, but not while the player needs the customers.
/// </summary>
public sealed class ReadyRewardOnTaskStripTests : IDisposable
{
    private readonly WeeklyEventTestGame _game = new WeeklyEventTestGame(WeeklyEventTestGame.DateNightId).JoinEvent();
    /// <summary>
    /// Must be read before the points are added, because a ready reward can move the strip.
    /// </summary>
    private readonly float _offsetAtCustomers;

    public ReadyRewardOnTaskStripTests()
    {
        // With several customers, the icon is outside the visible part of the strip.
        _game.Close();
        _game.StartAtBeginningOfLevel(9);
        _game.GoToBoard();
        _offsetAtCustomers = ScrollOffset;
        _game.AddEventPoints(_game.Handler.Progress.CurrentStep!.NeededPoint);
    }

    private float ScrollOffset => _game.TaskStrip.ScrollView.ScrollOffset.X;

    /// <summary>
    /// Tolerates less than one unit of difference, so tiny rounding errors of the scroll animation
    /// do not count as movement.
    /// </summary>
    private bool IsStripAtCustomers => MathF.Abs(ScrollOffset - _offsetAtCustomers) < 1;

    public void Dispose() => _game.Dispose();

    [Fact]
    public void TheStripShowsTheIconInTheNextBreakOfThePlayerAndThenTheCustomersAgain()
    {
        // Ten taps one second apart keep the player busy for ten seconds, and the reward must not
        // move the strip during that time.
        for (int taps = 0; taps < 10; taps++)
        {
            TapOutsideStrip();
            _game.RunFor(1);
            Assert.True(IsStripAtCustomers);
        }
        WaitUntilIconIsShown();
        _game.RunFor(5);
        Assert.True(IsStripAtCustomers);
        // The icon is shown only once.
        _game.RunFor(10);
        Assert.True(IsStripAtCustomers);
    }

    [Fact]
    public void TheStripReturnsToTheCustomersAtOnceWhenThePlayerGoesOnPlaying()
    {
        WaitUntilIconIsShown();
        TapOutsideStrip();
        _game.RunFor(0.1f);
        Assert.True(IsStripAtCustomers);
    }

    [Fact]
    public void TheStripStaysWhereThePlayerHasScrolledIt()
    {
        // The player scrolls while the icon is shown, which must cancel the automatic return.
        WaitUntilIconIsShown();
        _game.ScrollWheel("RecurringEventTaskStripIcon", 1);
        _game.RunFor(3);
        float offsetAfterScroll = ScrollOffset;
        Assert.False(IsStripAtCustomers);
        _game.RunFor(10);
        Assert.Equal(offsetAfterScroll, ScrollOffset, 1f);
    }

    [Fact]
    public void TheStripDoesNotScrollToARewardThatWasAlreadyClaimed()
    {
        TapOutsideStrip();
        // Moves on to step 2 without a claim on the strip, so the reward that was ready no longer
        // exists when the player pauses.
        _game.Handler.Progress.JumpToStep(2, points: 0);
        _game.RunFor(10);
        Assert.True(IsStripAtCustomers);
    }

    [Fact]
    public void TheStripShowsTheIconIfTheRewardWasReadyBeforeTheGameWasClosed()
    {
        _game.Close();
        _game.Start();
        _game.GoToBoard();
        WaitUntilIconIsShown();
    }

    [Fact]
    public void TheStripReturnsToTheCustomersAlthoughOneHasLeftMeanwhile()
    {
        // The timed customer arrives after the offset was recorded and leaves while the icon is
        // shown, so the strip must end at the old offset although its content has changed twice.
        _game.CallCheat("AddTimedTask");
        _game.RunUntil(() => _game.FindTaskCard(BoardTaskType.TimeLimited) != null);
        WaitUntilIconIsShown();
        _game.SavedTasks.TimeLimitedTaskEntity!.TaskEndTime = 0;
        _game.RunFor(5);
        Assert.Null(_game.FindTaskCard(BoardTaskType.TimeLimited));
        Assert.True(IsStripAtCustomers);
    }

    /// <summary>
    /// Returns at the first movement of one unit or more, when the strip may still be scrolling.
    /// </summary>
    private void WaitUntilIconIsShown()
    {
        _game.RunUntil(() => !IsStripAtCustomers);
        Assert.NotNull(HeadlessEngine.FindVisibleNode("RecurringEventTaskStripIcon"));
    }

    private void TapOutsideStrip() => _game.Tap("px:560,2400");
}

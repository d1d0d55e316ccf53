/*
 * Checks that the tracker calls back once, either with the last completed piece or after a
 * time-out, and how a second task joins one that is still running.
 */
namespace Tests.RewardFxTests;

public sealed class TrackerTests : IDisposable
{
    private readonly Bench _bench = new();
    private readonly AnimatedCollectableTracker _tracker = new();
    private int _calls;

    public void Dispose() => _bench.Dispose();

    [Theory]
    [InlineData(0)]
    [InlineData(3)]
    public void It_calls_back_with_the_last_piece_and_never_again(int pieces)
    {
        _tracker.StartTracking(pieces, () => _calls++);
        // With 0 pieces this loop does not run, so StartTracking itself must have called back.
        for (int i = 0; i < pieces; i++)
        {
            Assert.Equal(0, _calls);
            _tracker.ItemCompleted();
        }

        Assert.Equal(1, _calls);
        _tracker.ItemCompleted();
        _bench.Step(4);
        Assert.Equal(1, _calls);
    }

    [Fact]
    public void A_lost_piece_delays_the_callback_by_three_seconds_only()
    {
        _tracker.StartTracking(2, () => _calls++);
        _tracker.ItemCompleted();
        _bench.Step(2.9f);
        Assert.Equal(0, _calls);

        // This reaches 3.1 seconds, past the time-out, and the late piece after it must not call
        // back again.
        _bench.Step(0.2f);
        _tracker.ItemCompleted();
        Assert.Equal(1, _calls);
    }

    [Fact]
    public void Two_tasks_in_a_row_end_together_and_not_by_the_time_out_of_the_first()
    {
        // The different amounts tell the callbacks apart: 101 means that each ran once.
        _tracker.StartTracking(2, () => _calls += 100);
        _bench.Step(2);
        _tracker.StartTracking(1, () => _calls++);
        // Four seconds have now passed since the first start but only two since the second.
        _bench.Step(2);
        _tracker.ItemCompleted();
        _tracker.ItemCompleted();
        Assert.Equal(0, _calls);

        _tracker.ItemCompleted();
        Assert.Equal(101, _calls);
    }
}

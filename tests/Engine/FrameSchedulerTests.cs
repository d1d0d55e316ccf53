namespace Tests.EngineTests;

/// <summary>Simulates a frame loop whose frames take a random time, and a display that shows a new frame at each refresh.</summary>
public sealed class FrameSchedulerTests
{
    private const int MeasuredFrameCount = 600,
        WarmUpFrameCount = 60;

    private readonly FrameScheduler _scheduler = new();
    private readonly Random _random = new(1);

    [Theory]
    [InlineData(50, 1)]
    [InlineData(59.94f, 1)]
    [InlineData(75, 1)]
    [InlineData(90, 1)]
    [InlineData(100, 1)]
    [InlineData(119.88f, 2)]
    [InlineData(144, 2)]
    [InlineData(240, 4)]
    public void WithVerticalSyncEachFrameIsShownForTheSameNumberOfRefreshes(float refreshRate, int expectedRefreshes)
    {
        _scheduler.SetRefreshRate(refreshRate);
        _scheduler.IsPacedByDisplay = true;
        var (now, previousNow, lastRefresh) = (0.0, 0.0, 0L);
        for (var i = 0; i < MeasuredFrameCount; i++)
        {
            var start = now;
            // Drawing the frame takes one to four milliseconds.
            now += 0.001 + _random.NextDouble() * 0.003;
            // The display shows the frame at its next refresh, but not too soon after the previous frame.
            var refresh = Math.Max((long)Math.Ceiling(now * refreshRate), lastRefresh + _scheduler.RefreshesPerFrame);
            if (i > WarmUpFrameCount)
                Assert.Equal(expectedRefreshes, refresh - lastRefresh);
            lastRefresh = refresh;
            now = Math.Max(now, refresh / (double)refreshRate);
            now += _scheduler.ScheduleNextFrame(start, now);
            Assert.InRange(now - previousNow, 0, 0.1);
            previousNow = now;
        }
        // The next frame starts a little before its refresh.
        Assert.InRange(_scheduler.ScheduleNextFrame(now, now), 0, 0.99 * expectedRefreshes / refreshRate);
    }

    /// <summary>From 120 refreshes per second on, a frame lasts for several refreshes. Slow displays still get 60 frames per second.</summary>
    [Theory]
    [InlineData(0, 60)]
    [InlineData(48, 60)]
    [InlineData(60, 60)]
    [InlineData(61, 61)]
    [InlineData(90, 90)]
    [InlineData(119, 119)]
    [InlineData(120, 60)]
    [InlineData(144, 72)]
    public void WithoutVerticalSyncTheFrameRateStaysConstant(float refreshRate, int expectedFramesPerSecond)
    {
        _scheduler.SetRefreshRate(refreshRate);
        var now = 0.0;
        for (var i = 0; i < MeasuredFrameCount; i++)
        {
            var start = now;
            // Drawing the frame takes one to six milliseconds.
            now += 0.001 + _random.NextDouble() * 0.005;
            now += _scheduler.ScheduleNextFrame(start, now);
        }
        Assert.Equal(expectedFramesPerSecond, MeasuredFrameCount / now, tolerance: 0.3);
    }

    [Theory]
    [InlineData(40)]
    [InlineData(50)]
    [InlineData(75)]
    public void TheElapsedTimeIsSmoothedWithoutLosingAnyOfIt(float rate)
    {
        _scheduler.SetRefreshRate(rate);
        _scheduler.IsPacedByDisplay = true;
        var (realSeconds, smoothedSeconds) = (0.0, 0.0);
        for (var i = 1; i <= MeasuredFrameCount; i++)
        {
            var start = i / (rate + 0.2) + _random.NextDouble() * 0.004;
            var step = _scheduler.SmoothElapsedSeconds(start - realSeconds);
            Assert.InRange(step, 0.97 / rate, 1.03 / rate);
            (realSeconds, smoothedSeconds) = (start, smoothedSeconds + step);
        }
        smoothedSeconds += _scheduler.SmoothElapsedSeconds(2);
        Assert.Equal(realSeconds + 2, smoothedSeconds, tolerance: 0.02);
    }
}

namespace Tests.EngineTests;

/// <summary>Simulates frames that take a random time, and a display that shows them.</summary>
public sealed class FrameSchedulerTests
{
    private const int MeasuredFrameCount = 600;

    private readonly FrameScheduler _scheduler = new();
    private readonly Random _random = new(1);

    public static TheoryData<float, int> RefreshesPerFrameByRefreshRate =>
        new()
        {
            { 50, 1 },
            { 59.94f, 1 },
            { 75, 1 },
            { 90, 1 },
            { 100, 1 },
            { 119.88f, 2 },
            { 144, 2 },
            { 240, 4 },
        };

    [Theory]
    [MemberData(nameof(RefreshesPerFrameByRefreshRate))]
    public void WithVerticalSyncEachFrameIsShownForTheSameNumberOfRefreshes(float refreshRate, int expectedRefreshes)
    {
        var frames = SimulateFramesWithVerticalSync(refreshRate, out _);
        Assert.All(frames, frame => Assert.Equal(expectedRefreshes, frame.Refreshes));
    }

    [Theory]
    [MemberData(nameof(RefreshesPerFrameByRefreshRate))]
    public void WithVerticalSyncEachFrameStartsInTimeForItsRefresh(float refreshRate, int refreshesPerFrame)
    {
        var frames = SimulateFramesWithVerticalSync(refreshRate, out var now);
        Assert.All(frames, frame => Assert.InRange(frame.Seconds, 0, 0.1));

        // The next frame starts a little before the refresh at which it will be shown.
        var secondsUntilNextRefresh = refreshesPerFrame / refreshRate;
        Assert.InRange(_scheduler.ScheduleNextFrame(now, now), 0, 0.99 * secondsUntilNextRefresh);
    }

    /// <summary>Returns for each frame how many refreshes it stayed visible, and how long the frame loop took.</summary>
    private List<(long Refreshes, double Seconds)> SimulateFramesWithVerticalSync(float refreshRate, out double endSeconds)
    {
        _scheduler.SetRefreshRate(refreshRate);
        _scheduler.IsPacedByDisplay = true;
        List<(long Refreshes, double Seconds)> frames = [];
        endSeconds = 0;
        var (previousNow, lastRefresh) = (0.0, 0L);
        for (var i = 0; i < MeasuredFrameCount; i++)
        {
            var start = endSeconds;
            endSeconds += 0.001 + _random.NextDouble() * 0.003;
            // The display shows the frame at its next refresh, but not too soon after the previous frame.
            var refresh = Math.Max((long)Math.Ceiling(endSeconds * refreshRate), lastRefresh + _scheduler.DisplayRefreshesPerFrame);
            endSeconds = Math.Max(endSeconds, refresh / (double)refreshRate);
            endSeconds += _scheduler.ScheduleNextFrame(start, endSeconds);
            frames.Add((refresh - lastRefresh, endSeconds - previousNow));
            (previousNow, lastRefresh) = (endSeconds, refresh);
        }
        return frames;
    }

    /// <summary>Slow displays, and those with an unknown refresh rate (0), still get 60 frames per second.</summary>
    [Theory]
    [InlineData(0, 60)]
    [InlineData(48, 60)]
    [InlineData(60, 60)]
    [InlineData(61, 61)]
    [InlineData(90, 90)]
    [InlineData(119, 119)]
    [InlineData(120, 60)]
    [InlineData(144, 72)]
    public void WithoutVerticalSyncTheFrameRateDependsOnTheRefreshRateOfTheDisplay(float refreshRate, int expectedFramesPerSecond)
    {
        _scheduler.SetRefreshRate(refreshRate);
        var now = 0.0;
        for (var i = 0; i < MeasuredFrameCount; i++)
        {
            var start = now;
            now += 0.001 + _random.NextDouble() * 0.005;
            now += _scheduler.ScheduleNextFrame(start, now);
        }
        Assert.Equal(expectedFramesPerSecond, MeasuredFrameCount / now, tolerance: 0.3);
    }

    /// <summary>The display is a little faster than the refresh rate that it reports.</summary>
    [Theory]
    [InlineData(40)]
    [InlineData(50)]
    [InlineData(75)]
    public void SmoothedFrameTimesAreRegularAndKeepTheirSum(float reportedRefreshRate)
    {
        const float LongPauseSeconds = 2;
        var actualRefreshRate = reportedRefreshRate + 0.2;
        _scheduler.SetRefreshRate(reportedRefreshRate);
        _scheduler.IsPacedByDisplay = true;
        var (realSeconds, smoothedSeconds) = (0.0, 0.0);
        for (var i = 1; i <= MeasuredFrameCount; i++)
        {
            var start = i / actualRefreshRate + _random.NextDouble() * 0.004;
            var smoothedStep = _scheduler.RoundElapsedSecondsToFrames(start - realSeconds);
            Assert.InRange(smoothedStep, 0.97 / reportedRefreshRate, 1.03 / reportedRefreshRate);
            (realSeconds, smoothedSeconds) = (start, smoothedSeconds + smoothedStep);
        }
        smoothedSeconds += _scheduler.RoundElapsedSecondsToFrames(LongPauseSeconds);
        Assert.Equal(realSeconds + LongPauseSeconds, smoothedSeconds, tolerance: 0.02);
    }
}

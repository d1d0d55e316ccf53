namespace Tests.EngineTests;

/// <summary>Plays the frame loop against a display that changes its picture at its own times.</summary>
public sealed class FramePaceTests
{
    private const int Frames = 600,
        Warming = 60;

    private readonly FrameScheduler _pace = new();
    private readonly Random _chance = new(1);

    [Theory]
    [InlineData(50, 1)]
    [InlineData(59.94f, 1)]
    [InlineData(75, 1)]
    [InlineData(90, 1)]
    [InlineData(100, 1)]
    [InlineData(119.88f, 2)]
    [InlineData(144, 2)]
    [InlineData(240, 4)]
    public void On_a_display_that_waits_each_frame_stays_as_long_as_the_others(float rate, int refreshes)
    {
        _pace.SetRefreshRate(rate);
        _pace.IsPacedByDisplay = true;
        var (now, last, shown) = (0.0, 0.0, 0L);
        for (var i = 0; i < Frames; i++)
        {
            var start = now;
            now += 0.001 + _chance.NextDouble() * 0.003;
            // The picture is taken at the display's next turn that is far enough from the last picture.
            var turn = Math.Max((long)Math.Ceiling(now * rate), shown + _pace.RefreshesPerFrame);
            if (i > Warming)
                Assert.Equal(refreshes, turn - shown);
            shown = turn;
            now = Math.Max(now, turn / (double)rate);
            now += _pace.ScheduleNextFrame(start, now);
            Assert.InRange(now - last, 0, 0.1);
            last = now;
        }
        // It comes a little early.
        Assert.InRange(_pace.ScheduleNextFrame(now, now), 0, 0.99 * refreshes / rate);
    }

    [Theory]
    [InlineData(0, 60)]
    [InlineData(48, 60)]
    [InlineData(60, 60)]
    [InlineData(61, 61)]
    [InlineData(90, 90)]
    [InlineData(119, 119)]
    [InlineData(120, 60)]
    [InlineData(144, 72)]
    public void Without_one_a_clock_keeps_the_pace_and_makes_up_for_what_took_long(float rate, int framesPerSecond)
    {
        _pace.SetRefreshRate(rate);
        var now = 0.0;
        for (var i = 0; i < Frames; i++)
        {
            var start = now;
            now += 0.001 + _chance.NextDouble() * 0.005;
            now += _pace.ScheduleNextFrame(start, now);
        }
        Assert.Equal(framesPerSecond, Frames / now, tolerance: 0.3);
    }

    [Theory]
    [InlineData(40)]
    [InlineData(50)]
    [InlineData(75)]
    public void Steps_are_even_though_frames_start_unevenly_and_none_of_the_time_is_lost(float rate)
    {
        _pace.SetRefreshRate(rate);
        _pace.IsPacedByDisplay = true;
        var (real, played) = (0.0, 0.0);
        for (var i = 1; i <= Frames; i++)
        {
            var start = i / (rate + 0.2) + _chance.NextDouble() * 0.004;
            var step = _pace.SmoothElapsedSeconds(start - real);
            Assert.InRange(step, 0.97 / rate, 1.03 / rate);
            (real, played) = (start, played + step);
        }
        played += _pace.SmoothElapsedSeconds(2);
        Assert.Equal(real + 2, played, tolerance: 0.02);
    }
}

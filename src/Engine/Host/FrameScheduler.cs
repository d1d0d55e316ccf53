namespace Engine;

/// <summary>
/// When frames come: as often as the display changes its picture or, on a fast one, each second time or fewer. Any other rate would leave some
/// of them on screen for longer than others. Seconds everywhere.
/// </summary>
internal sealed class FrameScheduler
{
    private const int DefaultFrameRate = 60,
        FastRefreshRate = 2 * DefaultFrameRate;
    private const double SecondsBeforeRefresh = 0.001,
        CatchUpSharePerFrame = 0.1;

    private double _nextFrameTime,
        _pendingSeconds,
        _refreshRate = DefaultFrameRate;

    /// <summary>So often the display changes its picture while one frame is shown.</summary>
    public int RefreshesPerFrame { get; private set; } = 1;

    /// <summary>A clock keeps the usual pace on a slower display, too; one that waits is followed.</summary>
    public double FrameSeconds => RefreshesPerFrame / (IsPacedByDisplay ? _refreshRate : Math.Max(DefaultFrameRate, _refreshRate));

    /// <summary>Showing a frame takes until its turn has come. Otherwise a clock has to do.</summary>
    public bool IsPacedByDisplay { get; set; }

    /// <param name="refreshRate">Of the display that the window is on; 0 where nobody knows.</param>
    public void SetRefreshRate(float refreshRate)
    {
        var rounded = MathF.Round(refreshRate);
        RefreshesPerFrame = rounded < FastRefreshRate ? 1 : (int)rounded / DefaultFrameRate;
        _refreshRate = rounded < 1 ? DefaultFrameRate : refreshRate;
    }

    /// <summary>How long to wait before the next frame.</summary>
    public double ScheduleNextFrame(double frameStart, double now)
    {
        // Who comes a little early to a display that waits is never late.
        if (IsPacedByDisplay)
            return Math.Max(0, frameStart + FrameSeconds - SecondsBeforeRefresh - now);
        _nextFrameTime += FrameSeconds;
        if (_nextFrameTime < now || _nextFrameTime > now + FrameSeconds)
            _nextFrameTime = now;
        return _nextFrameTime - now;
    }

    /// <summary>
    /// How far the game moves in a frame. Its start is seldom exact, but its picture is shown when its turn comes, so the step is a whole
    /// number of turns, and what is left over is made up for bit by bit.
    /// </summary>
    public double SmoothElapsedSeconds(double elapsed)
    {
        _pendingSeconds += elapsed;
        var wholeFrameSeconds = Math.Round(_pendingSeconds / FrameSeconds) * FrameSeconds;
        var remainder = _pendingSeconds - wholeFrameSeconds;
        var step = wholeFrameSeconds > 0 ? wholeFrameSeconds + remainder * CatchUpSharePerFrame : _pendingSeconds;
        _pendingSeconds -= step;
        return step;
    }
}

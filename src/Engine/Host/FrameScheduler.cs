namespace Engine;

/// <summary>
/// Decides when frames are shown: at every refresh of the display or, on fast displays, at every second or third one. At any other rate,
/// some frames would stay visible longer than others. All times are in seconds.
/// </summary>
internal sealed class FrameScheduler
{
    private const int DefaultFrameRate = 60,
        MinFastDisplayRefreshRate = 2 * DefaultFrameRate;
    private const double SecondsFromFrameStartToDisplayRefresh = 0.001,
        TimeDriftShareCorrectedPerFrame = 0.1;

    private double _nextFrameTime,
        _elapsedSecondsNotYetPlayed,
        _refreshRate = DefaultFrameRate;

    /// <summary>The number of display refreshes for which each frame is visible.</summary>
    public int DisplayRefreshesPerFrame { get; private set; } = 1;

    /// <summary>
    /// The time between two frames. If a timer paces the frames, their rate is at least the default rate, even on a slower display.
    /// </summary>
    public double SecondsPerFrame =>
        DisplayRefreshesPerFrame / (IsPacedByDisplay ? _refreshRate : Math.Max(DefaultFrameRate, _refreshRate));

    /// <summary>True if showing a frame waits for the next refresh of the display. Otherwise a timer paces the frames.</summary>
    public bool IsPacedByDisplay { get; set; }

    /// <param name="refreshRate">The refresh rate of the window's display, or 0 if unknown.</param>
    public void SetRefreshRate(float refreshRate)
    {
        var rounded = MathF.Round(refreshRate);
        DisplayRefreshesPerFrame = rounded < MinFastDisplayRefreshRate ? 1 : (int)rounded / DefaultFrameRate;
        _refreshRate = rounded < 1 ? DefaultFrameRate : refreshRate;
    }

    /// <summary>Returns how many seconds to wait before the next frame.</summary>
    public double ScheduleNextFrame(double frameStartSeconds, double nowSeconds)
    {
        // The frame starts slightly before the refresh of the display, and showing it then waits for the refresh.
        if (IsPacedByDisplay)
            return Math.Max(0, frameStartSeconds + SecondsPerFrame - SecondsFromFrameStartToDisplayRefresh - nowSeconds);
        _nextFrameTime += SecondsPerFrame;
        if (_nextFrameTime < nowSeconds || _nextFrameTime > nowSeconds + SecondsPerFrame)
            _nextFrameTime = nowSeconds;
        return _nextFrameTime - nowSeconds;
    }

    /// <summary>
    /// Returns how many seconds the game advances in a frame: the elapsed time, rounded to a whole number of frame times. It is rounded
    /// because frames start irregularly but are shown at regular intervals.
    /// </summary>
    public double RoundElapsedSecondsToFrames(double elapsedSeconds)
    {
        _elapsedSecondsNotYetPlayed += elapsedSeconds;
        var wholeFrameSeconds = Math.Round(_elapsedSecondsNotYetPlayed / SecondsPerFrame) * SecondsPerFrame;
        var remainder = _elapsedSecondsNotYetPlayed - wholeFrameSeconds;
        var step = wholeFrameSeconds > 0 ? wholeFrameSeconds + remainder * TimeDriftShareCorrectedPerFrame : _elapsedSecondsNotYetPlayed;
        _elapsedSecondsNotYetPlayed -= step;
        return step;
    }
}

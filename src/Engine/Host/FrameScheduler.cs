namespace Engine;

/// <summary>
/// When frames come: as often as the display changes its picture or, on a fast one, each second time or fewer. Any other rate would leave some
/// of them on screen for longer than others. Seconds everywhere.
/// </summary>
internal sealed class FrameScheduler
{
    private const int Usual = 60,
        Fast = 2 * Usual;
    private const double Early = 0.001,
        Forgotten = 0.1;

    private double _due,
        _owed,
        _refreshRate = Usual;

    /// <summary>So often the display changes its picture while one frame is shown.</summary>
    public int RefreshesPerFrame { get; private set; } = 1;

    /// <summary>A clock keeps the usual pace on a slower display, too; one that waits is followed.</summary>
    public double Period => RefreshesPerFrame / (DisplayWaits ? _refreshRate : Math.Max(Usual, _refreshRate));

    /// <summary>Showing a frame takes until its turn has come. Otherwise a clock has to do.</summary>
    public bool DisplayWaits { get; set; }

    /// <param name="refreshRate">Of the display that the window is on; 0 where nobody knows.</param>
    public void Follow(float refreshRate)
    {
        var rounded = MathF.Round(refreshRate);
        RefreshesPerFrame = rounded < Fast ? 1 : (int)rounded / Usual;
        _refreshRate = rounded < 1 ? Usual : refreshRate;
    }

    /// <summary>How long to wait before the next frame.</summary>
    public double Rest(double frameStart, double now)
    {
        // Who comes a little early to a display that waits is never late.
        if (DisplayWaits)
            return Math.Max(0, frameStart + Period - Early - now);
        _due += Period;
        if (_due < now || _due > now + Period)
            _due = now;
        return _due - now;
    }

    /// <summary>
    /// How far the game moves in a frame. Its start is seldom exact, but its picture is shown when its turn comes, so the step is a whole
    /// number of turns, and what is left over is made up for bit by bit.
    /// </summary>
    public double Step(double elapsed)
    {
        _owed += elapsed;
        var even = Math.Round(_owed / Period) * Period;
        var step = even > 0 ? even + (_owed - even) * Forgotten : _owed;
        _owed -= step;
        return step;
    }
}

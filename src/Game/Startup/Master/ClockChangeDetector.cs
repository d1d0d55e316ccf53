using System.Globalization;

namespace RibbonRoom;

/// <summary>
/// Notices when the computer's clock is set back, and when that is undone: the machine's uptime goes on whatever is done to the clock.
/// A clock that is set ahead counts as time that has passed, because from a closed game the two look the same.
/// </summary>
internal sealed class ClockChangeDetector
{
    // The network corrects a clock by small steps all the time.
    private const double Tolerance = 5;

    // Between two runs they add up.
    private const double Drift = 60;

    private DateTime _clock = Device.UtcNow;
    private double _uptime = Device.SystemUptime;
    private long _testersShift = DateUtils.LocalDateOffsetSeconds;
    private double _setBackBy;

    // Who takes this back has put the clock right.
    private double _ranAheadBy;

    // By the clock, and by how much of that it went on while the computer was off or by being set.
    private double _sinceLastRun;
    private double _doubtful;

    public bool IsSetBack => _setBackBy >= Tolerance;

    /// <summary>By how many seconds the clock is ahead, if it was right at first; below 0 when it is behind.</summary>
    public double AheadBy => _ranAheadBy - _setBackBy;

    /// <summary>What the next run has to know to notice that the clock was set in between.</summary>
    public string Memory =>
        string.Create(CultureInfo.InvariantCulture, $"{AheadBy:0} {_clock.Ticks / TimeSpan.TicksPerSecond} {_uptime:0} {Device.Computer}");

    /// <summary>By how many seconds the clock was set ahead at the last look.</summary>
    public double SetAheadBy { get; private set; }

    /// <summary>By how many seconds the clock was set since the last look: below 0 when it was set back, above 0 when that was undone.</summary>
    public double Look()
    {
        var passed = Device.SystemUptime - _uptime;
        var set = (Device.UtcNow - _clock).TotalSeconds - passed;
        (_clock, _uptime) = (Device.UtcNow, Device.SystemUptime);
        SetAheadBy = set - _setBackBy is > Tolerance and var ahead ? ahead : 0;
        _ranAheadBy += SetAheadBy;
        return Judge(set) + TakeBackTestersShift();
    }

    /// <summary>As <see cref="Look"/>, with what the last run has left.</summary>
    public double Recall(string memory)
    {
        (SetAheadBy, _setBackBy, _ranAheadBy, _sinceLastRun, _doubtful) = (0, 0, 0, 0, 0);
        // Where the player's files have moved to another computer, its uptime may say anything.
        if (memory.Split(' ') is not [.. var numbers, var computer] || computer != Device.Computer)
            return 0;
        var known = numbers.Select(part => double.TryParse(part, CultureInfo.InvariantCulture, out var number) ? number : 0);
        if (known.ToList() is not [var aheadBy, var clock, var uptime])
            return 0;
        _sinceLastRun = _clock.Ticks / TimeSpan.TicksPerSecond - clock;
        var set = _sinceLastRun - Math.Max(0, _uptime - uptime);
        (_setBackBy, _ranAheadBy, _doubtful) = (Math.Max(0, -aheadBy), Math.Max(0, aheadBy), set);
        if (!IsSetBack && set > -Drift)
            return 0;
        // Who puts a clock right sets it by just as much. Less is time in which the computer was off.
        if (set < Drift || Math.Abs(set - _setBackBy) < Drift)
        {
            var putRightBy = Judge(set);
            (_sinceLastRun, _doubtful) = (_sinceLastRun - putRightBy, _doubtful - putRightBy);
            return putRightBy;
        }
        // More may be both. So it counts as time that has passed, but what that would end goes on.
        if (set > _setBackBy)
        {
            (SetAheadBy, _setBackBy) = (_setBackBy, 0);
            _doubtful -= SetAheadBy;
        }
        return 0;
    }

    /// <summary>For how many milliseconds since then only the clock speaks: the computer was off, or the clock ran ahead.</summary>
    public long DoubtfulTimeSince(long lastPlayedAt)
    {
        var away = (DateUtils.CurrentMillisecond() - lastPlayedAt) / 1000.0;
        // The record may come from another device. This one knows nothing of the time before its last run.
        var doubtful = Math.Min(away, _doubtful + Math.Max(0, away - _sinceLastRun));
        return doubtful < Drift ? 0 : (long)(doubtful * 1000);
    }

    /// <summary>As <see cref="Look"/>, for a record that was last played on another run or device.</summary>
    public double CompareWith(long lastPlayedAt) => Judge(Math.Min(0, (DateUtils.CurrentMillisecond() - lastPlayedAt) / 1000.0));

    /// <summary>A tester who shifts the game's clock wants time to pass, each time anew.</summary>
    private double TakeBackTestersShift()
    {
        var before = _testersShift;
        _testersShift = DateUtils.LocalDateOffsetSeconds;
        return Math.Min(0, Math.Max(0, _testersShift) - Math.Max(0, before));
    }

    private double Judge(double set)
    {
        set = Math.Min(set, _setBackBy);
        if (Math.Abs(set) < Tolerance)
            return 0;
        _setBackBy -= set;
        return set;
    }
}

/*
 * Runs WindowVisibility against a simulated clock and a desktop that confirms a shown frame only
 * while the window is in sight. Answers requested through the callback wait in one list until a
 * frame is shown, then in a second list until the window is seen. Each test advances the shared
 * clock and counts the time reported as hidden.
 */
namespace Tests.EngineTests;

/// <summary>A desktop that answers for a window in sight, and is otherwise silent.</summary>
public sealed class VisibilityTests
{
    private const ulong FrameMs = 16;

    private readonly WindowVisibility _visibility;
    private readonly List<Action> _asked = [],
        _sent = [];
    private bool _isSeen = true;
    private ulong _now = 5000;

    public VisibilityTests() =>
        _visibility = new(answered =>
        {
            _asked.Add(answered);
            return true;
        });

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void AWindowIsLostWhileNobodyCanSeeIt(bool moves)
    {
        Assert.Equal(0, SecondsLost(60, moves));
        _isSeen = false;
        Assert.InRange(SecondsLost(60, moves), 55, 59);
        _isSeen = true;
        Assert.Equal(0, SecondsLost(60, moves));
    }

    /// <summary>A computer that was busy for long has the answer lying there.</summary>
    [Fact]
    public void ALongFrameLosesNothing()
    {
        SecondsLost(1, moves: true);
        _now += 10_000;
        Assert.Equal(0, SecondsLost(1, moves: true));
    }

    private double SecondsLost(double seconds, bool moves)
    {
        // Pending answers run before the hidden check, so a window back in sight, or one frame
        // that took ten seconds, loses no time.
        var lost = 0UL;
        for (var end = _now + (ulong)(seconds * 1000); _now < end; _now += FrameMs)
        {
            if (_isSeen)
            {
                _sent.ForEach(answer => answer());
                _sent.Clear();
            }
            if (_visibility.IsHidden(_now))
                lost += FrameMs;
            else if (moves || _visibility.NeedsFrame(_now))
                Show();
        }
        return lost / 1000.0;
    }

    private void Show()
    {
        _sent.AddRange(_asked);
        _asked.Clear();
        _visibility.OnFrameShown(_now);
    }
}

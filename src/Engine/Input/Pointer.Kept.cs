namespace Engine;

// A quick player taps before the game is ready for it. Such a tap is not lost: it is done as soon as it can be, if it still means the same.
public static partial class Pointer
{
    private const double KeptSeconds = 2.5,
        ImpatientSeconds = 3;

    /// <summary>Whoever taps again as close to their last click as this wants it to go faster, and means nothing new.</summary>
    public const float RepeatReach = 120;

    private static (Node? Target, Vector2 Place, double Time)? _kept;

    /// <summary>In the frame loop's real time.</summary>
    public static (Vector2 Place, double Time) LastClick { get; private set; }

    /// <summary>Something has come into view that nobody can have meant who tapped before.</summary>
    /// <param name="evenAimed">Also if it is what lay under the finger.</param>
    public static void ForgetKept(bool evenAimed) => _kept = evenAimed || _kept?.Target is null ? null : _kept;

    private static void Keep()
    {
        var isRepeated = Vector2.Distance(Position, LastClick.Place) < RepeatReach && Time.RealNow - LastClick.Time < ImpatientSeconds;
        _kept = isRepeated ? null : (Nearest<IClickHandler>(HitTest(Position)), Position, Time.RealNow);
    }

    private static void DoKept()
    {
        if (_kept is not var (target, place, time) || IsShut)
            return;
        _kept = null;
        if (Time.RealNow - time > KeptSeconds)
            return;
        // Behind a curtain nothing takes taps, and who knows the way taps where the button will be.
        var now = Nearest<IClickHandler>(HitTest(place));
        if (now is null || (target is not null && target != now))
            return;

        var (position, isStillDown) = (Position, IsDown);
        Position = place;
        Press();
        if (!isStillDown)
            Release();
        Position = position;
    }
}

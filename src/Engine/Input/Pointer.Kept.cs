namespace Engine;

// A quick player taps before the game is ready for it. Such a tap is not lost: it is done as soon as it can be, if it still means the same.
// Of several each has its turn, and until then the game hurries.
public static partial class Pointer
{
    private const double KeptSeconds = 2.5,
        ImpatientSeconds = 3,
        BetweenTaps = 0.1;
    private const float Hurry = 3;

    // Whoever taps again as close to their last click as this wants it to go faster, and means nothing new.
    private const float RepeatReach = 120;

    private static readonly List<KeptTap> Kept = [];
    private static (Vector2 Place, double Time) _lastClick;
    private static double _lastKeptDone;
    private static bool _isUrged;

    /// <summary>How much faster the game's time runs for whoever taps while she has to wait.</summary>
    internal static float Haste => _isUrged && IsShut ? Hurry : 1;

    /// <summary>A key that came while the player had to wait has its turn among the taps. Pressed again it means nothing new.</summary>
    public static void Keep(Action key)
    {
        _isUrged = true;
        if (Kept.LastOrDefault().Key != key)
            Kept.Add(new(Time.RealNow, Position, Target: null, key));
    }

    /// <summary>Something has come into view: what was done without aim was not meant for it.</summary>
    /// <param name="seenSince">Before that also a tap on it was meant for what lay there before.</param>
    public static void ForgetKept(double seenSince = 0)
    {
        _isUrged = false;
        Kept.RemoveAll(tap => tap.Time < seenSince || (tap.Target is null && tap.Key is null));
    }

    private static void Keep()
    {
        _isUrged = true;
        if (!IsShut || !IsRepeated())
            Kept.Add(new(Time.RealNow, Position, _aim.Node, Key: null));
    }

    private static bool IsRepeated() =>
        (Vector2.Distance(Position, _lastClick.Place) < RepeatReach && Time.RealNow - _lastClick.Time < ImpatientSeconds)
        || (Kept is [.., { Key: null } last] && Vector2.Distance(Position, last.Place) < RepeatReach);

    private static void DoKept()
    {
        _isUrged &= IsShut;
        if (Kept.Count == 0 || IsShut || Time.RealNow - _lastKeptDone < BetweenTaps)
            return;
        var tap = Kept[0];
        Kept.RemoveAt(0);
        if (Time.RealNow - tap.Time > KeptSeconds)
            return;
        _lastKeptDone = Time.RealNow;
        if (tap.Key is { } key)
            Log.Guard(key);
        else
            Do(tap);
    }

    private static void Do(KeptTap tap)
    {
        // Behind a curtain nothing takes taps, and who knows the way taps where the button will be.
        var now = Nearest<IClickHandler>(HitTest(tap.Place));
        if (now is null || (tap.Target is not null && tap.Target != now))
            return;

        // The finger may rest on the last of them, and drag it from here on. Of the others it has let go.
        var (position, pressPosition, isDown) = (Position, _pressPosition, IsDown);
        (Position, _pressPosition, IsDown, WentDown, _dragDecided) = (tap.Place, tap.Place, true, true, false);
        Touch();
        if (!isDown || Kept.Count > 0)
        {
            Release();
            (_pressPosition, IsDown) = (pressPosition, isDown);
        }
        Position = position;
    }

    private readonly record struct KeptTap(double Time, Vector2 Place, Node? Target, Action? Key);
}

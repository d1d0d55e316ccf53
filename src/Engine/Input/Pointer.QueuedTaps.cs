namespace Engine;

// A quick player taps before the game is ready for it. Such a tap is not lost: it is done as soon as it can be, if it still means the same.
// Of several each has its turn, and until then the game hurries.
public static partial class Pointer
{
    private const double MaxQueuedSeconds = 2.5,
        RepeatedTapSeconds = 3,
        SecondsBetweenQueuedTaps = 0.1;
    private const float ImpatientTimeScale = 3;

    // Whoever taps again as close to their last click as this wants it to go faster, and means nothing new.
    private const float RepeatedTapDistance = 120;

    private static readonly List<QueuedTap> QueuedTaps = [];
    private static (Vector2 Place, double Time) _lastClick;
    private static double _lastQueuedTapTime;
    private static bool _isPlayerImpatient;

    /// <summary>How much faster the game's time runs for whoever taps while she has to wait.</summary>
    internal static float TimeScale => _isPlayerImpatient && IsGameBlocked ? ImpatientTimeScale : 1;

    /// <summary>A key that came while the player had to wait has its turn among the taps. Pressed again it means nothing new.</summary>
    public static void QueueTap(Action keyAction)
    {
        _isPlayerImpatient = true;
        if (QueuedTaps.LastOrDefault().KeyAction != keyAction)
            QueuedTaps.Add(new(Time.RealSeconds, Position, Target: null, keyAction));
    }

    /// <summary>Something has come into view: what was done without aim was not meant for it.</summary>
    /// <param name="visibleSince">Before that also a tap on it was meant for what lay there before.</param>
    public static void DropQueuedTaps(double visibleSince = 0)
    {
        _isPlayerImpatient = false;
        QueuedTaps.RemoveAll(tap => tap.Time < visibleSince || (tap.Target is null && tap.KeyAction is null));
    }

    private static void QueueTap()
    {
        _isPlayerImpatient = true;
        if (!IsGameBlocked || !IsRepeatedTap())
            QueuedTaps.Add(new(Time.RealSeconds, Position, _aimedTarget.Node, KeyAction: null));
    }

    private static bool IsRepeatedTap()
    {
        var isSoonAfterClick = Time.RealSeconds - _lastClick.Time < RepeatedTapSeconds;
        if (isSoonAfterClick && Vector2.Distance(Position, _lastClick.Place) < RepeatedTapDistance)
            return true;
        if (QueuedTaps.Count == 0)
            return false;
        var lastTap = QueuedTaps[^1];
        return lastTap.KeyAction is null && Vector2.Distance(Position, lastTap.Position) < RepeatedTapDistance;
    }

    private static void PerformNextQueuedTap()
    {
        if (!IsGameBlocked)
            _isPlayerImpatient = false;
        if (QueuedTaps.Count == 0 || IsGameBlocked || Time.RealSeconds - _lastQueuedTapTime < SecondsBetweenQueuedTaps)
            return;
        var tap = QueuedTaps[0];
        QueuedTaps.RemoveAt(0);
        if (Time.RealSeconds - tap.Time > MaxQueuedSeconds)
            return;
        _lastQueuedTapTime = Time.RealSeconds;
        if (tap.KeyAction is { } key)
            Log.RunAndLogErrors(key);
        else
            PerformTap(tap);
    }

    private static void PerformTap(QueuedTap tap)
    {
        // Nothing takes taps behind a transition between screens. A tap there counts for the button that appears at its place.
        var target = FindNearestHandlerNode<IClickHandler>(HitTest(tap.Position));
        if (target is null || (tap.Target is not null && tap.Target != target))
            return;

        // The tap is pressed at its own position. After that, the pointer returns to its real state.
        var realPosition = Position;
        var realPressPosition = _pressPosition;
        var isReallyDown = IsDown;
        Position = tap.Position;
        _pressPosition = tap.Position;
        IsDown = true;
        WasPressedThisFrame = true;
        _isDragDecided = false;
        PressTarget();
        // The finger may still rest on the last queued tap, which can then become a drag. All others were released long ago.
        var isStillPressed = isReallyDown && QueuedTaps.Count == 0;
        if (!isStillPressed)
        {
            Release();
            _pressPosition = realPressPosition;
            IsDown = isReallyDown;
        }
        Position = realPosition;
    }

    private readonly record struct QueuedTap(double Time, Vector2 Position, Node? Target, Action? KeyAction);
}

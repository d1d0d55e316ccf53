namespace Engine;

// Queues taps while the game's input is blocked. They are performed as soon as possible if they still hit the same target.
public static partial class Pointer
{
    private const double MaxSecondsInTapQueue = 2.5,
        MaxSecondsBetweenRepeatedTaps = 3,
        SecondsBetweenQueuedTaps = 0.1;
    private const float FastForwardTimeScale = 3;

    // A tap within this distance of the last one is not queued, because an impatient player has probably only repeated the last tap.
    private const float MaxDistanceBetweenRepeatedTaps = 120;

    private static readonly List<QueuedTapOrKeyPress> QueuedTaps = [];
    private static (Vector2 Position, double Time) _latestClick;
    private static double _lastPerformedTapTime;
    private static bool _hasPlayerActedWhileBlocked;

    internal static float TimeScaleWhileTapsAreQueued => _hasPlayerActedWhileBlocked && IsGameInputBlocked ? FastForwardTimeScale : 1;

    private static bool IsLatestClickFromThisFrame => _latestClick.Time >= Time.RealSeconds;

    /// <summary>Queues the action of a key that was pressed while the game's input is blocked.</summary>
    public static void QueueKeyPress(Action keyPressAction)
    {
        _hasPlayerActedWhileBlocked = true;
        if (QueuedTaps.LastOrDefault().KeyPressAction != keyPressAction)
            QueuedTaps.Add(new(Time.RealSeconds, Position, Target: null, keyPressAction));
    }

    /// <summary>
    /// Drops queued taps that had no target. Call this when something new has appeared, because these taps were not meant for it.
    /// </summary>
    /// <param name="dropAllTapsBeforeTime">
    /// Taps before this time are dropped even if they hit the new target, because they were meant for what was there before.
    /// </param>
    public static void DropTapsWithoutTarget(double dropAllTapsBeforeTime = 0)
    {
        _hasPlayerActedWhileBlocked = false;
        QueuedTaps.RemoveAll(tap => tap.Time < dropAllTapsBeforeTime || (tap.Target is null && tap.KeyPressAction is null));
    }

    private static void QueueTap()
    {
        _hasPlayerActedWhileBlocked = true;
        if (!IsGameInputBlocked || !IsRepeatedTap())
            QueuedTaps.Add(new(Time.RealSeconds, Position, _targetUnderPointer.Node, KeyPressAction: null));
    }

    private static bool IsRepeatedTap()
    {
        var isSoonAfterClick = Time.RealSeconds - _latestClick.Time < MaxSecondsBetweenRepeatedTaps;
        if (isSoonAfterClick && Vector2.Distance(Position, _latestClick.Position) < MaxDistanceBetweenRepeatedTaps)
            return true;
        if (QueuedTaps.Count == 0)
            return false;
        var lastTap = QueuedTaps[^1];
        return lastTap.KeyPressAction is null && Vector2.Distance(Position, lastTap.Position) < MaxDistanceBetweenRepeatedTaps;
    }

    private static void PerformNextQueuedTap()
    {
        if (!IsGameInputBlocked)
            _hasPlayerActedWhileBlocked = false;
        var isTooSoon = Time.RealSeconds - _lastPerformedTapTime < SecondsBetweenQueuedTaps;
        if (QueuedTaps.Count == 0 || IsGameInputBlocked || isTooSoon)
            return;
        var tap = QueuedTaps[0];
        QueuedTaps.RemoveAt(0);
        var isOutdated = Time.RealSeconds - tap.Time > MaxSecondsInTapQueue;
        if (isOutdated)
            return;
        _lastPerformedTapTime = Time.RealSeconds;
        if (tap.KeyPressAction is { } key)
            Log.RunAndLogErrors(key);
        else
            PerformTap(tap);
    }

    private static void PerformTap(QueuedTapOrKeyPress tap)
    {
        // A tap during a transition between screens counts for the button that appears at its position.
        var target = FindNodeOrAncestorWithHandler<IClickHandler>(HitTest(tap.Position));
        if (target is null || (tap.Target is not null && tap.Target != target))
            return;

        // To simulate the tap, the pointer is pressed at the position of the tap, and its real state is restored afterwards.
        var (realPosition, realPressPosition, isReallyDown) = (Position, _pressPosition, IsDown);
        PressPointerAt(tap.Position);
        // The player may still be pressing the last queued tap, which can then become a drag.
        var wasLastQueuedTap = QueuedTaps.Count == 0;
        var isTapStillHeld = isReallyDown && wasLastQueuedTap;
        if (isTapStillHeld)
        {
            Position = realPosition;
            return;
        }
        Release();
        (Position, _pressPosition, IsDown) = (realPosition, realPressPosition, isReallyDown);
    }

    private static void PressPointerAt(Vector2 position)
    {
        Position = position;
        _pressPosition = position;
        IsDown = true;
        WasPressedThisFrame = true;
        _hasTriedToStartDrag = false;
        PressTarget();
    }

    private static void DropQueuedTapIfSwiped()
    {
        // A press that has become a swipe is not a tap, so its queued tap is dropped.
        var isSwipe = Vector2.Distance(Position, _pressPosition) >= DragThreshold;
        if (isSwipe)
            QueuedTaps.RemoveAll(tap => tap.KeyPressAction is null && tap.Position == _pressPosition);
    }

    private readonly record struct QueuedTapOrKeyPress(double Time, Vector2 Position, Node? Target, Action? KeyPressAction);
}

namespace Engine;

// Queues taps while the game's input is blocked. They are performed as soon as possible if they still hit the same target.
public static partial class Pointer
{
    private const double MaxSecondsInTapQueue = 2.5,
        MaxSecondsBetweenRepeatedTaps = 3,
        SecondsBetweenQueuedTaps = 0.1;
    private const float MaxFastForwardFactor = 3;

    // A tap within this distance of the last one is not queued, because an impatient player has probably only repeated the last tap.
    private const float MaxDistanceBetweenRepeatedTaps = 120;

    /// <summary>How many times faster the game runs, because the player tries to act while the input is blocked.</summary>
    internal static float FastForwardFactor => State.HasPlayerActedWhileBlocked && IsGameInputBlocked ? MaxFastForwardFactor : 1;

    private static bool IsLatestClickFromThisFrame => State.LatestClick.Time >= Time.RealSeconds;

    /// <summary>Queues the action of a key that was pressed while the game's input is blocked.</summary>
    public static void QueueKeyPress(Action keyPressAction)
    {
        State.HasPlayerActedWhileBlocked = true;
        if (State.QueuedTaps.LastOrDefault().KeyPressAction != keyPressAction)
            State.QueuedTaps.Add(new(Time.RealSeconds, Position, Target: null, keyPressAction));
    }

    /// <summary>
    /// Drops queued taps that had no target. Call this when something new has appeared, because these taps were not meant for it.
    /// </summary>
    /// <param name="dropAllTapsBeforeTime">
    /// Taps before this time are dropped even if they hit the new target, because they were meant for what was there before.
    /// </param>
    public static void DropTapsWithoutTarget(double dropAllTapsBeforeTime = 0)
    {
        State.HasPlayerActedWhileBlocked = false;
        State.QueuedTaps.RemoveAll(tap => tap.Time < dropAllTapsBeforeTime || (tap.Target is null && tap.KeyPressAction is null));
    }

    private static void QueueTap()
    {
        State.HasPlayerActedWhileBlocked = true;
        if (!IsGameInputBlocked || !IsRepeatedTap())
            State.QueuedTaps.Add(new(Time.RealSeconds, Position, State.TargetUnderPointer.Node, KeyPressAction: null));
    }

    private static bool IsRepeatedTap()
    {
        var isSoonAfterClick = Time.RealSeconds - State.LatestClick.Time < MaxSecondsBetweenRepeatedTaps;
        if (isSoonAfterClick && Vector2.Distance(Position, State.LatestClick.Position) < MaxDistanceBetweenRepeatedTaps)
            return true;
        if (State.QueuedTaps.Count == 0)
            return false;
        var lastTap = State.QueuedTaps[^1];
        return lastTap.KeyPressAction is null && Vector2.Distance(Position, lastTap.Position) < MaxDistanceBetweenRepeatedTaps;
    }

    private static void PerformNextQueuedTap()
    {
        if (!IsGameInputBlocked)
            State.HasPlayerActedWhileBlocked = false;
        var isTooSoon = Time.RealSeconds - State.LastPerformedTapTime < SecondsBetweenQueuedTaps;
        if (State.QueuedTaps.Count == 0 || IsGameInputBlocked || isTooSoon)
            return;
        var tap = State.QueuedTaps[0];
        State.QueuedTaps.RemoveAt(0);
        var isOutdated = Time.RealSeconds - tap.Time > MaxSecondsInTapQueue;
        if (isOutdated)
            return;
        State.LastPerformedTapTime = Time.RealSeconds;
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
        var (realPosition, realPressPosition, isReallyDown) = (Position, State.PressPosition, IsDown);
        PressPointerAt(tap.Position);
        // The player may still be pressing the last queued tap, which can then become a drag.
        var wasLastQueuedTap = State.QueuedTaps.Count == 0;
        var isTapStillHeld = isReallyDown && wasLastQueuedTap;
        if (isTapStillHeld)
        {
            Position = realPosition;
            return;
        }
        Release();
        (Position, State.PressPosition, IsDown) = (realPosition, realPressPosition, isReallyDown);
    }

    private static void PressPointerAt(Vector2 position)
    {
        Position = position;
        State.PressPosition = position;
        IsDown = true;
        WasPressedThisFrame = true;
        State.HasTriedToStartDrag = false;
        PressTarget();
    }

    private static void DropQueuedTapIfSwiped()
    {
        // A press that has become a swipe is not a tap, so its queued tap is dropped.
        var isSwipe = Vector2.Distance(Position, State.PressPosition) >= DragThreshold;
        if (isSwipe)
            State.QueuedTaps.RemoveAll(tap => tap.KeyPressAction is null && tap.Position == State.PressPosition);
    }

    private readonly record struct QueuedTapOrKeyPress(double Time, Vector2 Position, Node? Target, Action? KeyPressAction);
}

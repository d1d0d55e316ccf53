namespace RibbonRoom;

/// <summary>Watches the pointer, so that hints can tell how long the player has been idle.</summary>
public sealed class IdleDetector
{
    public long LastTouchDownTime { get; private set; }
    public long LastTouchDownHoldTime { get; private set; }

    private static long Now => DateUtils.CurrentLocalMillisecond();

    public bool IsTouchedDown() => Pointer.WentDown;

    public bool IsTouchedHold() => Pointer.IsDown || Pointer.WentDown;

    public void Process()
    {
        if (IsTouchedDown())
            LastTouchDownTime = Now;
        if (IsTouchedHold())
            LastTouchDownHoldTime = Now;
    }

    /// <summary>Whether so many milliseconds have passed since the last press.</summary>
    public bool IsDeltaTimePassedMs(long passedTime) => Now - LastTouchDownTime >= passedTime;

    /// <summary>Whether so many seconds have passed since the pointer was last down.</summary>
    public bool IsDeltaTimePassed(float passedTime) => Now - LastTouchDownHoldTime >= passedTime * 1000;
}

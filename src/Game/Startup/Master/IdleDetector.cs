namespace RibbonRoom;

/// <summary>Stores when the player last pressed the pointer. Hints use this to find out how long the player has been idle.</summary>
public sealed class IdleDetector
{
    public long LastPressStartTimeMs { get; private set; }
    public long LastPointerDownTimeMs { get; private set; }

    private static long NowMs => DateUtils.GetCurrentLocalMilliseconds();

    public bool WasPressedThisFrame() => Pointer.WasPressedThisFrame;

    public bool IsPointerDown() => Pointer.IsDown || Pointer.WasPressedThisFrame;

    public void UpdatePressTimes()
    {
        if (WasPressedThisFrame())
            LastPressStartTimeMs = NowMs;
        if (IsPointerDown())
            LastPointerDownTimeMs = NowMs;
    }

    /// <summary>True if at least this many milliseconds have passed since the last press.</summary>
    public bool IsIdleForMilliseconds(long milliseconds) => NowMs - LastPressStartTimeMs >= milliseconds;

    /// <summary>True if at least this many seconds have passed since the pointer was last down.</summary>
    public bool IsIdleForSeconds(float seconds) => NowMs - LastPointerDownTimeMs >= seconds * 1000;
}

/*
 * Keeps two times on the local clock, which are only as fresh as the last call of
 * UpdatePressTimes.
 */
namespace RibbonRoom;

/// <summary>Stores when the player last pressed the pointer.</summary>
public sealed class PlayerIdleDetector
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

    /// <summary>
    /// Counts from the start of the last press: a button held for 5 s is idle for 5000 ms here, but
    /// not in IsIdleForSeconds, whose time moves along while the pointer is down.
    /// </summary>
    public bool IsIdleForMilliseconds(long milliseconds) => NowMs - LastPressStartTimeMs >= milliseconds;

    public bool IsIdleForSeconds(float seconds) => NowMs - LastPointerDownTimeMs >= seconds * 1000;
}

/*
 * Remembers by the device clock when the pointer was last pressed and last held, so that callers
 * can measure inactivity. UpdatePressTimes must run every frame, or presses are missed.
 */
namespace RibbonRoom;

public sealed class LastPointerPressTime
{
    public long LastPressStartedAtMs { get; private set; }
    public long PointerLastHeldAtMs { get; private set; }

    private static long NowMs => DateUtils.GetDeviceUnixMilliseconds();

    public bool WasPointerPressedThisFrame() => Pointer.WasPressedThisFrame;

    public bool IsPointerDown() => Pointer.IsDown || Pointer.WasPressedThisFrame;

    public void UpdatePressTimes()
    {
        if (WasPointerPressedThisFrame())
            LastPressStartedAtMs = NowMs;
        if (IsPointerDown())
            PointerLastHeldAtMs = NowMs;
    }

    public bool HasNotClickedForMilliseconds(long milliseconds) => NowMs - LastPressStartedAtMs >= milliseconds;

    /// <summary>
    /// Until the first hold the stored time is 0, so the player counts as idle.
    /// </summary>
    public bool IsIdleForSeconds(float seconds) => NowMs - PointerLastHeldAtMs >= seconds * 1000;
}

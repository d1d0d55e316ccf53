namespace RibbonRoom;

public sealed class LastPointerPressTime
{
    public long LastPressStartTimeMs { get; private set; }
    public long LastPointerHeldTimeMs { get; private set; }

    private static long NowMs => DateUtils.GetDeviceUnixMilliseconds();

    public bool WasPointerPressedThisFrame() => Pointer.WasPressedThisFrame;

    public bool IsPointerDown() => Pointer.IsDown || Pointer.WasPressedThisFrame;

    public void UpdatePressTimes()
    {
        if (WasPointerPressedThisFrame())
            LastPressStartTimeMs = NowMs;
        if (IsPointerDown())
            LastPointerHeldTimeMs = NowMs;
    }

    public bool HasNotClickedForMilliseconds(long milliseconds) => NowMs - LastPressStartTimeMs >= milliseconds;

    public bool IsIdleForSeconds(float seconds) => NowMs - LastPointerHeldTimeMs >= seconds * 1000;
}

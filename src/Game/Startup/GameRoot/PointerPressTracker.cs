/*
 * Keeps the times of the last pointer press and hold by DateUtils' current time, and compares them
 * with now to detect inactivity. It relies on UpdatePressTimes being called every frame.
 */
namespace RibbonRoom;

public sealed class PointerPressTracker
{
    public long LastPressStartedAtMs { get; private set; }
    public long LastTimePointerWasDownMs { get; private set; }

    private static long NowMs => DateUtils.GetCurrentUnixMilliseconds();

    public bool WasPointerPressedThisFrame() => Pointer.WasPressedThisFrame;

    /// <summary>
    /// The second condition also counts a tap that ends within its first frame.
    /// </summary>
    public bool IsPointerDown() => Pointer.IsDown || Pointer.WasPressedThisFrame;

    public void UpdatePressTimes()
    {
        if (WasPointerPressedThisFrame())
            LastPressStartedAtMs = NowMs;
        if (IsPointerDown())
            LastTimePointerWasDownMs = NowMs;
    }

    public bool HasNotClickedForMilliseconds(long milliseconds) => NowMs - LastPressStartedAtMs >= milliseconds;

    public bool IsIdleForSeconds(float seconds) => NowMs - LastTimePointerWasDownMs >= seconds * 1000;
}

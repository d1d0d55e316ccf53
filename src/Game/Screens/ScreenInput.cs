using System.Runtime.CompilerServices;

namespace VevazAzovaz.Screens;

/// <summary>Raises and lowers the input blocker in the caller's name.</summary>
public static class ScreenInput
{
    public static void Block(bool priority = false, bool cameraChange = false, [CallerMemberName] string caller = "") =>
        EventBus<CanvasEvent.ToggleScreenInputBlocker>.Raise(new(true, priority, cameraChange, caller));

    public static void Release(bool priority = false, bool cameraChange = false, [CallerMemberName] string caller = "") =>
        EventBus<CanvasEvent.ToggleScreenInputBlocker>.Raise(new(false, priority, cameraChange, caller));
}

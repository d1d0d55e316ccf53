using System.Runtime.CompilerServices;

namespace VevazAzovaz.Screens;

/// <summary>Holds the player's input back. It is free again when the last hold has ended.</summary>
public static class ScreenInput
{
    /// <summary>For as long as a step takes: <c>using var hold = ScreenInput.Hold();</c></summary>
    /// <param name="owner">
    /// Name it for a hold that outlives the call: it ends with that popup or component at the latest. A change of screen ends every hold.
    /// </param>
    public static InputHold Hold(BaseSubscriber? owner = null, [CallerMemberName] string caller = "") =>
        new(EventSystemController.Instance, owner, caller);

    public static void Block(bool priority = false, bool cameraChange = false, [CallerMemberName] string caller = "") =>
        EventBus<CanvasEvent.ToggleScreenInputBlocker>.Raise(new(true, priority, cameraChange, caller));

    public static void Release(bool priority = false, bool cameraChange = false, [CallerMemberName] string caller = "") =>
        EventBus<CanvasEvent.ToggleScreenInputBlocker>.Raise(new(false, priority, cameraChange, caller));
}

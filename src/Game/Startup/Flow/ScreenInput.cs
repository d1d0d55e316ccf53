using System.Runtime.CompilerServices;

namespace RibbonRoom;

/// <summary>Holds the player's input back. It is free again when the last hold has ended.</summary>
public static class ScreenInput
{
    /// <summary>Something is shown, whether or not the player has to wait for it: what opens or begins by itself lets it end first.</summary>
    public static bool IsBusy => InputBlockMonitor.Instance?.Holds.Count > 0;

    /// <summary>For as long as a step takes: <c>using var hold = ScreenInput.Hold();</c> A change of screen ends every hold.</summary>
    /// <param name="owner">For a hold that outlives the call: it ends with this popup or component at the latest.</param>
    public static InputBlock Hold(Component? owner = null, [CallerMemberName] string caller = "") =>
        new(InputBlockMonitor.Instance, owner, caller);

    /// <summary>Something is shown during which the player may go on.</summary>
    public static InputBlock Show(Component? owner = null, [CallerMemberName] string caller = "") =>
        new(InputBlockMonitor.Instance, owner, caller, letsPlay: true);

    /// <summary>Keeps the hold in a field, in place of an earlier one.</summary>
    public static void Hold(ref InputBlock? field, Component owner, [CallerMemberName] string caller = "")
    {
        using var before = field;
        field = Hold(owner, caller);
    }

    /// <summary>The input is held until <see cref="EndScreenChange"/>.</summary>
    public static void BeginScreenChange([CallerMemberName] string caller = "") =>
        InputBlockMonitor.Instance?.ChangeScreen(hasBegun: true, caller);

    public static void EndScreenChange([CallerMemberName] string caller = "") =>
        InputBlockMonitor.Instance?.ChangeScreen(hasBegun: false, caller);
}

using System.Runtime.CompilerServices;

namespace RibbonRoom;

/// <summary>Holds the player's input back. It is free again when the last hold has ended.</summary>
public static class ScreenInput
{
    /// <summary>Something is shown, whether or not the player has to wait for it: what opens or begins by itself lets it end first.</summary>
    public static bool IsAnyBlockActive => InputBlockMonitor.Instance?.InputBlocks.Count > 0;

    /// <summary>For as long as a step takes: <c>using var hold = ScreenInput.Hold();</c> A change of screen ends every hold.</summary>
    /// <param name="owner">For a hold that outlives the call: it ends with this popup or component at the latest.</param>
    public static InputBlock Block(Component? owner = null, [CallerMemberName] string caller = "") =>
        new(InputBlockMonitor.Instance, owner, caller);

    /// <summary>Something is shown during which the player may go on.</summary>
    public static InputBlock BlockAutomaticActions(Component? owner = null, [CallerMemberName] string caller = "") =>
        new(InputBlockMonitor.Instance, owner, caller, allowsPlayerInput: true);

    /// <summary>Keeps the hold in a field, in place of an earlier one.</summary>
    public static void Block(ref InputBlock? field, Component owner, [CallerMemberName] string caller = "")
    {
        using var before = field;
        field = Block(owner, caller);
    }

    /// <summary>The input is held until <see cref="EndScreenChange"/>.</summary>
    public static void StartScreenChange([CallerMemberName] string caller = "") =>
        InputBlockMonitor.Instance?.EndBlocksForScreenChange(isStart: true, caller);

    public static void EndScreenChange([CallerMemberName] string caller = "") =>
        InputBlockMonitor.Instance?.EndBlocksForScreenChange(isStart: false, caller);
}

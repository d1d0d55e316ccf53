using System.Runtime.CompilerServices;

namespace RibbonRoom;

/// <summary>Blocks the player's input. The input is free again when the last block has ended.</summary>
public static class ScreenInput
{
    /// <summary>
    /// True if something is being shown, even if the player's input is not blocked. Automatic actions wait until it ends.
    /// </summary>
    public static bool IsAnyBlockActive => InputBlockMonitor.Instance?.InputBlocks.Count > 0;

    /// <summary>Blocks input during a step: <c>using var block = ScreenInput.Block();</c> A change of screen ends every block.</summary>
    /// <param name="owner">
    /// For a block that outlasts the call: the block ends when this popup or component is destroyed, if not before.
    /// </param>
    public static InputBlock Block(Component? owner = null, [CallerMemberName] string caller = "") =>
        new(InputBlockMonitor.Instance, owner, caller);

    /// <summary>Delays automatic actions while something is shown, but lets the player continue.</summary>
    public static InputBlock BlockAutomaticActions(Component? owner = null, [CallerMemberName] string caller = "") =>
        new(InputBlockMonitor.Instance, owner, caller, allowsPlayerInput: true);

    /// <summary>Stores the block in a field, and ends the block that the field contained before.</summary>
    public static void Block(ref InputBlock? storedBlock, Component owner, [CallerMemberName] string caller = "")
    {
        using var before = storedBlock;
        storedBlock = Block(owner, caller);
    }

    /// <summary>Blocks input until <see cref="EndInputBlockOfScreenChange"/>.</summary>
    public static void BlockInputForScreenChange([CallerMemberName] string caller = "") =>
        InputBlockMonitor.Instance?.EndBlocksForScreenChange(isStart: true, caller);

    public static void EndInputBlockOfScreenChange([CallerMemberName] string caller = "") =>
        InputBlockMonitor.Instance?.EndBlocksForScreenChange(isStart: false, caller);
}

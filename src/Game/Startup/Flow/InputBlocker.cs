using System.Runtime.CompilerServices;

namespace RibbonRoom;

/// <summary>Blocks the player's input. Input is possible again when the last block has ended.</summary>
public static class InputBlocker
{
    /// <summary>True if any block is active, even if it blocks only automatic actions and not the player's input.</summary>
    public static bool IsAnyBlockActive => InputBlockMonitor.Instance?.ActiveBlocks.Count > 0;

    /// <summary>
    /// Blocks the player's input until the returned block is disposed, usually with <c>using var block = InputBlocker.Block();</c> All
    /// blocks also end when the game switches to another screen.
    /// </summary>
    /// <param name="owner">
    /// The popup or component that needs the block. When it is destroyed, the block ends. Required if the block stays active after the
    /// calling method has returned.
    /// </param>
    public static InputBlock Block(Component? owner = null, [CallerMemberName] string caller = "") =>
        new(InputBlockMonitor.Instance, owner, caller);

    /// <summary>Blocks only actions that start automatically, not the player's input.</summary>
    public static InputBlock BlockAutomaticActions(Component? owner = null, [CallerMemberName] string caller = "") =>
        new(InputBlockMonitor.Instance, owner, caller, blocksOnlyAutomaticActions: true);

    /// <summary>Stores the block in a field, and ends the block that the field contained before.</summary>
    public static void Block(ref InputBlock? storedBlock, Component owner, [CallerMemberName] string caller = "")
    {
        using var before = storedBlock;
        storedBlock = Block(owner, caller);
    }

    /// <summary>Ends all current input blocks, and blocks the input until <see cref="EndInputBlockOfScreenChange"/> is called.</summary>
    public static void BlockInputForScreenChange([CallerMemberName] string caller = "") =>
        InputBlockMonitor.Instance?.EndBlocksAtScreenChange(isStartOfScreenChange: true, caller);

    public static void EndInputBlockOfScreenChange([CallerMemberName] string caller = "") =>
        InputBlockMonitor.Instance?.EndBlocksAtScreenChange(isStartOfScreenChange: false, caller);
}

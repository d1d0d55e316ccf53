namespace Engine;

// Lets a single node, such as the debug panel, receive all input, even while the game's own input is blocked.
public static partial class Pointer
{
    /// <summary>A node that receives all pointer and keyboard input while it is active, even if <see cref="IsBlocked"/> is set.</summary>
    public static Node? OnlyNodeReceivingInput
    {
        get => State.OnlyNodeReceivingInput is { IsDestroyed: false, IsActiveInTree: true } ? State.OnlyNodeReceivingInput : null;
        set
        {
            // The current press is ended before the exclusive node changes. Afterwards, the pressed node could no longer be notified.
            State.ClickTarget = null;
            if (IsDown)
                Release();
            State.OnlyNodeReceivingInput = value;
            SetHoveredNode(null);
        }
    }

    private static bool IsGameInputBlocked => IsBlocked && OnlyNodeReceivingInput is null;
}

namespace Engine;

// Lets a single node, such as the debug panel, receive all input, even while the game's own input is blocked.
public static partial class Pointer
{
    private static Node? _onlyNodeReceivingInput;

    /// <summary>A node that receives all pointer and keyboard input while it is active, even if <see cref="IsBlocked"/> is set.</summary>
    public static Node? OnlyNodeReceivingInput
    {
        get => _onlyNodeReceivingInput is { IsDestroyed: false, IsActiveInTree: true } ? _onlyNodeReceivingInput : null;
        set
        {
            // The current press is ended before the exclusive node changes. Afterwards, the pressed node could no longer be notified.
            _clickTarget = null;
            if (IsDown)
                Release();
            _onlyNodeReceivingInput = value;
            SetHoveredNode(null);
        }
    }

    private static bool IsGameInputBlocked => IsBlocked && OnlyNodeReceivingInput is null;
}

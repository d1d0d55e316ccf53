namespace Engine;

// Lets a tool in front of the game receive input while the game's own input is blocked, and keeps the tool's input from the game.
public static partial class Pointer
{
    private static Node? _exclusiveInputNode;

    /// <summary>A node that receives all pointer and keyboard input while it is active, even if <see cref="IsBlocked"/> is set.</summary>
    public static Node? ExclusiveInputNode
    {
        get => _exclusiveInputNode is { IsDestroyed: false, IsActiveInTree: true } ? _exclusiveInputNode : null;
        set
        {
            // The current press ends before the exclusive node changes, while its handlers can still be notified.
            _clickTarget = null;
            if (IsDown)
                Release();
            _exclusiveInputNode = value;
            SetHoveredNode(null);
        }
    }

    private static bool IsGameInputBlocked => IsBlocked && ExclusiveInputNode is null;
}

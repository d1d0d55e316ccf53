namespace Engine;

// A tool above the game must be of use while the game holds the input, and must not play the game by accident.
public static partial class Pointer
{
    private static Node? _exclusiveNode;

    /// <summary>Has pointer and keys to itself while it is shown, above <see cref="IsBlocked"/>. For all else nothing is pressed.</summary>
    public static Node? ExclusiveNode
    {
        get => _exclusiveNode is { IsDestroyed: false, IsActiveInTree: true } ? _exclusiveNode : null;
        set
        {
            // What is under way below ends here, where its owner can still hear of it.
            _clickTarget = null;
            if (IsDown)
                Release();
            _exclusiveNode = value;
            SetHoveredNode(null);
        }
    }

    private static bool IsGameBlocked => IsBlocked && ExclusiveNode is null;
}

namespace Engine;

/// <summary>Escape is the back key.</summary>
public enum Key
{
    Escape,
    Enter,
    Space,
    Backspace,
    F2,
    F3,
}

/// <summary>What was pressed and typed in this frame.</summary>
public static class Keyboard
{
    private static int _queuedKeys,
        _pressedKeys;
    private static string _queuedText = "";
    private static Node? _exclusiveNode;

    public static string TypedText { get; private set; } = "";

    /// <summary>Set while a text field listens, so that the system offers its input methods.</summary>
    public static bool IsTextInputActive { get; set; }

    internal static bool HasQueuedInput => _queuedKeys != 0 || _queuedText != "";

    /// <param name="listener">Who asks. Without one, the keys are silent while somebody has them to itself.</param>
    public static bool WasPressed(Key key, Component? listener = null) => (_pressedKeys & 1 << (int)key) != 0 && CanReceiveKeys(listener);

    public static void QueueInput(Key key) => _queuedKeys |= 1 << (int)key;

    public static void QueueInput(string text) => _queuedText += text;

    /// <summary>Whether it is meant by what was typed. A key that closes something must not close what lies below in the same frame.</summary>
    public static bool CanReceiveKeys(Component? listener) =>
        _exclusiveNode is null || (listener is { IsDestroyed: false } && listener.Node.IsSelfOrDescendantOf(_exclusiveNode));

    internal static void Update()
    {
        _pressedKeys = _queuedKeys;
        TypedText = _queuedText;
        _queuedKeys = 0;
        _queuedText = "";
        _exclusiveNode = Pointer.ExclusiveNode;
        if (_pressedKeys != 0 || TypedText != "")
            Pointer.LastInputTime = Time.RealSeconds;
    }
}

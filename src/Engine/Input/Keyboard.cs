namespace Engine;

/// <summary>The keys that the game uses. Escape goes back.</summary>
public enum Key
{
    Escape,
    Enter,
    Space,
    Backspace,
    F2,
    F3,
}

/// <summary>The keys that were pressed and the text that was typed in this frame.</summary>
public static class Keyboard
{
    private static int _queuedKeys,
        _pressedKeys;
    private static string _queuedText = "";
    private static Node? _exclusiveNode;

    public static string TypedText { get; private set; } = "";

    /// <summary>True while a text field is being edited, so that the system offers its input methods.</summary>
    public static bool IsTextInputActive { get; set; }

    internal static bool HasQueuedInput => _queuedKeys != 0 || _queuedText != "";

    /// <param name="listener">The component that asks. It receives no keys while another node has exclusive input.</param>
    public static bool WasPressed(Key key, Component? listener = null) => (_pressedKeys & 1 << (int)key) != 0 && CanReceiveKeys(listener);

    public static void QueueInput(Key key) => _queuedKeys |= 1 << (int)key;

    public static void QueueInput(string text) => _queuedText += text;

    /// <summary>
    /// True if a component may react to the keys of this frame. When a key closes a popup, it must not close the popup below in the same
    /// frame.
    /// </summary>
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

namespace Engine;

/// <summary>The keys to which the game reacts. Escape closes a popup or returns to the previous screen.</summary>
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
    private static int _queuedKeyFlags,
        _pressedKeyFlags;
    private static string _queuedText = "";
    private static Node? _onlyNodeReceivingInput;

    public static string TypedText { get; private set; } = "";

    /// <summary>True while a text field is being edited.</summary>
    public static bool IsTextInputActive { get; set; }

    internal static bool HasQueuedInput => _queuedKeyFlags != 0 || _queuedText != "";

    /// <param name="listener">
    /// The component that wants to react to the key. It receives no keys while another node has exclusive input.
    /// </param>
    public static bool WasPressed(Key key, Component? listener = null) =>
        (_pressedKeyFlags & 1 << (int)key) != 0 && CanComponentReceiveKeys(listener);

    public static void QueueInput(Key key) => _queuedKeyFlags |= 1 << (int)key;

    public static void QueueInput(string text) => _queuedText += text;

    /// <summary>
    /// True if a component may react to the keys of this frame. The node with exclusive input is only updated between frames, so that a key
    /// that closes a popup does not also close the popup below it.
    /// </summary>
    public static bool CanComponentReceiveKeys(Component? listener) =>
        _onlyNodeReceivingInput is null
        || (listener is { IsDestroyed: false } && listener.Node.IsSelfOrDescendantOf(_onlyNodeReceivingInput));

    internal static void Update()
    {
        _pressedKeyFlags = _queuedKeyFlags;
        TypedText = _queuedText;
        _queuedKeyFlags = 0;
        _queuedText = "";
        _onlyNodeReceivingInput = Pointer.OnlyNodeReceivingInput;
        if (_pressedKeyFlags != 0 || TypedText != "")
            Pointer.LastInputTime = Time.RealSeconds;
    }
}

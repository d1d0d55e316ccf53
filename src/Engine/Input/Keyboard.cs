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
    private static readonly PerGame<KeyboardState> State = new(static () => new());

    public static string TypedText => State.Value.TypedText;

    /// <summary>True while a text field is being edited.</summary>
    public static bool IsTextInputActive
    {
        get => State.Value.IsTextInputActive;
        set => State.Value.IsTextInputActive = value;
    }

    internal static bool HasQueuedInput => State.Value.QueuedKeyFlags != 0 || State.Value.QueuedText != "";

    /// <param name="listener">
    /// The component that wants to react to the key. It receives no keys while another node has exclusive input.
    /// </param>
    public static bool WasPressed(Key key, Component? listener = null) =>
        (State.Value.PressedKeyFlags & 1 << (int)key) != 0 && CanComponentReceiveKeys(listener);

    public static void QueueInput(Key key) => State.Value.QueuedKeyFlags |= 1 << (int)key;

    public static void QueueInput(string text) => State.Value.QueuedText += text;

    /// <summary>
    /// True if a component may react to the keys of this frame. The node with exclusive input is only updated between frames, so that a key
    /// that closes a popup does not also close the popup below it.
    /// </summary>
    public static bool CanComponentReceiveKeys(Component? listener) =>
        State.Value.OnlyNodeReceivingInput is null
        || (listener is { IsDestroyed: false } && listener.Node.IsSelfOrDescendantOf(State.Value.OnlyNodeReceivingInput));

    internal static void Update()
    {
        var state = State.Value;
        state.PressedKeyFlags = state.QueuedKeyFlags;
        state.TypedText = state.QueuedText;
        state.QueuedKeyFlags = 0;
        state.QueuedText = "";
        state.OnlyNodeReceivingInput = Pointer.OnlyNodeReceivingInput;
        if (state.PressedKeyFlags != 0 || state.TypedText != "")
            Pointer.LastInputTime = Time.RealSeconds;
    }

    private sealed class KeyboardState
    {
        public int QueuedKeyFlags,
            PressedKeyFlags;
        public string QueuedText = "",
            TypedText = "";
        public bool IsTextInputActive;
        public Node? OnlyNodeReceivingInput;
    }
}

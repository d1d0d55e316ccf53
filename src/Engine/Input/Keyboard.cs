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
        _keys;
    private static string _queuedText = "";
    private static Node? _only;

    public static string Typed { get; private set; } = "";

    /// <summary>Set while a text field listens, so that the system offers its input methods.</summary>
    public static bool WantsText { get; set; }

    internal static bool IsQueued => _queuedKeys != 0 || _queuedText != "";

    /// <param name="listener">Who asks. Without one, the keys are silent while somebody has them to itself.</param>
    public static bool WentDown(Key key, Component? listener = null) => (_keys & 1 << (int)key) != 0 && Reaches(listener);

    public static void Queue(Key key) => _queuedKeys |= 1 << (int)key;

    public static void Queue(string text) => _queuedText += text;

    /// <summary>Whether it is meant by what was typed. A key that closes something must not close what lies below in the same frame.</summary>
    public static bool Reaches(Component? listener) =>
        _only is null || (listener is { IsDestroyed: false } && listener.Node.IsWithin(_only));

    internal static void Update()
    {
        (_keys, Typed, _queuedKeys, _queuedText, _only) = (_queuedKeys, _queuedText, 0, "", Pointer.Monopolist);
        if (_keys != 0 || Typed != "")
            Pointer.LastUsed = Time.RealNow;
    }
}

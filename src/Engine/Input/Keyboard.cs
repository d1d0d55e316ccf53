namespace Engine;

/// <summary>Escape is the back key.</summary>
public enum Key
{
    Escape,
    Enter,
    Space,
    Backspace,
    F3,
}

/// <summary>What was pressed and typed in this frame.</summary>
public static class Keyboard
{
    private static int _queuedKeys,
        _keys;
    private static string _queuedText = "";

    public static string Typed { get; private set; } = "";

    /// <summary>Set while a text field listens, so that the system offers its input methods.</summary>
    public static bool WantsText { get; set; }

    public static bool WentDown(Key key) => (_keys & 1 << (int)key) != 0;

    public static void Queue(Key key) => _queuedKeys |= 1 << (int)key;

    public static void Queue(string text) => _queuedText += text;

    internal static void Update() => (_keys, Typed, _queuedKeys, _queuedText) = (_queuedKeys, _queuedText, 0, "");
}

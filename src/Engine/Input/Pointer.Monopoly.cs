namespace Engine;

// A tool above the game must be of use while the game holds the input, and must not play the game by accident.
public static partial class Pointer
{
    private static Node? _monopolist;

    /// <summary>Has pointer and keys to itself while it is shown, above <see cref="Blocked"/>. For all else nothing is pressed.</summary>
    public static Node? Monopolist
    {
        get => _monopolist is { IsDestroyed: false, IsActiveInTree: true } ? _monopolist : null;
        set
        {
            // What is under way below ends here, where its owner can still hear of it.
            _clicked = null;
            if (IsDown)
                Release();
            _monopolist = value;
            Hover(null);
        }
    }

    private static bool IsShut => Blocked && Monopolist is null;
}

namespace Engine;

// A mouse also rests on things without pressing them.
public static partial class Pointer
{
    private const double SecondsBetweenLooks = 0.15;

    private static Vector2 _lookedAt;
    private static double _nextLook;

    /// <summary>What would answer a press here. The pointer is then a hand.</summary>
    public static Node? Hovered { get; private set; }

    // While the game is blocked or something is held, it stays what it was: it would only flicker.
    private static void UpdateHover()
    {
        if (IsDragging)
            Hover(null);
        if (IsDown || IsShut || (Position == _lookedAt && Time.RealNow < _nextLook && Time.RealNow > _nextLook - 1))
            return;
        (_lookedAt, _nextLook) = (Position, Time.RealNow + SecondsBetweenLooks);
        var (hit, interactable) = Top(Position);
        var node = interactable ? Nearest<IClickHandler>(hit) : null;
        Hover(node == Nearest<IHoverHandler>(node, static handler => handler.AnswersPress) ? node : null);
    }

    private static void Hover(Node? node)
    {
        if (node == Hovered)
            return;
        (var old, Hovered) = (Hovered, node);
        Tell<IHoverHandler>(old, handler => handler.OnHover(false));
        Tell<IHoverHandler>(node, handler => handler.OnHover(true));
    }
}

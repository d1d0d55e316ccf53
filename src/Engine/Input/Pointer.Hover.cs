namespace Engine;

// A mouse also rests on things without pressing them.
public static partial class Pointer
{
    private const double SecondsBetweenLooks = 0.15,
        SecondsToAim = 0.35;

    // Where she rests or has clicked, what takes clicks there, and until when it is too new for one.
    private static (Vector2 Place, Node? Node, double NewUntil) _aim;
    private static Vector2 _lookedAt;
    private static double _nextLook;

    /// <summary>What would answer a press here. The pointer is then a hand.</summary>
    public static Node? Hovered { get; private set; }

    /// <summary>The click was meant for what lay there before. Elsewhere, and at what has stayed, she may be as quick as she likes.</summary>
    private static bool HasJustCome => Time.RealNow < _aim.NewUntil;

    private static void Aim(Node? hit)
    {
        var node = Nearest<IClickHandler>(hit);
        if (node != _aim.Node)
        {
            // An item uncovers, a list brings along, and a hand slips to what was there before.
            var isNew =
                hit?.GetInParents<ScrollView>() is null or { Velocity: { X: 0, Y: 0 } }
                && (_aim.Node ?? node)!.Get<Button>() is not null
                && Vector2.Distance(Position, _aim.Place) < SlipOfTheHand
                && Nearest<IClickHandler>(HitTest(_aim.Place)) != _aim.Node;
            (_aim.Node, _aim.NewUntil) = (node, isNew ? Time.RealNow + SecondsToAim : 0);
        }
        _aim.Place = Position;
    }

    // While the game is blocked or something is held, it stays what it was: it would only flicker.
    private static void UpdateHover()
    {
        if (IsDragging)
            Hover(null);
        if (IsDown || (Position == _lookedAt && Time.RealNow < _nextLook))
            return;
        (_lookedAt, _nextLook) = (Position, Time.RealNow + SecondsBetweenLooks);
        var (hit, interactable) = Top(Position);
        Aim(hit);
        if (IsShut)
            return;
        var node = interactable && IsOnSurface(Position) ? _aim.Node : null;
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

namespace Engine;

// A mouse also rests on things without pressing them.
public static partial class Pointer
{
    private const double HoverCheckSeconds = 0.15,
        MinSecondsToAim = 0.35;

    // Where she rests or has clicked, what takes clicks there, and until when it is too new for one.
    private static (Vector2 Place, Node? Node, double NewUntil) _aimedTarget;
    private static Vector2 _lastHoverPosition;
    private static double _nextHoverCheck;

    /// <summary>What would answer a press here. The pointer is then a hand.</summary>
    public static Node? HoveredNode { get; private set; }

    /// <summary>The click was meant for what lay there before. Elsewhere, and at what has stayed, she may be as quick as she likes.</summary>
    private static bool HasTargetJustAppeared => Time.RealSeconds < _aimedTarget.NewUntil;

    private static void UpdateAimedTarget(Node? hit)
    {
        var node = FindNearestHandlerNode<IClickHandler>(hit);
        if (node != _aimedTarget.Node)
        {
            // An item uncovers, a list brings along, and a hand slips to what was there before.
            var isNew =
                hit?.GetComponentInParents<ScrollView>() is null or { Velocity: { X: 0, Y: 0 } }
                && (_aimedTarget.Node ?? node)!.GetComponent<Button>() is not null
                && Vector2.Distance(Position, _aimedTarget.Place) < MaxClickMovement
                && FindNearestHandlerNode<IClickHandler>(HitTest(_aimedTarget.Place)) != _aimedTarget.Node;
            (_aimedTarget.Node, _aimedTarget.NewUntil) = (node, isNew ? Time.RealSeconds + MinSecondsToAim : 0);
        }
        _aimedTarget.Place = Position;
    }

    // While the game is blocked or something is held, it stays what it was: it would only flicker.
    private static void UpdateHover()
    {
        if (IsDragging)
            SetHoveredNode(null);
        if (IsDown || (Position == _lastHoverPosition && Time.RealSeconds < _nextHoverCheck))
            return;
        (_lastHoverPosition, _nextHoverCheck) = (Position, Time.RealSeconds + HoverCheckSeconds);
        var (hit, interactable) = FindTopTarget(Position);
        UpdateAimedTarget(hit);
        if (IsGameBlocked)
            return;
        var node = interactable && IsOnScreen(Position) ? _aimedTarget.Node : null;
        SetHoveredNode(node == FindNearestHandlerNode<IHoverHandler>(node, static handler => handler.ReactsToPress) ? node : null);
    }

    private static void SetHoveredNode(Node? node)
    {
        if (node == HoveredNode)
            return;
        (var old, HoveredNode) = (HoveredNode, node);
        NotifyHandlers<IHoverHandler>(old, handler => handler.OnHover(false));
        NotifyHandlers<IHoverHandler>(node, handler => handler.OnHover(true));
    }
}

namespace Engine;

// Reacts when the mouse is over a node but not pressed.
public static partial class Pointer
{
    private const double SecondsBetweenHoverChecks = 0.15,
        SecondsBeforeNewTargetIsClickable = 0.35;

    /// <summary>The node that would react to a press now. If there is one, the mouse cursor is a hand.</summary>
    public static Node? HoveredNode
    {
        get => State.HoveredNode;
        private set => State.HoveredNode = value;
    }

    /// <summary>True if the node appeared under the pointer too recently to be the target of a click.</summary>
    private static bool IsTargetUnderPointerTooNewToClick => Time.RealSeconds < State.TargetUnderPointer.NewUntil;

    private static Node? UpdateTargetUnderPointer(Node? hitNode)
    {
        var target = FindNodeOrAncestorWithHandler<IClickHandler>(hitNode);
        if (target != State.TargetUnderPointer.Node)
        {
            var hasButtonChanged = HasButtonUnderPointerAppearedOrDisappeared(target, hitNode);
            State.TargetUnderPointer.Node = target;
            State.TargetUnderPointer.NewUntil = hasButtonChanged ? Time.RealSeconds + SecondsBeforeNewTargetIsClickable : 0;
        }
        State.TargetUnderPointer.Position = Position;
        return target;
    }

    /// <summary>
    /// True if the target under the pointer has changed because a button appeared or disappeared there, and not because something moved.
    /// </summary>
    private static bool HasButtonUnderPointerAppearedOrDisappeared(Node? newTarget, Node? hitNode)
    {
        if (IsInMovingScrollView(hitNode))
            return false;
        var (previousTarget, previousPosition) = (State.TargetUnderPointer.Node, State.TargetUnderPointer.Position);
        var hasPointerMovedFar = Vector2.Distance(Position, previousPosition) >= MaxPointerMovementForClick;
        var disappearedOrAppearedTarget = previousTarget ?? newTarget;
        if (hasPointerMovedFar || disappearedOrAppearedTarget?.GetComponent<Button>() is null)
            return false;
        var targetAtPreviousPosition = FindNodeOrAncestorWithHandler<IClickHandler>(HitTest(previousPosition));
        var hasOnlyPointerMoved = targetAtPreviousPosition == previousTarget;
        return !hasOnlyPointerMoved;
    }

    private static bool IsInMovingScrollView(Node? hitNode)
    {
        var scrollView = hitNode?.GetComponentInParents<ScrollView>();
        return scrollView is not null && scrollView.Velocity != Vector2.Zero;
    }

    // Updates the hovered node. While the game's input is blocked or the pointer is pressed, the node stays the same.
    private static void UpdateHover()
    {
        if (IsDragging)
            SetHoveredNode(null);
        var wasCheckedRecently = Position == State.LastHoverPosition && Time.RealSeconds < State.NextHoverCheckTime;
        if (IsDown || wasCheckedRecently)
            return;
        State.LastHoverPosition = Position;
        State.NextHoverCheckTime = Time.RealSeconds + SecondsBetweenHoverChecks;
        var (hit, interactable) = FindTopTarget(Position);
        var target = UpdateTargetUnderPointer(hit);
        if (IsGameInputBlocked)
            return;
        var canBePressed = interactable && PointerHitTest.IsOnScreen(Position);
        SetHoveredNode(canBePressed && CanBeHovered(target) ? target : null);
    }

    private static bool CanBeHovered(Node? node) =>
        node is not null && node == FindNodeOrAncestorWithHandler<IHoverHandler>(node, static handler => handler.CanBeHovered);

    private static void SetHoveredNode(Node? node)
    {
        if (node == HoveredNode)
            return;
        var previousNode = HoveredNode;
        HoveredNode = node;
        NotifyHandlersOnNode<IHoverHandler>(previousNode, handler => handler.OnHover(false));
        NotifyHandlersOnNode<IHoverHandler>(node, handler => handler.OnHover(true));
    }
}

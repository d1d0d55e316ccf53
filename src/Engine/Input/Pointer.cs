namespace Engine;

public enum PointerAction
{
    Press,
    Move,
    Release,
    Wheel,

    /// <summary>The window has lost the pointer. Nothing is clicked, and a dragged item returns to its place.</summary>
    Cancel,
}

/// <summary>
/// The mouse or finger. A window queues the player's actions, and each frame passes them to the topmost node at the pointer.
/// </summary>
public static partial class Pointer
{
    private const float DefaultDragThreshold = 22,
        MaxPointerMovementForClick = 40,
        MaxScrollSpeedForClick = 400,
        MinIdlePeriodSeconds = 60;

    private static readonly PerGame<PointerState> GameState = new(static () => new());

    private static PointerState State => GameState.Value;

    /// <summary>The distance after which a press becomes a drag.</summary>
    public static float DragThreshold
    {
        get => State.DragThreshold;
        set => State.DragThreshold = value;
    }

    public static Vector2 Position
    {
        get => State.Position;
        private set => State.Position = value;
    }

    public static bool IsDown
    {
        get => State.IsDown;
        private set => State.IsDown = value;
    }

    /// <summary>
    /// True in the frame in which the pointer was pressed, even if input is blocked. Presses do not count while
    /// <see cref="OnlyNodeReceivingInput"/> is set, because they are not meant for the game.
    /// </summary>
    public static bool WasPressedThisFrame
    {
        get => State.WasPressedThisFrame;
        private set => State.WasPressedThisFrame = value;
    }

    /// <summary>
    /// The time of the last input, including keys, measured in <see cref="Time.RealSeconds"/>. It is negative infinity if the player may
    /// not have seen the game since that input.
    /// </summary>
    public static double LastInputTime
    {
        get => State.LastInputTime;
        internal set
        {
            State.LastInputTime = value;
            State.SystemUptimeAtLastInput = Device.SystemUptimeSeconds;
        }
    }

    /// <summary>The time since the last input. It includes sleep and is not affected by changes of the system clock.</summary>
    public static double IdleSeconds => Device.SystemUptimeSeconds - State.SystemUptimeAtLastInput;

    /// <summary>True if there is new input after a long pause, before a frame has processed it.</summary>
    internal static bool HasQueuedInputAfterIdlePeriod =>
        (Keyboard.HasQueuedInput || State.QueuedActions.Any(static input => input.Action != PointerAction.Cancel))
        && IdleSeconds > MinIdlePeriodSeconds;

    public static bool IsDragging => State.DraggedNode is not null;

    /// <summary>Blocks all new presses, clicks and drags. A drag that has already started can be finished.</summary>
    public static bool IsBlocked
    {
        get => State.IsBlocked;
        set => State.IsBlocked = value;
    }

    public static Node? SelectedNode
    {
        get => State.SelectedNode;
        private set => State.SelectedNode = value;
    }

    public static void QueueAction(PointerAction action, Vector2 positionOrWheelNotches) =>
        State.QueuedActions.Enqueue((action, positionOrWheelNotches));

    /// <param name="node">The new selection, or null.</param>
    /// <param name="pressedNode">The node that was hit, for the handler of the old selection; by default the new selection.</param>
    public static void SelectNode(Node? node, Node? pressedNode = null)
    {
        if (node == SelectedNode)
            return;
        var previousNode = SelectedNode;
        SelectedNode = node;
        NotifyHandlersOnNode<IDeselectHandler>(previousNode, handler => handler.OnDeselect(pressedNode ?? node));
    }

    /// <summary>Returns the topmost node that catches the pointer at a screen position, even if input is blocked.</summary>
    public static Node? HitTest(Vector2 screenPosition) => FindTopTarget(screenPosition).Node;

    private static (Node? Node, bool IsInteractable) FindTopTarget(Vector2 screenPosition) =>
        PointerHitTest.FindTopTarget(OnlyNodeReceivingInput ?? Node.Root, screenPosition);

    internal static void Update()
    {
        WasPressedThisFrame = false;
        if (SelectedNode is { IsDestroyed: true })
            SelectedNode = null;
        PerformNextQueuedTap();
        // After a click, further actions are processed in the next frame.
        while (State.QueuedActions.Count > 0 && !IsLatestClickFromThisFrame)
        {
            var (action, value) = State.QueuedActions.Dequeue();
            PerformAction(action, value);
        }
        UpdateHover();
    }

    private static void PerformAction(PointerAction action, Vector2 positionOrWheelNotches)
    {
        if (action != PointerAction.Cancel)
            LastInputTime = Time.RealSeconds;
        switch (action)
        {
            case PointerAction.Press:
                Move(positionOrWheelNotches);
                if (!IsDown)
                    Press();
                break;
            case PointerAction.Move:
                Move(positionOrWheelNotches);
                break;
            case PointerAction.Release:
                Move(positionOrWheelNotches);
                if (IsDown)
                    Release();
                break;
            case PointerAction.Wheel:
                ScrollWithWheel(positionOrWheelNotches.Y);
                break;
            case PointerAction.Cancel:
                CancelPress();
                break;
        }
    }

    /// <summary>Clears the time of the last input after sleep, because the computer may wake up without the player.</summary>
    internal static void ForgetLastInputTime() => State.LastInputTime = double.NegativeInfinity;

    private static void Press()
    {
        IsDown = true;
        var isPressForGame = OnlyNodeReceivingInput is null;
        WasPressedThisFrame = isPressForGame;
        State.PressPosition = Position;
        State.HasTriedToStartDrag = false;
        State.HitNodeAtPress = State.PressedNode = State.ClickTarget = null;
        UpdateTargetUnderPointer(HitTest(Position));
        if (IsGameInputBlocked || State.QueuedTaps.Count > 0)
            QueueTap();
        else
            PressTarget();
        if (IsTargetUnderPointerTooNewToClick)
            CancelClick();
    }

    private static void CancelClick()
    {
        State.ClickTarget = null;
        ReleasePressedNode();
    }

    private static void PressTarget()
    {
        var (hit, interactable) = FindTopTarget(Position);
        var isOutsideSelection = SelectedNode is not null && hit?.IsSelfOrDescendantOf(SelectedNode) != true;
        if (isOutsideSelection && OnlyNodeReceivingInput is null)
            SelectNode(node: null, hit);
        if (!interactable)
            return;
        State.HitNodeAtPress = hit;
        var wasScrollingFast = StopScrollViewsUnderPointer(hit);
        State.PressedNode = wasScrollingFast ? null : FindNodeOrAncestorWithHandler<IPressHandler>(hit);
        State.ClickTarget = wasScrollingFast ? null : FindNodeOrAncestorWithHandler<IClickHandler>(hit);
        NotifyHandlersOnNode<IPressHandler>(State.PressedNode, handler => handler.OnPress(CreateEvent()));
    }

    /// <summary>
    /// Stops all scrolling lists under the pointer. Returns true if one of them was so fast that the press only stops it and is not a
    /// click.
    /// </summary>
    private static bool StopScrollViewsUnderPointer(Node? hitNode)
    {
        var wasScrollingFast = false;
        var scrollView = hitNode?.GetComponentInParents<ScrollView>();
        while (scrollView is not null)
        {
            wasScrollingFast |= scrollView.Velocity.Length() > MaxScrollSpeedForClick;
            scrollView.StopMovement();
            scrollView = scrollView.Node.Parent?.GetComponentInParents<ScrollView>();
        }
        return wasScrollingFast;
    }

    private static void Move(Vector2 position)
    {
        var delta = position - Position;
        Position = position;
        if (IsDown && delta != Vector2.Zero)
            Drag(CreateEvent(delta));
    }

    private static void Drag(PointerEvent pointer)
    {
        // Moving away from the target cancels the click, even if nothing can be dragged.
        var distance = Vector2.Distance(Position, State.PressPosition);
        if (State.ClickTarget is not null && distance >= MathF.Max(MaxPointerMovementForClick, DragThreshold))
        {
            State.ClickTarget = null;
            if (State.DraggedNode is null)
                ReleasePressedNode();
        }
        if (!State.HasTriedToStartDrag && !IsGameInputBlocked && distance >= DragThreshold)
        {
            State.HasTriedToStartDrag = true;
            StartDrag(pointer);
        }
        NotifyHandlersOnNode<IDragHandler>(State.DraggedNode, handler => handler.OnDrag(pointer));
    }

    private static void StartDrag(PointerEvent pointer)
    {
        State.DraggedNode = FindNodeOrAncestorWithHandler<IDragHandler>(State.HitNodeAtPress, handler => handler.CanDrag(pointer));
        if (State.DraggedNode is null)
            return;
        State.ClickTarget = null;
        if (State.PressedNode != State.DraggedNode)
            ReleasePressedNode();
        NotifyHandlersOnNode<IDragHandler>(State.DraggedNode, handler => handler.OnBeginDrag(pointer));
    }

    private static void Release()
    {
        var draggedNode = State.DraggedNode;
        var clickTarget = State.ClickTarget;
        IsDown = false;
        State.DraggedNode = null;
        State.ClickTarget = null;
        State.NextHoverCheckTime = 0;
        DropQueuedTapIfSwiped();
        var isClick = clickTarget is not null && CanStillClickTarget(clickTarget);
        ReleasePressedNode();
        var release = CreateEvent();
        // A reference to the node would keep its whole scene in memory after the scene is destroyed.
        State.HitNodeAtPress = null;
        NotifyHandlersOnNode<IDragHandler>(draggedNode, handler => handler.OnEndDrag(release));
        if (!isClick)
            return;
        State.LatestClick = (Position, Time.RealSeconds);
        NotifyHandlersOnNode<IClickHandler>(clickTarget, handler => handler.OnClick(release));
    }

    private static bool CanStillClickTarget(Node target) =>
        !IsGameInputBlocked && FindNodeOrAncestorWithHandler<IClickHandler>(HitTest(Position)) == target;

    private static void CancelPress()
    {
        State.QueuedTaps.Clear();
        if (!IsDown)
            return;
        var draggedNode = State.DraggedNode;
        IsDown = false;
        State.DraggedNode = null;
        State.ClickTarget = null;
        ReleasePressedNode();
        var cancellation = CreateEvent();
        State.HitNodeAtPress = null;
        NotifyHandlersOnNode<IDragHandler>(draggedNode, handler => handler.OnCancelDrag(cancellation));
    }

    private static void ScrollWithWheel(float notches)
    {
        if (IsGameInputBlocked)
            return;
        var (hit, interactable) = FindTopTarget(Position);
        if (!interactable)
            return;
        var handlerNode = FindNodeOrAncestorWithHandler<IWheelHandler>(hit, handler => handler.CanScroll);
        NotifyHandlersOnNode<IWheelHandler>(handlerNode, handler => handler.OnWheel(notches));
    }

    private static void ReleasePressedNode()
    {
        var pressedNode = State.PressedNode;
        State.PressedNode = null;
        NotifyHandlersOnNode<IPressHandler>(pressedNode, handler => handler.OnRelease(CreateEvent()));
    }

    private static PointerEvent CreateEvent(Vector2 delta = default) => new(Position, delta, State.PressPosition, State.HitNodeAtPress);

    private static Node? FindNodeOrAncestorWithHandler<T>(Node? node, Func<T, bool>? condition = null)
    {
        while (node.IsAlive())
        {
            // The loop uses an index, because this method runs in every frame and must not allocate an enumerator.
            for (var i = 0; i < node.Components.Count; i++)
            {
                var component = node.Components[i];
                if (component is T handler && component.IsActiveAndEnabled && condition?.Invoke(handler) != false)
                    return node;
            }
            node = node.Parent;
        }
        return null;
    }

    private static void NotifyHandlersOnNode<T>(Node? node, Action<T> notify)
    {
        foreach (var component in node?.Components.ToArray() ?? [])
            if (component is T handler && component is { IsDestroyed: false, Enabled: true })
                Log.RunAndLogErrors(() => notify(handler));
    }

    private sealed class PointerState
    {
        public readonly Queue<(PointerAction Action, Vector2 Value)> QueuedActions = [];
        public readonly List<QueuedTapOrKeyPress> QueuedTaps = [];
        public float DragThreshold = DefaultDragThreshold;
        public Vector2 Position,
            PressPosition,
            LastHoverPosition;
        public bool IsDown,
            IsBlocked,
            WasPressedThisFrame,
            HasTriedToStartDrag,
            HasPlayerActedWhileBlocked;
        public Node? HitNodeAtPress,
            PressedNode,
            ClickTarget,
            DraggedNode,
            SelectedNode,
            HoveredNode,
            OnlyNodeReceivingInput;
        public double LastInputTime,
            SystemUptimeAtLastInput = Device.SystemUptimeSeconds,
            NextHoverCheckTime,
            LastPerformedTapTime;
        public (Vector2 Position, double Time) LatestClick;

        /// <summary>
        /// The last pointer position, the node that takes clicks there, and the time until which this node is too new to be clicked.
        /// </summary>
        public (Vector2 Position, Node? Node, double NewUntil) TargetUnderPointer;
    }
}

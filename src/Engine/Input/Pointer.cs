namespace Engine;

public enum PointerAction
{
    Press,
    Move,
    Release,
    Wheel,

    /// <summary>The window has lost the pointer: nothing is clicked, and what was dragged goes back.</summary>
    Cancel,
}

/// <summary>The mouse or finger. A host queues what it does; each frame hands that to what lies on top.</summary>
public static partial class Pointer
{
    private const float DefaultDragThreshold = 22,
        MaxClickMovement = 40,
        MaxClickableScrollSpeed = 400,
        MinIdleSeconds = 60;

    private static readonly Queue<(PointerAction Action, Vector2 Value)> QueuedActions = [];
    private static readonly DrawOrder DrawOrder = new();
    private static Node? _hitNode,
        _pressedNode,
        _clickTarget,
        _draggedNode;
    private static Vector2 _pressPosition;
    private static bool _isDragDecided;
    private static double _lastInputTime,
        _lastInputUptime;

    /// <summary>How far a press must move to be a drag.</summary>
    public static float DragThreshold { get; set; } = DefaultDragThreshold;

    public static Vector2 Position { get; private set; }
    public static bool IsDown { get; private set; }

    /// <summary>True for the one frame, also while blocked.</summary>
    public static bool WasPressedThisFrame { get; private set; }

    /// <summary>When the player last did anything, also with a key, in the frame loop's real time; long ago, if nobody need have seen the game since.</summary>
    public static double LastInputTime
    {
        get => _lastInputTime;
        internal set => (_lastInputTime, _lastInputUptime) = (value, Device.SystemUptime);
    }

    /// <summary>For how long the player has done nothing. Sleep and a window that was put away count, and a clock that was set does not.</summary>
    public static double IdleSeconds => Device.SystemUptime - _lastInputUptime;

    /// <summary>She has just done something again, and no frame has heard of it yet.</summary>
    internal static bool HasInputAfterIdle =>
        (Keyboard.HasQueuedInput || QueuedActions.Any(static input => input.Action != PointerAction.Cancel))
        && IdleSeconds > MinIdleSeconds;

    public static bool IsDragging => _draggedNode is not null;

    /// <summary>The blocker above all: nothing new is pressed, clicked or dragged before it ends. A drag under way goes on to its end.</summary>
    public static bool IsBlocked { get; set; }

    public static Node? SelectedNode { get; private set; }

    public static void QueueAction(PointerAction action, Vector2 value) => QueuedActions.Enqueue((action, value));

    /// <param name="node">The new selection, or none.</param>
    /// <param name="hit">What the old one is told; the new selection unless given.</param>
    public static void SelectNode(Node? node, Node? hit = null)
    {
        if (node == SelectedNode)
            return;
        (var old, SelectedNode) = (SelectedNode, node);
        NotifyHandlers<IDeselectHandler>(old, handler => handler.OnDeselect(hit ?? node));
    }

    /// <summary>The topmost node that catches the pointer at a screen point, whether or not the blocker is on.</summary>
    public static Node? HitTest(Vector2 screen) => FindTopTarget(screen).Node;

    internal static void Update()
    {
        WasPressedThisFrame = false;
        if (SelectedNode is { IsDestroyed: true })
            SelectedNode = null;
        PerformNextQueuedTap();
        // Of two clicks in one frame the second waits for the next, when the first has been acted on.
        while (_lastClick.Time < Time.RealSeconds && QueuedActions.TryDequeue(out var input))
        {
            if (input.Action != PointerAction.Cancel)
                LastInputTime = Time.RealSeconds;
            if (input.Action == PointerAction.Wheel)
                TurnWheel(input.Value.Y);
            else if (input.Action == PointerAction.Cancel)
                CancelPress();
            else
                Move(input.Value);

            if (input.Action == PointerAction.Press && !IsDown)
                Press();
            else if (input.Action == PointerAction.Release && IsDown)
                Release();
        }
        UpdateHover();
    }

    /// <summary>A computer also wakes by itself, or for something else: nobody is here until she does something.</summary>
    internal static void ForgetLastInput() => _lastInputTime = double.NegativeInfinity;

    internal static void Reset()
    {
        QueuedActions.Clear();
        (LastInputTime, DragThreshold) = (0, DefaultDragThreshold);
        QueuedTaps.Clear();
        (_lastClick, _lastQueuedTapTime, _nextHoverCheck) = (default, 0, 0);
        _hitNode = _pressedNode = _clickTarget = _draggedNode = _exclusiveNode = SelectedNode = HoveredNode = null;
        IsDown = IsBlocked = WasPressedThisFrame = _isPlayerImpatient = false;
        Position = default;
        _aimedTarget = default;
    }

    private static void Press()
    {
        (IsDown, WasPressedThisFrame, _pressPosition, _isDragDecided) = (true, ExclusiveNode is null, Position, false);
        _hitNode = _pressedNode = _clickTarget = null;
        UpdateAimedTarget(HitTest(Position));
        if (IsGameBlocked || QueuedTaps.Count > 0)
            QueueTap();
        else
            PressTarget();
        if (HasTargetJustAppeared)
        {
            _clickTarget = null;
            ReleasePressedNode();
        }
    }

    private static void PressTarget()
    {
        var (hit, interactable) = FindTopTarget(Position);
        if (ExclusiveNode is null && SelectedNode is not null && hit?.IsSelfOrDescendantOf(SelectedNode) != true)
            SelectNode(node: null, hit);
        if (!interactable)
            return;
        (_hitNode, _pressedNode, _clickTarget) = (
            hit,
            FindNearestHandlerNode<IPressHandler>(hit),
            FindNearestHandlerNode<IClickHandler>(hit)
        );
        StopScrollViews(hit);
        NotifyHandlers<IPressHandler>(_pressedNode, handler => handler.OnPress(CreateEvent()));
    }

    /// <summary>A press stops what glides, also on a button. Nobody can have meant one that was flying past.</summary>
    private static void StopScrollViews(Node? hit)
    {
        for (
            var list = hit?.GetComponentInParents<ScrollView>();
            list is not null;
            list = list.Node.Parent?.GetComponentInParents<ScrollView>()
        )
        {
            if (list.Velocity.Length() > MaxClickableScrollSpeed)
                (_pressedNode, _clickTarget) = (null, null);
            list.StopMovement();
        }
    }

    private static void Move(Vector2 to)
    {
        var delta = to - Position;
        Position = to;
        if (IsDown && delta != Vector2.Zero)
            Drag(CreateEvent(delta));
    }

    private static void Drag(PointerEvent pointer)
    {
        // Whoever moves on has thought better of it, whether or not anybody takes the drag.
        if (_clickTarget is not null && Vector2.Distance(Position, _pressPosition) >= MathF.Max(MaxClickMovement, DragThreshold))
        {
            _clickTarget = null;
            if (_draggedNode is null)
                ReleasePressedNode();
        }
        if (!_isDragDecided && !IsGameBlocked && Vector2.Distance(Position, _pressPosition) >= DragThreshold)
        {
            _isDragDecided = true;
            _draggedNode = FindNearestHandlerNode<IDragHandler>(_hitNode, handler => handler.CanDrag(pointer));
            if (_draggedNode is null)
                return;
            _clickTarget = null;
            if (_pressedNode != _draggedNode)
                ReleasePressedNode();
            NotifyHandlers<IDragHandler>(_draggedNode, handler => handler.OnBeginDrag(pointer));
        }
        NotifyHandlers<IDragHandler>(_draggedNode, handler => handler.OnDrag(pointer));
    }

    private static void Release()
    {
        var (dragged, clicked) = (_draggedNode, _clickTarget);
        (IsDown, _draggedNode, _clickTarget, _nextHoverCheck) = (false, null, null, 0);
        // A swipe into the void is no tap.
        if (Vector2.Distance(Position, _pressPosition) >= DragThreshold)
            QueuedTaps.RemoveAll(tap => tap.KeyAction is null && tap.Position == _pressPosition);
        var isClick = !IsGameBlocked && clicked is not null && FindNearestHandlerNode<IClickHandler>(HitTest(Position)) == clicked;
        ReleasePressedNode();
        // What was hit is forgotten, or it would keep its whole scene in memory after that has gone.
        (var release, _hitNode) = (CreateEvent(), null);
        NotifyHandlers<IDragHandler>(dragged, handler => handler.OnEndDrag(release));
        if (!isClick)
            return;
        _lastClick = (Position, Time.RealSeconds);
        NotifyHandlers<IClickHandler>(clicked, handler => handler.OnClick(release));
    }

    private static void CancelPress()
    {
        QueuedTaps.Clear();
        if (!IsDown)
            return;
        (var dragged, IsDown, _draggedNode, _clickTarget) = (_draggedNode, false, null, null);
        ReleasePressedNode();
        (var end, _hitNode) = (CreateEvent(), null);
        NotifyHandlers<IDragHandler>(dragged, handler => handler.OnCancelDrag(end));
    }

    private static void TurnWheel(float notches)
    {
        if (!IsGameBlocked && FindTopTarget(Position) is (var hit, true))
            NotifyHandlers<IWheelHandler>(FindNearestHandlerNode<IWheelHandler>(hit, handler => handler.CanUseWheel), handler =>
                handler.OnWheel(notches)
            );
    }

    private static void ReleasePressedNode()
    {
        (var pressed, _pressedNode) = (_pressedNode, null);
        NotifyHandlers<IPressHandler>(pressed, handler => handler.OnRelease(CreateEvent()));
    }

    private static PointerEvent CreateEvent(Vector2 delta = default) => new(Position, delta, _pressPosition, _hitNode);

    private static (Node? Node, bool Interactable) FindTopTarget(Vector2 screen)
    {
        var entries = DrawOrder.CollectEntries(ExclusiveNode ?? Node.Root, forPointer: true);
        var top = IsOnScreen(screen) ? FindTopTarget(entries, Camera.ScreenToWorld(screen)) : FindTargetBesideScreen(entries, screen.Y);
        DrawOrder.Clear();
        return top;
    }

    private static (Node? Node, bool Interactable) FindTopTarget(ReadOnlySpan<DrawOrder.Entry> entries, Vector2 world)
    {
        for (var i = entries.Length - 1; i >= 0; i--)
            if (ContainsPoint(entries[i], world))
                return (entries[i].Node, entries[i].IsInteractable);
        return default;
    }

    private static bool ContainsPoint(in DrawOrder.Entry entry, Vector2 world)
    {
        var node = entry.Node;
        var inside =
            node.Size == Vector2.Zero
                ? node.GetComponent<OverlapTrigger>()?.Contains(world) == true
                : node.ContainsWorldPoint(world, node.HitPadding);
        for (var index = entry.ClipIndex; inside && index >= 0; )
        {
            (var clip, index) = DrawOrder.GetClip(index);
            inside = clip.VisibleArea.Contains(clip.Node.WorldToLocal(world));
        }
        return inside;
    }

    private static Node? FindNearestHandlerNode<T>(Node? node, Func<T, bool>? condition = null)
    {
        // By index: this also runs while nobody does anything, and then there is no garbage.
        for (; node.IsAlive(); node = node.Parent)
        for (var i = 0; i < node.Components.Count; i++)
            if (node.Components[i] is T handler && node.Components[i].IsRunning && condition?.Invoke(handler) != false)
                return node;
        return null;
    }

    private static void NotifyHandlers<T>(Node? node, Action<T> notify)
    {
        foreach (var component in node?.Components.ToArray() ?? [])
            if (component is T handler && component is { IsDestroyed: false, Enabled: true })
                Log.RunAndLogErrors(() => notify(handler));
    }
}

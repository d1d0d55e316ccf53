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
    private const float UsualDragThreshold = 22,
        SlipOfTheHand = 40,
        SpeedBeyondAim = 400,
        SecondsToDoze = 60;

    private static readonly Queue<(PointerAction Action, Vector2 Value)> Queued = [];
    private static readonly DrawOrder Order = new();
    private static Node? _hit,
        _pressed,
        _clicked,
        _dragged;
    private static Vector2 _pressPosition;
    private static bool _dragDecided;
    private static double _lastUsed,
        _usedAt;

    /// <summary>How far a press must move to be a drag.</summary>
    public static float DragThreshold { get; set; } = UsualDragThreshold;

    public static Vector2 Position { get; private set; }
    public static bool IsDown { get; private set; }

    /// <summary>True for the one frame, also while blocked.</summary>
    public static bool WentDown { get; private set; }

    /// <summary>When the player last did anything, also with a key, in the frame loop's real time; long ago, if nobody need have seen the game since.</summary>
    public static double LastUsed
    {
        get => _lastUsed;
        internal set => (_lastUsed, _usedAt) = (value, Device.SystemUptime);
    }

    /// <summary>For how long the player has done nothing. Sleep and a window that was put away count, and a clock that was set does not.</summary>
    public static double IdleSeconds => Device.SystemUptime - _usedAt;

    /// <summary>She has just done something again, and no frame has heard of it yet.</summary>
    internal static bool IsAwakened =>
        (Keyboard.IsQueued || Queued.Any(static input => input.Action != PointerAction.Cancel)) && IdleSeconds > SecondsToDoze;

    public static bool IsDragging => _dragged is not null;

    /// <summary>The blocker above all: nothing new is pressed, clicked or dragged before it ends. A drag under way goes on to its end.</summary>
    public static bool Blocked { get; set; }

    public static Node? Selected { get; private set; }

    public static void Queue(PointerAction action, Vector2 value) => Queued.Enqueue((action, value));

    /// <param name="node">The new selection, or none.</param>
    /// <param name="hit">What the old one is told; the new selection unless given.</param>
    public static void Select(Node? node, Node? hit = null)
    {
        if (node == Selected)
            return;
        (var old, Selected) = (Selected, node);
        Tell<IDeselectHandler>(old, handler => handler.OnDeselect(hit ?? node));
    }

    /// <summary>The topmost node that catches the pointer at a screen point, whether or not the blocker is on.</summary>
    public static Node? HitTest(Vector2 screen) => Top(screen).Node;

    internal static void Update()
    {
        WentDown = false;
        if (Selected is { IsDestroyed: true })
            Selected = null;
        DoKept();
        // Of two clicks in one frame the second waits for the next, when the first has been acted on.
        while (_lastClick.Time < Time.RealNow && Queued.TryDequeue(out var input))
        {
            if (input.Action != PointerAction.Cancel)
                LastUsed = Time.RealNow;
            if (input.Action == PointerAction.Wheel)
                Turn(input.Value.Y);
            else if (input.Action == PointerAction.Cancel)
                Cancel();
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
    internal static void AwaitUse() => _lastUsed = double.NegativeInfinity;

    internal static void Reset()
    {
        Queued.Clear();
        (LastUsed, DragThreshold) = (0, UsualDragThreshold);
        Kept.Clear();
        (_lastClick, _lastKeptDone, _nextLook) = (default, 0, 0);
        _hit = _pressed = _clicked = _dragged = _monopolist = Selected = Hovered = null;
        IsDown = Blocked = WentDown = _isUrged = false;
        Position = default;
        _aim = default;
    }

    private static void Press()
    {
        (IsDown, WentDown, _pressPosition, _dragDecided) = (true, Monopolist is null, Position, false);
        _hit = _pressed = _clicked = null;
        Aim(HitTest(Position));
        if (IsShut || Kept.Count > 0)
            Keep();
        else
            Touch();
        if (HasJustCome)
        {
            _clicked = null;
            LetGo();
        }
    }

    private static void Touch()
    {
        var (hit, interactable) = Top(Position);
        if (Monopolist is null && Selected is not null && hit?.IsWithin(Selected) != true)
            Select(node: null, hit);
        if (!interactable)
            return;
        (_hit, _pressed, _clicked) = (hit, Nearest<IPressHandler>(hit), Nearest<IClickHandler>(hit));
        CatchLists(hit);
        Tell<IPressHandler>(_pressed, handler => handler.OnPress(Event()));
    }

    /// <summary>A press stops what glides, also on a button. Nobody can have meant one that was flying past.</summary>
    private static void CatchLists(Node? hit)
    {
        for (var list = hit?.GetInParents<ScrollView>(); list is not null; list = list.Node.Parent?.GetInParents<ScrollView>())
        {
            if (list.Velocity.Length() > SpeedBeyondAim)
                (_pressed, _clicked) = (null, null);
            list.StopMovement();
        }
    }

    private static void Move(Vector2 to)
    {
        var delta = to - Position;
        Position = to;
        if (IsDown && delta != Vector2.Zero)
            Drag(Event(delta));
    }

    private static void Drag(PointerEvent pointer)
    {
        // Whoever moves on has thought better of it, whether or not anybody takes the drag.
        if (_clicked is not null && Vector2.Distance(Position, _pressPosition) >= MathF.Max(SlipOfTheHand, DragThreshold))
        {
            _clicked = null;
            if (_dragged is null)
                LetGo();
        }
        if (!_dragDecided && !IsShut && Vector2.Distance(Position, _pressPosition) >= DragThreshold)
        {
            _dragDecided = true;
            _dragged = Nearest<IDragHandler>(_hit, handler => handler.WantsDrag(pointer));
            if (_dragged is null)
                return;
            _clicked = null;
            if (_pressed != _dragged)
                LetGo();
            Tell<IDragHandler>(_dragged, handler => handler.OnBeginDrag(pointer));
        }
        Tell<IDragHandler>(_dragged, handler => handler.OnDrag(pointer));
    }

    private static void Release()
    {
        var (dragged, clicked) = (_dragged, _clicked);
        (IsDown, _dragged, _clicked, _nextLook) = (false, null, null, 0);
        // A swipe into the void is no tap.
        if (Vector2.Distance(Position, _pressPosition) >= DragThreshold)
            Kept.RemoveAll(tap => tap.Key is null && tap.Place == _pressPosition);
        var isClick = !IsShut && clicked is not null && Nearest<IClickHandler>(HitTest(Position)) == clicked;
        LetGo();
        // What was hit is forgotten, or it would keep its whole scene in memory after that has gone.
        (var release, _hit) = (Event(), null);
        Tell<IDragHandler>(dragged, handler => handler.OnEndDrag(release));
        if (!isClick)
            return;
        _lastClick = (Position, Time.RealNow);
        Tell<IClickHandler>(clicked, handler => handler.OnClick(release));
    }

    private static void Cancel()
    {
        Kept.Clear();
        if (!IsDown)
            return;
        (var dragged, IsDown, _dragged, _clicked) = (_dragged, false, null, null);
        LetGo();
        (var end, _hit) = (Event(), null);
        Tell<IDragHandler>(dragged, handler => handler.OnCancelDrag(end));
    }

    private static void Turn(float notches)
    {
        if (!IsShut && Top(Position) is (var hit, true))
            Tell<IWheelHandler>(Nearest<IWheelHandler>(hit, handler => handler.WantsWheel), handler => handler.OnWheel(notches));
    }

    private static void LetGo()
    {
        (var pressed, _pressed) = (_pressed, null);
        Tell<IPressHandler>(pressed, handler => handler.OnRelease(Event()));
    }

    private static PointerEvent Event(Vector2 delta = default) => new(Position, delta, _pressPosition, _hit);

    private static (Node? Node, bool Interactable) Top(Vector2 screen)
    {
        var entries = Order.Collect(Monopolist ?? Node.Root, forPointer: true);
        var top = IsOnSurface(screen) ? Top(entries, Camera.ToWorld(screen)) : Beside(entries, screen.Y);
        Order.Clear();
        return top;
    }

    private static (Node? Node, bool Interactable) Top(ReadOnlySpan<DrawOrder.Entry> entries, Vector2 world)
    {
        for (var i = entries.Length - 1; i >= 0; i--)
            if (Covers(entries[i], world))
                return (entries[i].Node, entries[i].Interactable);
        return default;
    }

    private static bool Covers(in DrawOrder.Entry entry, Vector2 world)
    {
        var node = entry.Node;
        var inside =
            node.Size == Vector2.Zero ? node.Get<OverlapTrigger>()?.Contains(world) == true : node.ContainsWorldPoint(world, node.HitPadding);
        for (var index = entry.Clip; inside && index >= 0; )
        {
            (var clip, index) = Order.ClipAt(index);
            inside = clip.Area.Contains(clip.Node.ToLocal(world));
        }
        return inside;
    }

    private static Node? Nearest<T>(Node? node, Func<T, bool>? agrees = null)
    {
        // By index: this also runs while nobody does anything, and then there is no garbage.
        for (; node.IsAlive(); node = node.Parent)
        for (var i = 0; i < node.Components.Count; i++)
            if (node.Components[i] is T handler && node.Components[i].IsRunning && agrees?.Invoke(handler) != false)
                return node;
        return null;
    }

    private static void Tell<T>(Node? node, Action<T> notice)
    {
        foreach (var component in node?.Components.ToArray() ?? [])
            if (component is T handler && component is { IsDestroyed: false, Enabled: true })
                Log.Guard(() => notice(handler));
    }
}

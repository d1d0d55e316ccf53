namespace Engine;

/// <summary>Lets the player scroll content that is larger than the node. Smaller content stays at the top left.</summary>
public class ScrollView : Component, IDragHandler, IWheelHandler
{
    private const float SpeedPerWheelNotch = 900,
        MinScrollSpeed = 8;
    private const float VelocitySmoothingRate = 15,
        OverscrollSpeedDecayRate = 30,
        OverscrollReturnRate = 12,
        OverscrollResistance = 0.55f;

    private Vector2 _dragStartPosition,
        _contentPositionAtDragStart,
        _previousContentPosition;

    /// <summary>The node that scrolls. By default, this is the first child.</summary>
    public Node Content
    {
        get => field ??= Node.Children[0];
        set;
    } = null!;

    public bool Horizontal { get; set; }
    public bool Vertical { get; set; } = true;

    /// <summary>True if the player can also scroll by dragging a button in the content.</summary>
    public bool CanScrollByDraggingButtons { get; set; } = true;

    /// <summary>The share of the scrolling speed that remains one second after a fling.</summary>
    public float SpeedShareLeftAfterOneSecond { get; set; } = 0.135f;

    /// <summary>How far the player can pull the content beyond its ends.</summary>
    public float MaxOverscroll { get; set; } = 300;

    /// <summary>Called when the mouse wheel is turned, instead of scrolling.</summary>
    public Action<float>? WheelActionInsteadOfScrolling { get; set; }

    public Vector2 Velocity { get; set; }
    public bool IsDragging { get; private set; }

    /// <summary>The largest possible <see cref="ScrollOffset"/>.</summary>
    public Vector2 MaxScrollOffset => Vector2.Max(Content.Size * Content.Scale - Node.Size, Vector2.Zero);

    /// <summary>How far the content has scrolled from the left and from the top.</summary>
    public Vector2 ScrollOffset
    {
        get
        {
            var corner = Content.Position + new Vector2(Content.Rect.Min.X, Content.Rect.Max.Y) * Content.Scale;
            return new Vector2(Node.Rect.Min.X - corner.X, corner.Y - Node.Rect.Max.Y);
        }
        set => Content.Position += (value - ScrollOffset) * new Vector2(-1, 1) * ScrollableAxes;
    }

    /// <summary>The horizontal scroll position, from 0 (left end) to 1 (right end).</summary>
    public float NormalizedHorizontalPosition
    {
        get => MaxScrollOffset.X > 0 ? ScrollOffset.X / MaxScrollOffset.X : 0;
        set => ScrollOffset = ScrollOffset.WithX(value * MaxScrollOffset.X);
    }

    /// <summary>The vertical scroll position, from 0 (lower end) to 1 (upper end).</summary>
    public float NormalizedVerticalPosition
    {
        get => MaxScrollOffset.Y > 0 ? 1 - ScrollOffset.Y / MaxScrollOffset.Y : 1;
        set => ScrollOffset = ScrollOffset.WithY((1 - value) * MaxScrollOffset.Y);
    }

    /// <summary>
    /// Raised when the content has moved, with <see cref="NormalizedHorizontalPosition"/> and <see cref="NormalizedVerticalPosition"/>.
    /// </summary>
    public event Action<Vector2>? Scrolled;
    public event Action<PointerEvent>? DragStarted,
        DragEnded;

    private Vector2 ScrollableAxes => new(Horizontal ? 1 : 0, Vertical ? 1 : 0);

    /// <summary>How far the content has moved beyond its ends.</summary>
    private Vector2 Overscroll =>
        (ScrollOffset - Vector2.Clamp(ScrollOffset, Vector2.Zero, MaxScrollOffset)) * new Vector2(-1, 1) * ScrollableAxes;

    public void StopMovement() => Velocity = Vector2.Zero;

    /// <summary>True if the middle of a node in the list is not clipped.</summary>
    public bool IsMiddleOfNodeVisible(Node node) =>
        Node.GetComponent<Clip>() is not { } clip || clip.VisibleArea.Contains(Node.WorldToLocal(node.WorldRect.Center));

    public virtual bool CanDrag(PointerEvent pointer)
    {
        var button = pointer.HitNode?.GetComponentInParents<Button>();
        var startsOnButton = button?.Node.IsSelfOrDescendantOf(Node) == true;
        if (startsOnButton && !CanScrollByDraggingButtons)
            return false;
        var distance = Vector2.Abs(pointer.Position - pointer.PressPosition);
        var scrollsInDirection = distance.X > distance.Y ? Horizontal : Vertical;
        return scrollsInDirection || Node.Parent?.GetComponentInParents<IDragHandler>() is null;
    }

    public virtual void OnBeginDrag(PointerEvent pointer)
    {
        IsDragging = true;
        _dragStartPosition = Node.WorldToLocal(Camera.ScreenToWorld(pointer.Position - pointer.Delta));
        _contentPositionAtDragStart = Content.Position;
        _previousContentPosition = Content.Position;
        DragStarted?.Invoke(pointer);
    }

    public virtual void OnDrag(PointerEvent pointer)
    {
        if (!IsDragging)
            return;
        Content.Position = _contentPositionAtDragStart + (Node.WorldToLocal(pointer.WorldPosition) - _dragStartPosition) * ScrollableAxes;
        var excess = Overscroll;
        Content.Position += new Vector2(GetDampedOverscroll(excess.X), GetDampedOverscroll(excess.Y)) - excess;
    }

    public virtual void OnEndDrag(PointerEvent pointer)
    {
        IsDragging = false;
        DragEnded?.Invoke(pointer);
    }

    bool IWheelHandler.CanScroll => (Vertical && MaxScrollOffset.Y > 0) || (Horizontal && MaxScrollOffset.X > 0);

    public virtual void OnWheel(float notches)
    {
        if (WheelActionInsteadOfScrolling is not null)
            WheelActionInsteadOfScrolling(notches);
        else
            Velocity += (Vertical ? -Vector2.UnitY : Vector2.UnitX) * notches * SpeedPerWheelNotch;
    }

    // Anchors the content at the start of the list, so that the content grows towards the end when items are added.
    protected override void OnCreate()
    {
        if (Node.ChildCount == 0)
            return;
        Content.AnchorMin = MoveToStart(Content.AnchorMin);
        Content.AnchorMax = MoveToStart(Content.AnchorMax);
        Content.Pivot = MoveToStart(Content.Pivot);
        ScrollOffset = Vector2.Zero;

        Vector2 MoveToStart(Vector2 shares) => new(Horizontal ? 0 : shares.X, Vertical ? 1 : shares.Y);
    }

    protected override void OnDisable()
    {
        IsDragging = false;
        Velocity = Vector2.Zero;
    }

    protected override void LateUpdate()
    {
        var seconds = Time.RealDeltaSeconds;
        if (seconds <= 0)
            return;
        if (IsDragging)
            Velocity = Vector2.Lerp(
                Velocity,
                (Content.Position - _previousContentPosition) / seconds,
                Maths.Clamp01(seconds * VelocitySmoothingRate)
            );
        else
            AdvanceScrollMovement(seconds);

        if (Content.Position == _previousContentPosition)
            return;
        _previousContentPosition = Content.Position;
        Scrolled?.Invoke(new Vector2(NormalizedHorizontalPosition, NormalizedVerticalPosition));
    }

    private float GetDampedOverscroll(float undampedOverscroll) =>
        MaxOverscroll <= 0
            ? 0
            : undampedOverscroll
                * MaxOverscroll
                * OverscrollResistance
                / (MaxOverscroll + MathF.Abs(undampedOverscroll) * OverscrollResistance);

    private void AdvanceScrollMovement(float seconds)
    {
        if (Velocity != Vector2.Zero)
            Content.Position += Velocity * ScrollableAxes * seconds;
        var excess = Overscroll;
        var isBeyondEnd = excess.LengthSquared() > 1e-4f;
        Velocity *= isBeyondEnd ? MathF.Exp(-OverscrollSpeedDecayRate * seconds) : MathF.Pow(SpeedShareLeftAfterOneSecond, seconds);
        if (Velocity.Length() < MinScrollSpeed)
            StopMovement();
        if (isBeyondEnd)
            ReturnFromOverscroll(excess, seconds);
    }

    private void ReturnFromOverscroll(Vector2 excess, float seconds)
    {
        var returnsAtOnce = MaxOverscroll <= 0 || excess.Length() < 0.5f;
        Content.Position -= returnsAtOnce ? excess : excess * (1 - MathF.Exp(-OverscrollReturnRate * seconds));
    }
}

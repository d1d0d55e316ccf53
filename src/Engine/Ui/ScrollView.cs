namespace Engine;

/// <summary>Lets a larger child be dragged, flung and wheeled behind the node's rectangle. Smaller content rests at the top left.</summary>
public class ScrollView : Component, IDragHandler, IWheelHandler
{
    private const float WheelSpeed = 900,
        RestSpeed = 8;

    private Vector2 _grip,
        _contentAtGrip,
        _lastPosition;

    /// <summary>The first child unless set.</summary>
    public Node Content
    {
        get => field ??= Node.Children[0];
        set;
    } = null!;

    public bool Horizontal { get; set; }
    public bool Vertical { get; set; } = true;

    /// <summary>Off, a drag that begins on a button leaves it to the button, as in a book whose pages hold some.</summary>
    public bool DragsFromButtons { get; set; } = true;

    /// <summary>The share of speed that is left after a second.</summary>
    public float Deceleration { get; set; } = 0.135f;

    /// <summary>How far it can be pulled beyond its ends; 0 stops hard.</summary>
    public float Overshoot { get; set; } = 300;

    /// <summary>Takes the notches in place of the list's own glide, as a pager does.</summary>
    public Action<float>? Wheeled { get; set; }

    public Vector2 Velocity { get; set; }
    public bool IsDragging { get; private set; }

    /// <summary>How far the content can move.</summary>
    public Vector2 Range => Vector2.Max(Content.Size * Content.Scale - Node.Size, Vector2.Zero);

    /// <summary>How far it has moved from the left and from the top.</summary>
    public Vector2 Offset
    {
        get
        {
            var corner = Content.Position + new Vector2(Content.Rect.Min.X, Content.Rect.Max.Y) * Content.Scale;
            return new Vector2(Node.Rect.Min.X - corner.X, corner.Y - Node.Rect.Max.Y);
        }
        set => Content.Position += (value - Offset) * new Vector2(-1, 1) * Axes;
    }

    /// <summary>0 at the left, 1 at the right.</summary>
    public float HorizontalPosition
    {
        get => Range.X > 0 ? Offset.X / Range.X : 0;
        set => Offset = Offset.WithX(value * Range.X);
    }

    /// <summary>1 at the top, 0 at the bottom.</summary>
    public float VerticalPosition
    {
        get => Range.Y > 0 ? 1 - Offset.Y / Range.Y : 1;
        set => Offset = Offset.WithY((1 - value) * Range.Y);
    }

    /// <summary>With the horizontal and the vertical position.</summary>
    public event Action<Vector2>? Changed;
    public event Action<PointerEvent>? DragBegan,
        DragEnded;

    private Vector2 Axes => new(Horizontal ? 1 : 0, Vertical ? 1 : 0);

    /// <summary>How far the content's position is from the nearest one within its ends.</summary>
    private Vector2 Excess => (Offset - Vector2.Clamp(Offset, Vector2.Zero, Range)) * new Vector2(-1, 1) * Axes;

    public void StopMovement() => Velocity = Vector2.Zero;

    /// <summary>True if the middle of a node in the list is not clipped.</summary>
    public bool IsMiddleVisible(Node node) => Node.Get<Clip>() is not { } clip || clip.Area.Contains(Node.ToLocal(node.WorldRect.Center));

    public virtual bool WantsDrag(PointerEvent pointer)
    {
        if (!DragsFromButtons && pointer.Hit?.GetInParents<Button>()?.Node.IsWithin(Node) == true)
            return false;
        var way = Vector2.Abs(pointer.Position - pointer.PressPosition);
        return (way.X > way.Y ? Horizontal : Vertical) || Node.Parent?.GetInParents<IDragHandler>() is null;
    }

    public virtual void OnBeginDrag(PointerEvent pointer)
    {
        (IsDragging, _grip, _contentAtGrip) = (true, Node.ToLocal(Camera.ToWorld(pointer.Position - pointer.Delta)), Content.Position);
        _lastPosition = Content.Position;
        DragBegan?.Invoke(pointer);
    }

    public virtual void OnDrag(PointerEvent pointer)
    {
        if (!IsDragging)
            return;
        Content.Position = _contentAtGrip + (Node.ToLocal(pointer.WorldPosition) - _grip) * Axes;
        var excess = Excess;
        Content.Position += new Vector2(Rubber(excess.X), Rubber(excess.Y)) - excess;
    }

    public virtual void OnEndDrag(PointerEvent pointer)
    {
        IsDragging = false;
        DragEnded?.Invoke(pointer);
    }

    bool IWheelHandler.WantsWheel => (Vertical && Range.Y > 0) || (Horizontal && Range.X > 0);

    public virtual void OnWheel(float notches)
    {
        if (Wheeled is not null)
            Wheeled(notches);
        else
            Velocity += (Vertical ? -Vector2.UnitY : Vector2.UnitX) * notches * WheelSpeed;
    }

    // Content that grows must grow away from where the list begins.
    protected override void OnCreate()
    {
        if (Node.ChildCount == 0)
            return;
        Vector2 AtStart(Vector2 shares) => new(Horizontal ? 0 : shares.X, Vertical ? 1 : shares.Y);
        (Content.AnchorMin, Content.AnchorMax, Content.Pivot) = (
            AtStart(Content.AnchorMin),
            AtStart(Content.AnchorMax),
            AtStart(Content.Pivot)
        );
        Offset = Vector2.Zero;
    }

    protected override void OnDisable() => (IsDragging, Velocity) = (false, Vector2.Zero);

    protected override void LateUpdate()
    {
        var seconds = Time.RealDelta;
        if (seconds <= 0)
            return;
        if (IsDragging)
            Velocity = Vector2.Lerp(Velocity, (Content.Position - _lastPosition) / seconds, Maths.Clamp01(seconds * 15));
        else
            Glide(seconds);

        if (Content.Position == _lastPosition)
            return;
        _lastPosition = Content.Position;
        Changed?.Invoke(new Vector2(HorizontalPosition, VerticalPosition));
    }

    private float Rubber(float excess) => Overshoot <= 0 ? 0 : excess * Overshoot * 0.55f / (Overshoot + MathF.Abs(excess) * 0.55f);

    private void Glide(float seconds)
    {
        if (Velocity != Vector2.Zero)
            Content.Position += Velocity * Axes * seconds;
        var excess = Excess;
        var outside = excess.LengthSquared() > 1e-4f;
        Velocity *= outside ? MathF.Exp(-30 * seconds) : MathF.Pow(Deceleration, seconds);
        if (Velocity.Length() < RestSpeed)
            StopMovement();
        if (outside)
            Content.Position -= Overshoot <= 0 || excess.Length() < 0.5f ? excess : excess * (1 - MathF.Exp(-12 * seconds));
    }
}

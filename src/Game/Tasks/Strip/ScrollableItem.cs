namespace RibbonRoom;

/// <summary>An element of the strip above the board: a task card, the rewards area or a feature's icon.</summary>
public abstract partial class ScrollableItem : BaseSubscriber, IFeatureIcon, IComparable<ScrollableItem>
{
    public const int OrderMultiplier = 100000;
    private const float GlideSeconds = 0.32f;

    public ScrollableItemType ScrollableItemType;

    /// <summary>All that is seen of the element. It trails behind when the element's place in the row jumps.</summary>
    public Node? Body;

    private Vector2 _defaultSize;

    /// <summary>The feature whose icon this is, if it is one's.</summary>
    public IFeatureHandler? Feature { get; set; }

    /// <summary>False while the element takes no room.</summary>
    public bool IsVisible { get; private set; } = true;

    /// <summary>The rank of the element's kind.</summary>
    public int Order { get; set; }

    /// <summary>The rank within its kind.</summary>
    public int InternalOrder { get; set; }

    /// <summary>Its place among equals: who came first stands first.</summary>
    public int Arrival { get; set; }

    public int ListOrder() => InternalOrder + Order * OrderMultiplier;

    public int CompareTo(ScrollableItem? other) => other == null ? 1 : ListOrder().CompareTo(other.ListOrder());

    public void SetOrder(int order, int internalOrder) => (Order, InternalOrder) = (order, internalOrder);

    public void SetZeroSize() => (IsVisible, Node.SizeDelta) = (false, Vector2.Zero);

    public void SetDefaultSize() => (IsVisible, Node.SizeDelta) = (true, _defaultSize);

    /// <summary>Called just before the strip destroys the element.</summary>
    public virtual void CloseItem() { }

    internal void GlideFrom(Vector2 oldWorldPosition, AnimationLoop? slide)
    {
        float jump = Node.ToLocal(oldWorldPosition).X;
        if (Body == null || MathF.Abs(jump) < 1)
            return;
        Body.KillTweens();
        Body.AnchoredPosition += new Vector2(jump, 0);
        if (slide == null)
            Body.MoveAnchored(Vector2.Zero, GlideSeconds).With(Ease.OutCubic);
        else
            slide.StartAnim(Body);
    }

    protected override void OnCreate()
    {
        base.OnCreate();
        _defaultSize = Node.SizeDelta;
    }

    protected override void OnDestroy()
    {
        EventBus<BoardEvent.ScrollableItemDestroy>.Raise(new(this));
        base.OnDestroy();
    }
}

/// <summary>A strip element that hides when the board is left and comes back with it.</summary>
public interface IPerformCameraChangeAnimation
{
    void PerformCameraChangeAnimation(bool appear);
}

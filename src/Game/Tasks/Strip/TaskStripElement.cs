namespace RibbonRoom;

/// <summary>An element of the strip above the board: a task card, the rewards area or a feature's icon.</summary>
public abstract partial class TaskStripElement : GameComponent, IFeatureIcon, IComparable<TaskStripElement>
{
    public const int TypeOrderMultiplier = 100000;
    private const float SlideSeconds = 0.32f;

    public TaskStripElementType ElementType;

    /// <summary>All that is seen of the element. It trails behind when the element's place in the row jumps.</summary>
    public Node? Body;

    private Vector2 _defaultSize;

    /// <summary>The feature whose icon this is, if it is one's.</summary>
    public IFeatureHandler? Feature { get; set; }

    /// <summary>False while the element takes no room.</summary>
    public bool TakesSpace { get; private set; } = true;

    /// <summary>The rank of the element's kind.</summary>
    public int Order { get; set; }

    /// <summary>The rank within its kind.</summary>
    public int OrderWithinType { get; set; }

    /// <summary>Its place among equals: who came first stands first.</summary>
    public int ArrivalNumber { get; set; }

    public int GetSortOrder() => OrderWithinType + Order * TypeOrderMultiplier;

    public int CompareTo(TaskStripElement? other) => other == null ? 1 : GetSortOrder().CompareTo(other.GetSortOrder());

    public void SetOrder(int order, int orderWithinType)
    {
        Order = order;
        OrderWithinType = orderWithinType;
    }

    public void CollapseSize()
    {
        TakesSpace = false;
        Node.SizeDelta = Vector2.Zero;
    }

    public void RestoreDefaultSize()
    {
        TakesSpace = true;
        Node.SizeDelta = _defaultSize;
    }

    /// <summary>Called just before the strip destroys the element.</summary>
    public virtual void OnRemoving() { }

    internal void SlideFromOldPosition(Vector2 oldWorldPosition, AnimationLoop? slide)
    {
        float jump = Node.WorldToLocal(oldWorldPosition).X;
        if (Body == null || MathF.Abs(jump) < 1)
            return;
        Body.KillTweens();
        Body.AnchoredPosition += new Vector2(jump, 0);
        if (slide == null)
            Body.MoveAnchored(Vector2.Zero, SlideSeconds).SetEase(Ease.OutCubic);
        else
            slide.StartAnimation(Body);
    }

    protected override void OnCreate()
    {
        base.OnCreate();
        _defaultSize = Node.SizeDelta;
    }

    protected override void OnDestroy()
    {
        EventBus<BoardEvents.TaskStripElementDestroyed>.Raise(new(this));
        base.OnDestroy();
    }
}

/// <summary>A strip element that hides when the board is left and comes back with it.</summary>
public interface ICameraChangeAnimated
{
    void PlayCameraChangeAnimation(bool isAppearing);
}

namespace RibbonRoom;

/// <summary>
/// An item as the player's fingers know it, on whichever board it lies: it is dragged, merged, pressed and hinted at in the same way. What a
/// board makes of it is asked of <see cref="BoardControllerBase"/>.
/// </summary>
public abstract partial class ItemControllerBase : BaseSubscriber, IEventReceiver<DebugEvent.ShowDebugLayers>
{
    public ItemControllerItemIcon ItemIcon = null!;
    public Picture LiftShadow = null!;

    private Group _touch = null!;
    private OverlapTrigger _dropPoint = null!;

    public AnimationController AnimationController { get; private set; } = null!;
    public DraggableItem Movable { get; private set; } = null!;
    public ItemParticleController ItemParticleController { get; private set; } = null!;

    public abstract ItemRuntimeDataBase ItemRuntimeData { get; }
    public abstract ItemEntityBase Entity { get; }
    public abstract BoardControllerBase Board { get; }

    public BoardItemData Data => ItemRuntimeData.BoardItemData;
    public Node IconTransform => ItemIcon.Node;

    /// <summary>False while the object sleeps in the pool.</summary>
    public bool IsOnBoard => IsBound && this.IsAlive();

    /// <summary>The scale at which the picture rests.</summary>
    public virtual float RestScale => Entity.IsJelly ? Board.ItemJellyScale : Board.ItemDefaultScale;

    /// <summary>It stands for a saved item.</summary>
    protected bool IsBound { get; set; }

    /// <summary>Objects are pooled: a late callback asks whether this one is still the item it was started for.</summary>
    public bool Holds(ItemRuntimeDataBase data) => IsOnBoard && ItemRuntimeData == data;

    public abstract CellControllerBase GetCell();

    public void SetScale(float scale) => Node.Scale = new Vector2(scale);

    public bool CanClickAnimation() => !Entity.IsBoxed;

    public bool IsColliderEnabled() => _touch.BlocksPointer;

    /// <summary>Switched off, the pointer goes through the item to whatever it is flying over.</summary>
    public void SetColliderState(bool enabled) => _touch.BlocksPointer = enabled;

    public bool IsSpawner() => Data is BoardItemSpawnerData or BoardItemChestSpawner or BoardItemPerishableSpawner;

    public void ThrowWarning(ItemController.WarningType warningType) =>
        Board.WarningTextFactory.ThrowWarningBoard(warningType, Node.WorldPosition);

    /// <summary>Not every board's spawners cost energy.</summary>
    public virtual void SetSpawnerEnergyParticle(bool enable) { }

    protected override void OnCreate()
    {
        Movable = Node.Get<DraggableItem>()!;
        AnimationController = Node.Get<AnimationController>()!;
        _touch = Node.Get<Group>()!;
        _dropPoint = Node.Get<OverlapTrigger>()!;
        _dropPoint.Enabled = false;
        ItemParticleController = new ItemParticleController(this);
        base.OnCreate();
    }

    protected override void OnDestroy()
    {
        IsBound = false;
        KillTweens();
        base.OnDestroy();
    }
}

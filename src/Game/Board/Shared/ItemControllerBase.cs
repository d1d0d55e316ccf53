namespace RibbonRoom;

/// <summary>
/// An item as the player's fingers know it, on whichever board it lies: it is dragged, merged, pressed and hinted at in the same way. What a
/// board makes of it is asked of <see cref="BoardControllerBase"/>.
/// </summary>
public abstract partial class ItemControllerBase : GameComponent, IEventReceiver<DebugEvents.DebugLayersToggled>
{
    public ItemIconView ItemIcon = null!;
    public Picture LiftShadow = null!;

    private Group _pointerGroup = null!;
    private OverlapTrigger _overlapTrigger = null!;

    public AnimationController AnimationController { get; private set; } = null!;
    public DraggableItem DraggableItem { get; private set; } = null!;
    public ItemParticleController ItemParticleController { get; private set; } = null!;

    public abstract ItemRuntimeDataBase ItemRuntimeData { get; }
    public abstract ItemEntityBase Entity { get; }
    public abstract BoardControllerBase Board { get; }

    public BoardItemData Data => ItemRuntimeData.BoardItemData;
    public Node IconNode => ItemIcon.Node;

    /// <summary>False while the object sleeps in the pool.</summary>
    public bool IsOnBoard => HasSavedItem && this.IsAlive();

    /// <summary>The scale at which the picture rests.</summary>
    public virtual float DefaultScale => Entity.IsJelly ? Board.ItemJellyScale : Board.ItemDefaultScale;

    /// <summary>It stands for a saved item.</summary>
    protected bool HasSavedItem { get; set; }

    /// <summary>Objects are pooled: a late callback asks whether this one is still the item it was started for.</summary>
    public bool IsSameItem(ItemRuntimeDataBase data) => IsOnBoard && ItemRuntimeData == data;

    public abstract CellControllerBase GetCell();

    public void SetScale(float scale) => Node.Scale = new Vector2(scale);

    public bool HasClickAnimation() => !Entity.IsBoxed;

    public bool IsPointerEnabled() => _pointerGroup.BlocksPointer;

    /// <summary>Switched off, the pointer goes through the item to whatever it is flying over.</summary>
    public void SetPointerEnabled(bool isEnabled) => _pointerGroup.BlocksPointer = isEnabled;

    public bool IsSpawner() => Data is BoardItemSpawnerData or BoardItemChestSpawner or BoardItemPerishableSpawner;

    public void ShowWarning(ItemController.WarningType warningType) =>
        Board.WarningTextFactory.ShowBoardWarning(warningType, Node.WorldPosition);

    /// <summary>Not every board's spawners cost energy.</summary>
    public virtual void SetSpawnerEnergyParticleShown(bool isShown) { }

    protected override void OnCreate()
    {
        DraggableItem = Node.GetComponent<DraggableItem>()!;
        AnimationController = Node.GetComponent<AnimationController>()!;
        _pointerGroup = Node.GetComponent<Group>()!;
        _overlapTrigger = Node.GetComponent<OverlapTrigger>()!;
        _overlapTrigger.Enabled = false;
        ItemParticleController = new ItemParticleController(this);
        base.OnCreate();
    }

    protected override void OnDestroy()
    {
        HasSavedItem = false;
        KillTweens();
        base.OnDestroy();
    }
}

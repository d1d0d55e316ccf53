namespace RibbonRoom;

/// <summary>
/// An item on any board, with the actions that all boards share: dragging, merging, clicks and hints. Changes to the board itself are made
/// by <see cref="BoardControllerBase"/>.
/// </summary>
public abstract partial class ItemControllerBase : GameComponent, IEventReceiver<DebugEvents.DebugOverlayToggled>
{
    public ItemIconView ItemIcon = null!;
    public Picture LiftedItemShadow = null!;

    private Group _pointerBlockingGroup = null!;
    private OverlapTrigger _overlapTrigger = null!;

    protected ItemControllerBase() => Parts = new(this);

    public ItemViewParts Parts { get; }
    public RunningAnimations RunningAnimations { get; private set; } = null!;
    public ItemPointerInput PointerInput { get; private set; } = null!;
    public ItemEffectsController ItemEffectsController { get; private set; } = null!;

    public abstract ItemRuntimeDataBase ItemRuntimeData { get; }
    public abstract ItemEntityBase Entity { get; }
    public abstract BoardControllerBase Board { get; }

    public BoardItemData Data => ItemRuntimeData.BoardItemData;
    public Node IconNode => ItemIcon.Node;

    /// <summary>False while the object is in the pool.</summary>
    public bool IsOnBoard => IsInitialized && this.IsAlive();

    /// <summary>The normal scale of the picture when it is not animated.</summary>
    public virtual float DefaultScale => Entity.IsJelly ? Board.ScaleOfItemInJelly : Board.DefaultItemScale;

    protected bool IsInitialized { get; set; }

    /// <summary>
    /// Returns true if this object still represents the given item. Callbacks must check this, because objects are reused.
    /// </summary>
    public bool IsStillSameItem(ItemRuntimeDataBase data) => IsOnBoard && ItemRuntimeData == data;

    public abstract CellControllerBase GetCell();

    public void SetScale(float scale) => Node.Scale = new Vector2(scale);

    public bool CanPlayClickAnimation() => !Entity.IsBoxed;

    public bool IsPointerEnabled() => _pointerBlockingGroup.BlocksPointer;

    /// <summary>If the item receives no pointer input, the input goes to the objects below it.</summary>
    public void SetPointerEnabled(bool isEnabled) => _pointerBlockingGroup.BlocksPointer = isEnabled;

    public bool IsSpawner() => Data is RechargingSpawnerBoardItem or ChestBoardItem or PerishableSpawnerBoardItem;

    public void ShowWarning(BoardWarningType warningType) => Board.WarningTextPresenter.ShowWarningOfType(warningType, Node.WorldPosition);

    protected override void OnCreate()
    {
        PointerInput = Node.GetComponent<ItemPointerInput>()!;
        RunningAnimations = Node.GetComponent<RunningAnimations>()!;
        _pointerBlockingGroup = Node.GetComponent<Group>()!;
        _overlapTrigger = Node.GetComponent<OverlapTrigger>()!;
        _overlapTrigger.Enabled = false;
        ItemEffectsController = new ItemEffectsController(this);
        base.OnCreate();
    }

    protected override void OnDestroy()
    {
        IsInitialized = false;
        KillTweens();
        base.OnDestroy();
    }
}

namespace VevazAzovaz.Board;

/// <summary>One item on a board. It decides and animates; every change of the board is asked of the board by an event.</summary>
public partial class ItemController : BaseSubscriber, IItemController, ITutorialSetSorting
{
    public Node SpawnerItemsParent = null!;
    public ItemControllerItemIcon ItemIcon = null!;
    public Picture LiftShadow = null!;

    private Group _touch = null!;
    private Trigger _dropPoint = null!;
    private bool _initialized;

    public AnimationController AnimationController { get; private set; } = null!;
    public Movable Movable { get; private set; } = null!;
    public ItemParticleController ItemParticleController { get; private set; } = null!;
    public ItemRuntimeData ItemRuntimeData { get; private set; } = new();
    public BoardController Board { get; private set; } = null!;

    public ItemEntity Entity => ItemRuntimeData.ItemEntity;
    public BoardItemData Data => ItemRuntimeData.BoardItemData;
    public Node IconTransform => ItemIcon.Node;
    public IItemRuntimeData GetRuntimeData => ItemRuntimeData;

    /// <summary>False while the object sleeps in the pool.</summary>
    public bool IsOnBoard => _initialized && this.IsAlive();

    /// <summary>The scale at which the picture rests.</summary>
    public float RestScale =>
        Entity.IsJelly ? Board.BoardData.ItemJellyScale.X
        : Entity.IsBubbled ? ItemControllerBubble.ItemBubbleFormScale
        : Board.BoardData.ItemDefaultScale.X;

    /// <summary>The item's kind with an archived set mapped back to the set that defines it.</summary>
    private ItemInfo Kind => Entity.ToItemInfo(true);

    /// <summary>Objects are pooled: a late callback asks whether this one is still the item it was started for.</summary>
    public bool Holds(ItemRuntimeData data) => IsOnBoard && ItemRuntimeData == data;

    public BoardPosition GetPosition() => Board.GetPosition(Entity.BoardIndex)!;

    public CellController GetCell() => GetPosition().Cell;

    public void SetScale(float scale) => Node.Scale = new Vector2(scale);

    public bool CanClickAnimation() => !Entity.IsBoxed;

    public bool IsColliderEnabled() => _touch.BlocksPointer;

    /// <summary>Switched off, the pointer goes through the item to whatever it is flying over.</summary>
    public void SetColliderState(bool enabled) => _touch.BlocksPointer = enabled;

    public bool IsGoal(ItemEntity entity) =>
        Data is BoardItemProgressive
        && ItemRuntimeData.CurrentGoal is { } goal
        && goal.SetID == ItemChainManager.GetSetIDFromArchivedID(entity.SetID)
        && goal.Level == entity.Level;

    public bool IsSpawner() => Data is BoardItemSpawnerData or BoardItemChestSpawner or BoardItemPerishableSpawner;

    public bool IsSpawnerParticleAvailable() => IsSpawner();

    public bool IsSpawnerPart() => Data.IsSpawnerPart();

    public bool IsItemSpawnerOrCollectable() => IsSpawner() || Data is BoardItemCollectable;

    public void ThrowWarning(WarningType warningType) => Board.WarningTextFactory.ThrowWarningBoard(warningType, Node.WorldPosition);

    protected override void OnCreate()
    {
        Movable = Node.Get<Movable>()!;
        AnimationController = Node.Get<AnimationController>()!;
        _touch = Node.Get<Group>()!;
        _dropPoint = Node.Get<Trigger>()!;
        _dropPoint.Enabled = false;
        ItemParticleController = new ItemParticleController(this);
        base.OnCreate();
    }

    protected override void OnDestroy()
    {
        _initialized = false;
        DOKill();
        base.OnDestroy();
    }
}

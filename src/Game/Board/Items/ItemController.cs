namespace RibbonRoom;

/// <summary>An item on the main board or an event board. Changes of the board are made by <see cref="BoardController"/>.</summary>
public partial class ItemController
    : ItemControllerBase,
        IEventReceiver<ScreenEvents.PauseBubbleCountdowns>,
        IEventReceiver<ScreenEvents.ResumeBubbleCountdowns>,
        IEventReceiver<ScreenEvents.BoardScreenOpening>
{
    public Node SpawnerIndicatorsParent = null!;
    public AnimationPreset StoreInInventoryAnimation = null!;

    private ItemRuntimeData _runtimeData = new();
    private BoardController _board = null!;

    public ItemController()
    {
        Charging = new(this);
        Bubble = new(this);
        SpawnerTaps = new(this);
    }

    public ItemCharging Charging { get; }
    public ItemBubble Bubble { get; }
    public SpawnerTaps SpawnerTaps { get; }
    public override ItemRuntimeData ItemRuntimeData => _runtimeData;
    public override ItemEntity Entity => _runtimeData.ItemEntity;
    public override BoardController Board => _board;

    public override float DefaultScale =>
        Entity is { IsJelly: false, IsBubbled: true } ? ItemBubbleView.ItemScaleInBubble : base.DefaultScale;

    private UserEntity User => Board.PlayerSave.User;

    /// <summary>The item's level and set id, or the original set's id if the set is archived.</summary>
    private ItemInfo ItemInfoBeforeArchiving => Entity.ToItemInfo().ToOriginalOfArchivedItem();

    public BoardPosition GetBoardPosition() => Board.Grid.GetBoardPosition(Entity.BoardIndex)!;

    public override CellController GetCell() => GetBoardPosition().Cell;

    public bool IsMachineThatWantsItem(ItemEntity entity) => Data is MachineBoardItem machine && machine.IsItemWanted(Entity, entity);

    public bool BelongsToSpawnerItemSet() => Data.BelongsToSpawnerItemSet();

    public bool IsSpawnerOrCurrencyItem() => IsSpawner() || Data is CollectableBoardItem;

    public void OnEvent(ScreenEvents.PauseBubbleCountdowns e) => Bubble.PauseCountdown();

    public void OnEvent(ScreenEvents.ResumeBubbleCountdowns e) => Bubble.ResumeCountdown(e.PauseMilliseconds);

    public void OnEvent(ScreenEvents.BoardScreenOpening e)
    {
        // Pooled objects receive events, too.
        if (IsOnBoard)
            ResetDragStatus();
    }

    protected override ItemDrag CreateDrag(OverlapTrigger overlapTrigger) => new BoardItemDrag(this, overlapTrigger);

    protected override void UpdateWhilePlaying()
    {
        if (!IsOnBoard || Entity.IsInJellyOrBox() || ItemRuntimeData.SpawnLock)
            return;
        if (Entity.IsBubbled)
            Bubble.PopIfExpired();
        else
            Charging.UpdateCharging();
    }
}

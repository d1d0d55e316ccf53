/*
 * Ties together the parts of a board item: its runtime data, its board, and helpers for charging,
 * bubble, box, jelly and spawner taps. Most questions about the item are answered from the runtime
 * data, through which Entity is read as well. Input arrives as taps and screen events, and
 * UpdateWhilePlaying hands each update to either the bubble or the charging. Event handlers that
 * act on the board check IsOnBoard first, since a pooled item can still receive events.
 */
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
    public AnimationPreset SoldItemDisappearAnimation = null!;
    public DoMove MoveIntoMachineAnimation = null!;
    public AnimationPreset FlightToTaskCardAnimation = null!;
    public AnimationPreset ScaleAnimationDuringFlightToTaskCard = null!;

    /// <summary>
    /// Entity is read through this object, so replacing it also changes which item the controller
    /// stands for.
    /// </summary>
    private ItemRuntimeData _runtimeData = new();
    private BoardController _board = null!;

    public ItemCharging Charging { get; private set; } = null!;
    public ItemBubble Bubble { get; private set; } = null!;
    public ItemBox Box { get; private set; } = null!;
    public ItemJelly Jelly { get; private set; } = null!;
    public SpawnerTaps SpawnerTaps { get; private set; } = null!;
    public override ItemRuntimeData ItemRuntimeData => _runtimeData;
    public override ItemEntity Entity => _runtimeData.ItemEntity;
    public override BoardController Board => _board;

    /// <summary>
    /// The smaller or larger bubble scale applies only without jelly; an item with both jelly and
    /// bubble keeps the base scale.
    /// </summary>
    public override float DefaultScale =>
        Entity is { IsJelly: false, IsBubbled: true } ? ItemBubbleView.ItemScaleInBubble : base.DefaultScale;

    /// <summary>
    /// Created anew on each access, so it must not hold state of its own. What has to last, such as
    /// the wanted item, is kept in the runtime data.
    /// </summary>
    public MachineProgress MachineProgress => new(_runtimeData, Parts, Board.BoardData);

    /// <summary>The item's level and set id, or the original set's id if the set is archived.</summary>
    public ItemInfo ItemInfoBeforeArchiving => Entity.ToItemInfo().ToOriginalOfArchivedItem();

    /// <summary>
    /// Expects the item's index to lie on the grid. GetCell builds on this and fails if no position
    /// is found, so call both for items that are on the board.
    /// </summary>
    public BoardPosition GetBoardPosition() => Board.Grid.GetBoardPosition(Entity.BoardIndex)!;

    public override CellController GetCell() => GetBoardPosition().Cell;

    /// <summary>
    /// This item is the machine and the argument is the item offered to it. False if this item is
    /// not a machine.
    /// </summary>
    public bool IsMachineThatWantsItem(ItemEntity entity) => Data is MachineBoardItem machine && machine.IsItemWanted(Entity, entity);

    public bool IsSellable()
    {
        // Without an item collection no item counts as undiscovered, because null == true is
        // false.
        SellingRules rules = new(Board, Board.SavedBoard, Board.Session.Features, isUndiscovered: item =>
            Board.Session.ItemCollection?.IsUndiscovered(item) == true
        );
        return rules.IsSellable(Data, Entity, ItemRuntimeData.SellPrice);
    }

    public void UpdateSpawnerIndicators() =>
        new SpawnerIndicators(Parts, ItemEffectsController, SpawnerIndicatorsParent).Update(_runtimeData);

    public void ShowAsOpenedChest()
    {
        // Such a chest keeps its normal icon when opened, so the icon must not be hidden and no
        // rays are shown.
        if (Data is ChestBoardItem { UseDefaultSpriteForOpenedState: true })
            return;
        ItemIcon.SetShown(false);
        Parts.ShowOnIcon<ItemOpenedChestRaysView>();
    }

    public override void OnTapped(bool isUnlocked)
    {
        if (isUnlocked)
            EventBus<ItemClicked>.Raise(new(this));
        else
            EventBus<LockedItemClicked>.Raise(new(this));
    }

    public override void RespondToClick()
    {
        base.RespondToClick();
        // Can be called for any item, since it does nothing unless a wanted item has been stored
        // for a machine.
        MachineProgress.ShowWantedItem();
    }

    public override void OnEvent(ScreenEvents.BoardInteractivityChanged e)
    {
        // The particle is only hidden here; the handler does not show it again when the board
        // becomes interactive.
        if (IsOnBoard && !e.IsInteractive)
            ItemEffectsController.HideSpawnerParticle();
    }

    public void OnEvent(ScreenEvents.PauseBubbleCountdowns e) => ItemRuntimeData.BubbleCountdown.Pause();

    // IsOnBoard is checked because pooled objects receive events, too.
    public void OnEvent(ScreenEvents.ResumeBubbleCountdowns e)
    {
        if (IsOnBoard)
            Bubble.ResumeCountdown(e.PauseMilliseconds);
    }

    public void OnEvent(ScreenEvents.BoardScreenOpening e)
    {
        if (IsOnBoard)
            ResetDragStatus();
    }

    protected override ItemSorting CreateSorting() => new BoardItemSorting(this);

    protected override ItemDrag CreateDrag(OverlapTrigger overlapTrigger) => new BoardItemDrag(this, overlapTrigger);

    protected override void UpdateWhilePlaying()
    {
        // Neither the bubble nor the charging advances while the item is off the board, in jelly
        // or a box, or away from its cell.
        if (!IsOnBoard || Entity.IsInJellyOrBox() || Locks.IsAwayFromCell)
            return;
        // A bubbled item does not charge until its bubble is gone.
        if (Entity.IsBubbled)
            Bubble.PopIfExpired();
        else
            Charging.UpdateCharging();
    }
}

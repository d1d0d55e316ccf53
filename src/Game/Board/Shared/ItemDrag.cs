namespace RibbonRoom;

/// <summary>Moves an item with the pointer, and merges it, swaps it or puts it on another cell when it is dropped.</summary>
public class ItemDrag(ItemControllerBase item, OverlapTrigger overlapTrigger)
{
    private IDisposable? _dragLock;

    /// <summary>
    /// True for spawners that the player taps. Such a spawner only moves if it is dropped closer to another cell than to its own.
    /// </summary>
    private bool MustBeDraggedFarToMove => item.Data is TapSpawnerBoardItem or ChestBoardItem or PerishableSpawnerBoardItem;

    private BoardControllerBase Board => item.Board;

    /// <summary>The active step of the tutorial, which can limit where the item can be dropped.</summary>
    protected virtual TutorialStepBase? TutorialStep => null;

    public void Start()
    {
        Log.RunAndLogErrors(item.Animations.FinishAll);
        Log.RunAndLogErrors(() => Board.OnItemDragStarted(item));
        _dragLock?.Dispose();
        _dragLock = item.Locks.Lock(ItemLockReason.Drag);
        overlapTrigger.Enabled = true;
        var cell = item.GetCell();
        item.Sorting.Update(moveToFront: true);
        item.Animations.Lift();
        item.ItemRuntimeData.CellWorldPosition = cell.Node.WorldPosition;
        Board.SelectItemWithoutFrame(item);
    }

    public void Update()
    {
        Board.OnItemDragged(item);
        overlapTrigger.CheckOverlapsNow();
        UpdateDropHighlights();
    }

    public void Drop()
    {
        // The item may have left the board during the drag, for example if its bubble has expired.
        if (!item.Locks.IsDragged)
            return;
        var isDropped = false;
        Log.RunAndLogErrors(CleanUp);
        Log.RunAndLogErrors(item.Animations.LowerAfterDrop);
        Log.RunAndLogErrors(() => isDropped = TryDrop());
        if (!isDropped)
            Board.ReturnItemToCell(item);
    }

    /// <summary>Ends the drag and returns the item to its cell.</summary>
    public void Cancel()
    {
        item.PointerInput.SetDragStatus(ItemPointerInput.DragStatus.DEFAULT);
        CleanUp();
        Board.ReturnItemToCell(item);
    }

    public void CleanUp()
    {
        _dragLock?.Dispose();

        // A disabled trigger clears its list of touched components only in the next physics step, so the drop can still use the list.
        overlapTrigger.Enabled = false;
        Board.HighlightDropTarget(null);
        Board.HighlightMergePartner(null);
        Board.OnItemDragStopped(item);
    }

    /// <summary>True if dropping the item on the target would merge them or charge a machine.</summary>
    public bool CanMergeIntoOrCharge(ItemControllerBase target) => GetMergeOutcome(target) is MergeOutcome.Merge or MergeOutcome.Charge;

    /// <summary>Returns what happens if this item is dropped on the target now.</summary>
    public MergeOutcome GetMergeOutcome(ItemControllerBase target)
    {
        if (item == target || !item.IsOnBoard || !target.IsOnBoard || item.IsMergingPrevented() || target.IsMergingPrevented())
            return MergeOutcome.Refused;
        if (TutorialStep is { CanChargeMachines: false } && MergeRules.IsChargeForMachine(item.Data, target.Data))
            return MergeOutcome.Refused;
        var outcome = MergeRules.GetMergeOutcome(new(item.Data, item.Entity), new(target.Data, target.Entity));
        var isMergedItemMissing = outcome == MergeOutcome.Merge && Board.GetMergedItemData(target) == null;
        return isMergedItemMissing ? MergeOutcome.Refused : outcome;
    }

    /// <summary>Highlights what the item would be dropped on now: an item to merge with or, if there is none, a cell.</summary>
    protected virtual void UpdateDropHighlights()
    {
        var hasMergePartner = TryHighlightMergePartner();
        Board.HighlightDropTarget(hasMergePartner ? null : FindCellUnderItem());
    }

    /// <summary>
    /// Drops the item: merges it with another item, swaps it with another item or moves it to a cell. Returns false if the item must return
    /// to its own cell.
    /// </summary>
    protected virtual bool TryDrop()
    {
        if (!item.PointerInput.GetComponentsUnderItem<BoardDropArea>().Exists(field => field.Board == Board))
            return false;
        if (FindCellUnderItem() is not { } cell)
            return false;
        if (TryMerge())
            return true;
        if (TutorialStep is { CanDropWithoutMerge: false })
            return false;
        if (Board.FindItemOnCell(cell) is { } candidate)
            return TryDropOnItem(candidate, cell);
        if (MustBeDraggedFarToMove || cell.CellEntity.IsLocked)
            return TryMoveToFreeCellNearDropPosition();
        Board.MoveItem(item, cell);
        return true;
    }

    /// <summary>Charges a machine with this item, which is then removed from the board.</summary>
    protected virtual void ChargeMachine(ItemControllerBase machine) { }

    /// <summary>
    /// Highlights the item that the dragged item would merge with if it were dropped now. Returns false if there is none.
    /// </summary>
    protected bool TryHighlightMergePartner()
    {
        if (item.PointerInput.CurrentDragStatus != ItemPointerInput.DragStatus.DRAGGING)
            return false;
        var partner = GetItemsUnderItem().FirstOrDefault(CanMergeIntoOrCharge);
        Board.HighlightMergePartner(partner);
        return partner is not null;
    }

    protected CellControllerBase? FindCellUnderItem()
    {
        var own = item.GetCell();
        return item
            .PointerInput.GetComponentsUnderItem<CellControllerBase>()
            .Where(cell => cell != own && cell.Board == Board)
            .MinBy(GetDistanceTo);
    }

    /// <summary>Returns the items below the dragged item, nearest first.</summary>
    private IEnumerable<ItemControllerBase> GetItemsUnderItem() =>
        item.IsOnBoard
            ? item
                .PointerInput.GetComponentsUnderItem<CellMergeArea>()
                .OrderBy(GetDistanceTo)
                .Select(touched => touched.Cell)
                .Where(cell => cell.Board == Board && !cell.CellEntity.IsLocked)
                .Select(Board.FindItemOnCell)
                .OfType<ItemControllerBase>()
            : [];

    private float GetDistanceTo(Component other) => Vector2.Distance(item.Node.WorldPosition, other.Node.WorldPosition);

    /// <summary>
    /// Merges this item with the nearest suitable item below, or charges a machine with it. Returns false if there is none.
    /// </summary>
    private bool TryMerge()
    {
        foreach (var below in GetItemsUnderItem())
            switch (GetMergeOutcome(below))
            {
                case MergeOutcome.Merge:
                    new DragMerge(item, below, Board.GetMergedItemData(below)!).Start();
                    return true;
                case MergeOutcome.Charge:
                    ChargeMachine(below);
                    return true;
                case MergeOutcome.AlreadyFull:
                    item.ShowWarning(BoardWarningType.FULLY_CHARGED);
                    break;
            }
        return false;
    }

    private bool TryDropOnItem(ItemControllerBase candidate, CellControllerBase cell)
    {
        if (candidate.IsMergingPrevented() || !candidate.Data.IsDraggable())
            return false;
        return item.Entity.HasSameLevelAndSet(candidate.Entity) ? TryDropOnEqualItem(candidate) : TryDropOnDifferentItem(candidate, cell);
    }

    private bool TryDropOnEqualItem(ItemControllerBase candidate)
    {
        if (IsSwapWithEqualItemForbidden(candidate))
            return TryMoveToFreeCellNearDropPosition();
        var isMaxLevel = Board.ShouldShowMaxLevelBadge(item);
        if (item.Data is ChestBoardItem && !isMaxLevel && !item.Data.IsMergeable(item.Entity, candidate.Entity))
            item.ShowWarning(BoardWarningType.CANNOT_MERGE);
        Board.SwapItems(item, candidate);
        return true;
    }

    private bool TryDropOnDifferentItem(ItemControllerBase candidate, CellControllerBase cell)
    {
        if (IsSwapWithDifferentItemForbidden(candidate, cell))
            return TryMoveToFreeCellNearDropPosition();
        var isNeededByTutorial =
            TutorialStep is { CanSwapWithTutorialSpawner: false } && candidate.Entity is ItemEntity entity && entity.SpawnsTutorialItems();
        if (isNeededByTutorial)
            return false;
        Board.SwapItems(item, candidate);
        return true;
    }

    private bool IsSwapWithEqualItemForbidden(ItemControllerBase candidate)
    {
        // TryMerge runs before this check. If it has refused to merge two items, for example during a tutorial, they must not be swapped
        // either.
        var isAnyBubbled = item.Entity.IsBubbled || candidate.Entity.IsBubbled;
        var wasMergeRefused =
            item.Data.IsMergeable(item.Entity, candidate.Entity) && !isAnyBubbled && Board.GetMergedItemData(candidate) != null;
        return wasMergeRefused || candidate.Entity.IsInJellyOrBox();
    }

    private bool IsSwapWithDifferentItemForbidden(ItemControllerBase candidate, CellControllerBase cell)
    {
        if (!candidate.Entity.IsMovable())
            return true;
        var isNearerToOwnCell = GetDistanceTo(item.GetCell()) < GetDistanceTo(cell);
        return MustBeDraggedFarToMove && isNearerToOwnCell;
    }

    private bool TryMoveToFreeCellNearDropPosition()
    {
        var nearestCell = Board.FindNearestFreeCell(item.Node);
        if (nearestCell == null || GetDistanceTo(item.GetCell()) <= GetDistanceTo(nearestCell))
            return false;
        Board.MoveItem(item, nearestCell);
        return true;
    }
}

namespace RibbonRoom;

public abstract partial class ItemControllerBase
{
    public DoScale DragScaleUpAnimation = null!;
    public DoScale DragScaleDownAnimation = null!;
    public float LiftedItemShadowAlpha = 0.5f;

    /// <summary>
    /// True for spawners that the player taps. Such a spawner only moves if it is dropped closer to another cell than to its own.
    /// </summary>
    protected bool MustBeDraggedFarToMove => Data is TapSpawnerBoardItem or ChestBoardItem or PerishableSpawnerBoardItem;

    public void StartDrag()
    {
        Animations.FinishAll();
        Board.OnItemDragStarted(this);
        ItemRuntimeData.DragLock = true;
        _overlapTrigger.Enabled = true;
        var cell = GetCell();
        UpdateSorting(moveToFront: true);
        Animations.Lift();
        ItemRuntimeData.CellWorldPosition = cell.Node.WorldPosition;
        cell.HideDeliverableItemHighlight();
        Board.SelectItemWithoutFrame(this);
    }

    public void UpdateDrag()
    {
        Board.OnItemDragged(this);
        _overlapTrigger.CheckOverlapsNow();
        UpdateDropHighlights();
    }

    public void DropDraggedItem()
    {
        // The item may have left the board during the drag, for example if its bubble has expired.
        if (!ItemRuntimeData.DragLock)
            return;
        CleanUpAfterDrag();
        Animations.LowerAfterDrop();
        if (!TryDropItem())
            Board.ReturnItemToCell(this);
    }

    /// <summary>Ends the drag and returns the item to its cell.</summary>
    public void CancelDrag()
    {
        PointerInput.SetDragStatus(ItemPointerInput.DragStatus.DEFAULT);
        CleanUpAfterDrag();
        Board.ReturnItemToCell(this);
    }

    protected void CleanUpAfterDrag()
    {
        ItemRuntimeData.DragLock = false;

        // A disabled trigger clears its list of touched components only in the next physics step, so the drop can still use the list.
        _overlapTrigger.Enabled = false;
        Board.HighlightDropTarget(null);
        Board.HighlightMergePartner(null);
        Board.OnItemDragStopped(this);
    }

    protected virtual void UpdateDropHighlights()
    {
        var hasMergePartner = ItemEffectsController.TryHighlightMergePartnerDuringDrag();
        Board.HighlightDropTarget(hasMergePartner ? null : FindCellUnderDraggedItem());
    }

    /// <summary>
    /// Drops the item: merges it with another item, swaps it with another item or moves it to a cell. Returns false if the item must return
    /// to its own cell.
    /// </summary>
    protected virtual bool TryDropItem()
    {
        if (!PointerInput.GetComponentsUnderItem<BoardDropArea>().Exists(field => field.Board == Board))
            return false;
        if (FindCellUnderDraggedItem() is not { } cell)
            return false;
        if (TryMerge())
            return true;
        if (!CanDropWithoutMerge)
            return false;
        if (Board.FindItemOnCell(cell) is { } candidate)
            return TryDropOnItem(candidate, cell);
        if (MustBeDraggedFarToMove || cell.CellEntity.IsLocked)
            return TryMoveToFreeCellNearDropPosition();
        Board.MoveItem(this, cell);
        return true;
    }

    /// <summary>False while a tutorial only allows merges.</summary>
    protected virtual bool CanDropWithoutMerge => true;

    /// <summary>Returns false if a tutorial needs the other item to stay on its cell.</summary>
    protected virtual bool CanSwapWith(ItemControllerBase candidate) => true;

    protected CellControllerBase? FindCellUnderDraggedItem()
    {
        var own = GetCell();
        return PointerInput
            .GetComponentsUnderItem<CellControllerBase>()
            .Where(cell => cell != own && cell.Board == Board)
            .MinBy(GetDistanceTo);
    }

    private float GetDistanceTo(Component other) => Vector2.Distance(Node.WorldPosition, other.Node.WorldPosition);

    private bool TryDropOnItem(ItemControllerBase candidate, CellControllerBase cell)
    {
        if (candidate.IsMergingPrevented() || !candidate.Data.IsDraggable())
            return false;
        return Entity.HasSameLevelAndSet(candidate.Entity) ? TryDropOnEqualItem(candidate) : TryDropOnDifferentItem(candidate, cell);
    }

    private bool TryDropOnEqualItem(ItemControllerBase candidate)
    {
        if (IsSwapWithEqualItemForbidden(candidate))
            return TryMoveToFreeCellNearDropPosition();
        var isMaxLevel = Board.ShouldShowMaxLevelBadge(this);
        if (Data is ChestBoardItem && !isMaxLevel && !Data.IsMergeable(Entity, candidate.Entity))
            ShowWarning(BoardWarningType.CANNOT_MERGE);
        Board.SwapItems(this, candidate);
        return true;
    }

    private bool TryDropOnDifferentItem(ItemControllerBase candidate, CellControllerBase cell)
    {
        if (IsSwapWithDifferentItemForbidden(candidate, cell))
            return TryMoveToFreeCellNearDropPosition();
        if (!CanSwapWith(candidate))
            return false;
        Board.SwapItems(this, candidate);
        return true;
    }

    private bool IsSwapWithEqualItemForbidden(ItemControllerBase candidate)
    {
        // TryMerge runs before this check. If it has refused to merge two items, for example during a tutorial, they must not be swapped
        // either.
        var isAnyBubbled = Entity.IsBubbled || candidate.Entity.IsBubbled;
        var wasMergeRefused = Data.IsMergeable(Entity, candidate.Entity) && !isAnyBubbled && Board.GetMergedItemData(candidate) != null;
        return wasMergeRefused || candidate.Entity.IsInJellyOrBox();
    }

    private bool IsSwapWithDifferentItemForbidden(ItemControllerBase candidate, CellControllerBase cell)
    {
        if (!candidate.Entity.IsMovable())
            return true;
        var isNearerToOwnCell = GetDistanceTo(GetCell()) < GetDistanceTo(cell);
        return MustBeDraggedFarToMove && isNearerToOwnCell;
    }

    private bool TryMoveToFreeCellNearDropPosition()
    {
        var nearestCell = Board.FindNearestFreeCell(Node);
        if (nearestCell == null || GetDistanceTo(GetCell()) <= GetDistanceTo(nearestCell))
            return false;
        Board.MoveItem(this, nearestCell);
        return true;
    }

    /// <summary>Makes the item draggable, unless something keeps it on its cell.</summary>
    public void ResetDragStatus()
    {
        PointerInput.SetDragStatus(Entity.IsMovable() ? ItemPointerInput.DragStatus.DEFAULT : ItemPointerInput.DragStatus.LOCKED);
        PointerInput.SetInteractionStatus(ItemPointerInput.InteractionStatus.ACTIVE);
    }
}

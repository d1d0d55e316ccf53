namespace RibbonRoom;

public abstract partial class ItemControllerBase
{
    public DoScale DragScaleUp = null!;
    public DoScale DragScaleDown = null!;
    public float LiftShadowAlpha = 0.5f;

    private Tween? _liftTween;

    protected bool IsTappableSpawner => Data is BoardItemTapSpawner or BoardItemChestSpawner or BoardItemPerishableSpawner;

    public void StartDrag()
    {
        FinishMotions();
        Board.OnDragStarted(this);
        ItemRuntimeData.DragLock = true;
        _overlapTrigger.Enabled = true;
        var cell = GetCell();
        UpdateSorting(moveToFront: true);
        AnimateLift(DragScaleUp, LiftShadowAlpha);
        ItemRuntimeData.CellWorldPosition = cell.Node.WorldPosition;
        ItemRuntimeData.CoordinateBeforeSale = Entity.BoardIndex;
        cell.HideDeliverableHighlight();
        Board.SelectDraggedItem(this);
    }

    public void UpdateDrag()
    {
        Board.OnDragging(this);
        _overlapTrigger.CheckOverlapsNow();
        UpdateDragFeedback();
    }

    public void DropDraggedItem()
    {
        // The item may have left the board in the player's hand, as a bubble does when its time is up.
        if (!ItemRuntimeData.DragLock)
            return;
        EndDrag();
        AnimateDropScale();
        if (!TryDrop())
            Board.ReturnItemToCell(this);
    }

    public void AnimateDropScale() => AnimateLift(DragScaleDown, 0);

    /// <summary>Lets go of a dragged item without dropping it anywhere.</summary>
    public void CancelDrag()
    {
        DraggableItem.SetDragStatus(DraggableItem.DragStatus.DEFAULT);
        EndDrag();
        Board.ReturnItemToCell(this);
    }

    protected void EndDrag()
    {
        ItemRuntimeData.DragLock = false;

        // What it touches stays known until the next physics step, long enough for the drop.
        _overlapTrigger.Enabled = false;
        Board.HighlightDropTarget(null);
        Board.HighlightMergePartner(null);
        Board.OnDragStopped(this);
    }

    /// <summary>Puts the item down at once: something else takes it over.</summary>
    protected void EndLiftAnimation()
    {
        KillTween(ref _liftTween);
        LiftShadow.Alpha = 0;
    }

    protected virtual void UpdateDragFeedback()
    {
        var hasMergePartner = ItemParticleController.TryMarkMergePartner();
        Board.HighlightDropTarget(hasMergePartner ? null : FindCellBelow());
    }

    /// <summary>The order of these tests is the rule. False sends the item home.</summary>
    protected virtual bool TryDrop()
    {
        if (!DraggableItem.GetTouchedComponents<BoardDropArea>().Exists(field => field.Board == Board))
            return false;
        if (FindCellBelow() is not { } cell)
            return false;
        if (TryMerge())
            return true;
        if (!CanDropWithoutMerge)
            return false;
        if (Board.FindItemOnCell(cell) is { } candidate)
            return TryDropOnItem(candidate, cell);
        if (IsTappableSpawner || cell.CellEntity.IsLocked)
            return TryMoveToNearestFreeCell();
        Board.MoveItem(this, cell);
        return true;
    }

    /// <summary>False while a lesson allows only merges.</summary>
    protected virtual bool CanDropWithoutMerge => true;

    /// <summary>False while a lesson needs the other item where it is.</summary>
    protected virtual bool CanSwapWith(ItemControllerBase candidate) => true;

    protected CellControllerBase? FindCellBelow()
    {
        var own = GetCell();
        return DraggableItem
            .GetTouchedComponents<CellControllerBase>()
            .Where(cell => cell != own && cell.Board == Board)
            .MinBy(GetDistanceTo);
    }

    private void AnimateLift(DoScale step, float shadowAlpha)
    {
        KillTween(ref _liftTween);
        _liftTween = Tween
            .CreateSequence(Node)
            .Join(step.StartSingleStep(Node, target: default))
            .Join(LiftShadow.Fade(shadowAlpha, step.Duration));
    }

    private float GetDistanceTo(Component other) => Vector2.Distance(Node.WorldPosition, other.Node.WorldPosition);

    private bool TryDropOnItem(ItemControllerBase candidate, CellControllerBase cell)
    {
        if (candidate.IsMergePrevented() || !candidate.Data.IsDraggable())
            return false;
        var isSameKind = Entity.IsSameLevelAndSet(candidate.Entity);
        var mustStayBeside = isSameKind ? CannotSwapWithSameKind(candidate) : CannotSwapWithOtherKind(candidate, cell);
        if (mustStayBeside)
            return TryMoveToNearestFreeCell();
        if (!isSameKind && !CanSwapWith(candidate))
            return false;
        if (isSameKind && Data is BoardItemChestSpawner && !Data.IsMergeable(Entity, candidate.Entity) && !Board.HasMaxLevelBadge(this))
            ShowWarning(ItemController.WarningType.CANNOT_MERGE);
        Board.SwapItems(this, candidate);
        return true;
    }

    private bool CannotSwapWithSameKind(ItemControllerBase candidate)
    {
        // Two items that could merge are only here if TryMerge has refused them, for example because of a tutorial.
        var isAnyBubbled = Entity.IsBubbled || candidate.Entity.IsBubbled;
        var wasMergeRefused = Data.IsMergeable(Entity, candidate.Entity) && !isAnyBubbled && Board.GetMergedItemData(candidate) != null;
        return wasMergeRefused || candidate.Entity.IsJellyOrBoxedItem();
    }

    private bool CannotSwapWithOtherKind(ItemControllerBase candidate, CellControllerBase cell)
    {
        if (!candidate.Entity.IsMovable())
            return true;
        var isNearerToOwnCell = GetDistanceTo(GetCell()) < GetDistanceTo(cell);
        return IsTappableSpawner && isNearerToOwnCell;
    }

    /// <summary>Moves to the nearest free cell, but only if that is nearer than home.</summary>
    private bool TryMoveToNearestFreeCell()
    {
        var nearestCell = Board.FindNearestFreeCell(Node);
        if (nearestCell == null || GetDistanceTo(GetCell()) <= GetDistanceTo(nearestCell))
            return false;
        Board.MoveItem(this, nearestCell);
        return true;
    }
}

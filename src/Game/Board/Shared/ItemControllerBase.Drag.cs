namespace RibbonRoom;

public abstract partial class ItemControllerBase
{
    public DoScale DragScaleUp = null!;
    public DoScale DragScaleDown = null!;
    public float LiftShadowAlpha = 0.5f;

    private Tween? _lift;

    protected bool IsHandSpawner => Data is BoardItemDefaultSpawner or BoardItemChestSpawner or BoardItemPerishableSpawner;

    public void DragStarted()
    {
        Settle();
        Board.OnDragStarted(this);
        ItemRuntimeData.DragLock = true;
        _dropPoint.Enabled = true;
        var cell = GetCell();
        ArrangeSorting(moveToFront: true);
        Lift(DragScaleUp, LiftShadowAlpha);
        ItemRuntimeData.PreviousPosition = cell.Node.WorldPosition;
        ItemRuntimeData.PreviousIndexForSellable = Entity.BoardIndex;
        cell.DisableDoneableBackground();
        Board.TakeSelection(this);
    }

    public void DragContinues()
    {
        Board.OnDragging(this);
        _dropPoint.CheckNow();
        ArrangeDragFeedback();
    }

    public void DragStopped()
    {
        // The item may have left the board in the player's hand, as a bubble does when its time is up.
        if (!ItemRuntimeData.DragLock)
            return;
        EndDrag();
        ScaleDownWithAnimation();
        if (!TryDrop())
            Board.Revert(this);
    }

    public void ScaleDownWithAnimation() => Lift(DragScaleDown, 0);

    /// <summary>Lets go of a dragged item without dropping it anywhere.</summary>
    public void CancelDrag()
    {
        Movable.SetStatus(DraggableItem.Status.DEFAULT);
        EndDrag();
        Board.Revert(this);
    }

    protected void EndDrag()
    {
        ItemRuntimeData.DragLock = false;

        // What it touches stays known until the next physics step, long enough for the drop.
        _dropPoint.Enabled = false;
        Board.ShowDropTarget(null);
        Board.MarkPartner(null);
        Board.OnDragStopped(this);
    }

    /// <summary>Puts the item down at once: something else takes it over.</summary>
    protected void EndLift()
    {
        Kill(ref _lift);
        LiftShadow.Alpha = 0;
    }

    protected virtual void ArrangeDragFeedback() => Board.ShowDropTarget(ItemParticleController.MarkPartner() ? null : FindTargetCell());

    /// <summary>The order of these tests is the rule. False sends the item home.</summary>
    protected virtual bool TryDrop()
    {
        if (!Movable.GetTouched<BoardBackground>().Exists(field => field.Board == Board))
            return false;
        if (FindTargetCell() is not { } cell)
            return false;
        if (TryMerge())
            return true;
        if (!CanBeLaidDown)
            return false;
        if (Board.ItemOn(cell) is { } candidate)
            return TryDropOn(candidate, cell);
        if (IsHandSpawner || cell.CellEntity.IsLocked)
            return TryMoveBeside();
        Board.Move(this, cell);
        return true;
    }

    /// <summary>False while a lesson allows only merges.</summary>
    protected virtual bool CanBeLaidDown => true;

    /// <summary>False while a lesson needs the other item where it is.</summary>
    protected virtual bool CanChangePlacesWith(ItemControllerBase candidate) => true;

    protected CellControllerBase? FindTargetCell()
    {
        var own = GetCell();
        return Movable.GetTouched<CellControllerBase>().Where(cell => cell != own && cell.Board == Board).MinBy(DistanceTo);
    }

    private void Lift(DoScale step, float shadowAlpha)
    {
        Kill(ref _lift);
        _lift = Tween.Sequence(Node).Join(step.StartSingle(Node, target: default)).Join(LiftShadow.Fade(shadowAlpha, step.Duration));
    }

    private float DistanceTo(Component other) => Vector2.Distance(Node.WorldPosition, other.Node.WorldPosition);

    private bool TryDropOn(ItemControllerBase candidate, CellControllerBase cell)
    {
        if (candidate.PreventMerge() || !candidate.Data.IsDraggable())
            return false;
        if (Entity.IsSameLevelAndSet(candidate.Entity))
        {
            var mergeable = Data.IsMergeable(Entity, candidate.Entity);
            var refused = mergeable && !Entity.IsBubbled && !candidate.Entity.IsBubbled && Board.GetMergedItemData(candidate) != null;
            if (refused || candidate.Entity.IsJellyOrBoxedItem())
                return TryMoveBeside();
            if (!mergeable && Data is BoardItemChestSpawner && !Board.IsTopLevel(this))
                ThrowWarning(ItemController.WarningType.CANNOT_MERGE);
        }
        else
        {
            if (!candidate.Entity.IsMovable())
                return TryMoveBeside();
            if (IsHandSpawner && DistanceTo(GetCell()) < DistanceTo(cell))
                return TryMoveBeside();
            if (!CanChangePlacesWith(candidate))
                return false;
        }
        Board.Swap(this, candidate);
        return true;
    }

    /// <summary>Moves to the nearest free cell, but only if that is nearer than home.</summary>
    private bool TryMoveBeside()
    {
        if (Board.NearestFreeCell(Node) is not { } nearest || DistanceTo(GetCell()) <= DistanceTo(nearest))
            return false;
        Board.Move(this, nearest);
        return true;
    }
}

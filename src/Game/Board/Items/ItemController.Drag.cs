namespace VevazAzovaz.Board;

public partial class ItemController
{
    public DoScale DragScaleUp = null!;
    public DoScale DragScaleDown = null!;
    public float LiftShadowAlpha = 0.5f;

    private Tween? _lift;

    private bool IsHandSpawner => Data is BoardItemDefaultSpawner or BoardItemChestSpawner or BoardItemPerishableSpawner;

    public void DragStarted()
    {
        Settle();
        EventBus<BoardEvent.ItemDragStarted>.Raise(new(this));
        ItemRuntimeData.DragLock = true;
        _dropPoint.Enabled = true;
        var position = GetPosition();
        ArrangeSorting(true);
        Lift(DragScaleUp, LiftShadowAlpha);
        ItemRuntimeData.PreviousPosition = position.Cell.Node.WorldPosition;
        ItemRuntimeData.PreviousIndexForSellable = position.Index;
        position.Cell.DisableDoneableBackground();
        Board.SetSelectedPosition(position, false, false);
    }

    public void DragContinues()
    {
        EventBus<BoardEvent.ItemDragging>.Raise(new(this));
        _dropPoint.CheckNow();
        ArrangeDragFeedback();
    }

    public void DragCollisionEnter(Node other)
    {
        if (TagManager.IsSellButton(other))
            EventBus<HoverEvent.SellItemHoverIn>.Raise(new(this, Data));
    }

    public void DragCollisionExit(Node other)
    {
        if (TagManager.IsSellButton(other))
            EventBus<HoverEvent.SellItemHoverOut>.Raise(new(this));
    }

    public void DragStopped()
    {
        // The item may have left the board in the player's hand, as a bubble does when its time is up.
        if (!ItemRuntimeData.DragLock)
            return;
        EndDrag();
        ScaleDownWithAnimation();
        if (!TryDrop())
            Revert();
    }

    public void ScaleDownWithAnimation() => Lift(DragScaleDown, 0);

    /// <summary>Lets go of a dragged item without dropping it anywhere.</summary>
    public void CancelDrag()
    {
        Movable.SetStatus(Movable.Status.DEFAULT);
        EndDrag();
        EventBusRaiser.BoardRevertMove(this, true);
    }

    private void EndDrag()
    {
        ItemRuntimeData.DragLock = false;

        // What it touches stays known until the next physics step, long enough for the drop.
        _dropPoint.Enabled = false;
        Board.ShowDropTarget(null);
        EventBus<BoardEvent.PreDezovParticleActive>.Raise(new());
        EventBus<BoardEvent.InventoryParticleActive>.Raise(new(false));
        EventBus<BoardEvent.ItemDragStopped>.Raise(new());
    }

    private void Lift(DoScale step, float shadowAlpha)
    {
        Kill(ref _lift, false);
        _lift = Tween.Sequence(Node).Join(step.StartSingle(Node, default)).Join(LiftShadow.Fade(shadowAlpha, step.Duration));
    }

    private void ArrangeDragFeedback()
    {
        var merges = ItemParticleController.ArrangePreDezovParticles();
        if (!merges)
            ItemParticleController.ArrangeInventoryParticles(Movable.GetNearestCollidingComponent<Button>());
        Board.ShowDropTarget(merges ? null : FindTargetCell());
    }

    private void Revert() => EventBusRaiser.BoardRevertMove(this, false);

    private float DistanceTo(Component other) => Vector2.Distance(Node.WorldPosition, other.Node.WorldPosition);

    private CellController? FindTargetCell()
    {
        var own = GetCell();
        return Movable.GetNearestCollidingComponents<CellController>().Where(cell => cell != own).MinBy(DistanceTo);
    }

    /// <summary>The order of these tests is the rule. False sends the item home.</summary>
    private bool TryDrop()
    {
        if (Board.IsStepActive(87, 88, 90, 91, 93, 94, 96, 97, 98, 99, 101))
            return false;
        if (Movable.GetNearestCollidingComponent<Button>() is { } button && TagManager.IsInventoryButton(button.Node))
            return !IsTutorialState() && TryFlyToInventory(button);
        if (!Movable.IsColliding<BoardBackground>() || FindTargetCell() is not { } cell)
            return false;
        if (IsDezovAvailable(true) != null)
            return true;
        if (Board.IsStepActive(89, 92, 95, 100, 103, 104, 115))
            return false;
        if (Board.GetPosition(cell.CellEntity.BoardIndex)?.Item is { } candidate)
            return TryDropOn(candidate, cell);
        if (IsHandSpawner || cell.CellEntity.IsLocked)
            return TryToPositionNearestCell();
        EventBus<HapticEvent.PlayHaptic>.Raise(new(CustomHapticController.Haptics.Move));
        EventBus<BoardEvent.Move>.Raise(new(this, cell));
        return true;
    }

    private bool TryDropOn(ItemController candidate, CellController cell)
    {
        if (candidate.PreventDezov())
            return false;
        if (Entity.IsSameLevelAndSet(candidate.Entity))
        {
            var mergeable = Data.IsMergeable(ItemRuntimeData, candidate.ItemRuntimeData);
            var refused = mergeable && !Entity.IsBubbled && !candidate.Entity.IsBubbled && Board.GetMergedItemData(candidate) != null;
            if (refused || candidate.Entity.IsJellyOrBoxedItem())
                return TryToPositionNearestCell();
            if (!mergeable && Data is BoardItemChestSpawner && !Board.BoardData.IsItemMaxLevel(Entity.SetID, Entity.Level))
                ThrowWarning(WarningType.CANNOT_DEZOV);
        }
        else
        {
            if (!candidate.Entity.IsMovable())
                return TryToPositionNearestCell();
            if (IsHandSpawner && DistanceTo(GetCell()) < DistanceTo(cell))
                return TryToPositionNearestCell();
            if (Board.IsStepActive(7, 11) && candidate.Entity.IsInTutorialState())
                return false;
        }
        EventBus<BoardEvent.Swap>.Raise(new(this, candidate));
        return true;
    }

    /// <summary>Moves to the nearest free cell, but only if that is nearer than home.</summary>
    private bool TryToPositionNearestCell()
    {
        if (Board.GetNearestAvailableOtherCells(Node) is not [var nearest, ..] || DistanceTo(GetCell()) <= DistanceTo(nearest))
            return false;
        EventBus<BoardEvent.Move>.Raise(new(this, nearest));
        return true;
    }
}

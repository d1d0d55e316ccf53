namespace VevazAzovaz.Board;

public abstract partial class ItemControllerBase
{
    /// <summary>The share of the disappearance after which the two items become one.</summary>
    private const float MergeMoment = 0.8f;

    public DoScale DezovDisappear = null!;
    public DoMove DezovMoveBehind = null!;

    public bool PreventDezov() =>
        ItemRuntimeData.DezovTargetLock
        || ItemRuntimeData.IsFlyingToTask
        || Movable.GetInteractionStatus is Movable.InteractionStatus.NONCLICKABLE or Movable.InteractionStatus.TUTORIAL_NONCLICKABLE;

    /// <summary>Finds the partner among the items under this one, nearest first, and with <paramref name="performDezov"/> acts.</summary>
    public ItemControllerBase? IsDezovAvailable(bool performDezov)
    {
        if (!IsOnBoard)
            return null;
        foreach (var collider in Movable.GetNearestCollidingComponents<CellDezovCollider>().OrderBy(DistanceTo))
        {
            var cell = collider.CellController;
            if (cell.Board != Board || cell.CellEntity.IsLocked || Board.ItemOn(cell) is not { } candidate)
                continue;
            var outcome = DezovRules.Judge(this, candidate);
            if (outcome == DezovOutcome.AlreadyFull && performDezov)
                ThrowWarning(ItemController.WarningType.FULLY_CHARGED);
            if (outcome is DezovOutcome.Refused or DezovOutcome.AlreadyFull)
                continue;
            if (!performDezov)
                return candidate;
            if (outcome == DezovOutcome.Charge)
                ChargeIt(cell, candidate);
            else
                DezovIt(candidate, cell, Board.GetMergedItemData(candidate)!);
            return candidate;
        }
        return null;
    }

    /// <summary>Pours this charge item into a machine.</summary>
    protected virtual void ChargeIt(CellControllerBase cell, ItemControllerBase machine) { }

    /// <summary>Locks both items, so that no second merge, tap or sale can use them while this one disappears.</summary>
    protected void TakeOver(ItemControllerBase partner)
    {
        partner.Settle();
        EndLift();
        SetColliderState(false);
        ItemRuntimeData.SpawnLock = true;
        ItemRuntimeData.DezovTargetLock = true;
        partner.ItemRuntimeData.DezovTargetLock = true;
    }

    private void DezovIt(ItemControllerBase targetItem, CellControllerBase cell, BoardItemData mergedItemData)
    {
        Board.OnMergeStarted(this, targetItem, mergedItemData);
        TakeOver(targetItem);
        targetItem.SetColliderState(false);
        SetSortingData(new SortingData(SortingData.Layer, -1));
        DezovTweenAction(targetItem, mergedItemData, cell).Forget();
    }

    private async Task DezovTweenAction(ItemControllerBase targetItem, BoardItemData mergedItemData, CellControllerBase cell)
    {
        var (source, target) = (ItemRuntimeData, targetItem.ItemRuntimeData);
        try
        {
            _ = AnimationController
                .GetSequence()
                .Join(DezovDisappear.StartSingle(Node))
                .Join(DezovMoveBehind.GetTween(Node, cell.Node.WorldPosition));
            if (!targetItem.Entity.IsJelly)
                _ = targetItem.AnimationController.GetSequence().Join(DezovDisappear.StartSingle(targetItem.Node));
            await Async.Delay(DezovDisappear.Duration * MergeMoment, Life);
            if (!Holds(source) || !targetItem.Holds(target) || source.IsFlyingToTask || target.IsFlyingToTask)
                return;
            Board.Merge(this, targetItem, mergedItemData);
        }
        finally
        {
            // After a merge neither item exists any more; whichever still does must not stay locked.
            targetItem.ReleaseFromMerge(target);
            ReleaseFromMerge(source);
        }
    }

    private void ReleaseFromMerge(ItemRuntimeDataBase data)
    {
        if (!Holds(data) || data.IsFlyingToTask)
            return;
        KillAnimationActiveLoops();
        data.DezovTargetLock = false;
        data.PreviousPosition = GetCell().Node.WorldPosition;
        SetColliderState(true);
        Board.Revert(this, true);
    }
}

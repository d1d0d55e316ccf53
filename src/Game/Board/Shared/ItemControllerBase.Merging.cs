namespace RibbonRoom.Board;

public abstract partial class ItemControllerBase
{
    /// <summary>The share of the disappearance after which the two items become one.</summary>
    private const float MergeMoment = 0.8f;

    public DoScale MergeDisappear = null!;
    public DoMove MergeMoveBehind = null!;

    public bool PreventMerge() =>
        ItemRuntimeData.MergeTargetLock
        || ItemRuntimeData.IsFlyingToTask
        || Movable.GetInteractionStatus is Movable.InteractionStatus.NONCLICKABLE or Movable.InteractionStatus.TUTORIAL_NONCLICKABLE;

    /// <summary>Finds the partner among the items under this one, nearest first, and with <paramref name="performMerge"/> acts.</summary>
    public ItemControllerBase? IsMergeAvailable(bool performMerge)
    {
        if (!IsOnBoard)
            return null;
        foreach (var collider in Movable.GetNearestCollidingComponents<CellMergeCollider>().OrderBy(DistanceTo))
        {
            var cell = collider.CellController;
            if (cell.Board != Board || cell.CellEntity.IsLocked || Board.ItemOn(cell) is not { } candidate)
                continue;
            var outcome = MergeRules.Judge(this, candidate);
            if (outcome == MergeOutcome.AlreadyFull && performMerge)
                ThrowWarning(ItemController.WarningType.FULLY_CHARGED);
            if (outcome is MergeOutcome.Refused or MergeOutcome.AlreadyFull)
                continue;
            if (!performMerge)
                return candidate;
            if (outcome == MergeOutcome.Charge)
                ChargeIt(cell, candidate);
            else
                MergeInto(candidate, cell, Board.GetMergedItemData(candidate)!);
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
        ItemRuntimeData.MergeTargetLock = true;
        partner.ItemRuntimeData.MergeTargetLock = true;
    }

    private void MergeInto(ItemControllerBase targetItem, CellControllerBase cell, BoardItemData mergedItemData)
    {
        Board.OnMergeStarted(this, targetItem, mergedItemData);
        TakeOver(targetItem);
        targetItem.SetColliderState(false);
        SetSortingData(new SortingData(SortingData.Layer, -1));
        PlayMerge(targetItem, mergedItemData, cell).Forget();
    }

    private async Task PlayMerge(ItemControllerBase targetItem, BoardItemData mergedItemData, CellControllerBase cell)
    {
        var (source, target) = (ItemRuntimeData, targetItem.ItemRuntimeData);
        try
        {
            _ = AnimationController
                .GetSequence()
                .Join(MergeDisappear.StartSingle(Node))
                .Join(MergeMoveBehind.GetTween(Node, cell.Node.WorldPosition));
            if (!targetItem.Entity.IsJelly)
                _ = targetItem.AnimationController.GetSequence().Join(MergeDisappear.StartSingle(targetItem.Node));
            await Async.Delay(MergeDisappear.Duration * MergeMoment, Life);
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
        data.MergeTargetLock = false;
        data.PreviousPosition = GetCell().Node.WorldPosition;
        SetColliderState(true);
        Board.Revert(this, scaleDown: true);
    }
}

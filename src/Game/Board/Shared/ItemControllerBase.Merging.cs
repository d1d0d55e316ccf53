namespace RibbonRoom;

public abstract partial class ItemControllerBase
{
    /// <summary>The share of the disappearance after which the two items become one.</summary>
    private const float MergeMoment = 0.8f;

    public DoScale MergeDisappear = null!;
    public DoMove MergeMoveBehind = null!;

    public bool PreventMerge() =>
        ItemRuntimeData.MergeTargetLock
        || ItemRuntimeData.IsFlyingToTask
        || Movable.GetInteractionStatus is DraggableItem.InteractionStatus.NONCLICKABLE or DraggableItem.InteractionStatus.TUTORIAL_NONCLICKABLE;

    /// <summary>The item that a drop would merge with or charge.</summary>
    public ItemControllerBase? FindPartner() =>
        ItemsBelow().FirstOrDefault(below => MergeRules.Judge(this, below) is MergeOutcome.Merge or MergeOutcome.Charge);

    /// <summary>Merges with, or charges, the nearest item below that takes this one; false when none does.</summary>
    protected bool TryMerge()
    {
        foreach (var below in ItemsBelow())
            switch (MergeRules.Judge(this, below))
            {
                case MergeOutcome.Merge:
                    MergeInto(below, Board.GetMergedItemData(below)!);
                    return true;
                case MergeOutcome.Charge:
                    Charge(below);
                    return true;
                case MergeOutcome.AlreadyFull:
                    ThrowWarning(ItemController.WarningType.FULLY_CHARGED);
                    break;
            }
        return false;
    }

    /// <summary>Pours this charge item into a machine.</summary>
    protected virtual void Charge(ItemControllerBase machine) { }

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

    /// <summary>The nearest first.</summary>
    private IEnumerable<ItemControllerBase> ItemsBelow() =>
        IsOnBoard
            ? Movable
                .GetTouched<CellMergeCollider>()
                .OrderBy(DistanceTo)
                .Select(touched => touched.CellController)
                .Where(cell => cell.Board == Board && !cell.CellEntity.IsLocked)
                .Select(Board.ItemOn)
                .OfType<ItemControllerBase>()
            : [];

    private void MergeInto(ItemControllerBase targetItem, BoardItemData mergedItemData)
    {
        Board.OnMergeStarted(this, targetItem, mergedItemData);
        TakeOver(targetItem);
        targetItem.SetColliderState(false);
        SetSortingData(new SortingData(SortingData.Layer, -1));
        PlayMerge(targetItem, mergedItemData).Forget();
    }

    private async Task PlayMerge(ItemControllerBase targetItem, BoardItemData mergedItemData)
    {
        var (source, target) = (ItemRuntimeData, targetItem.ItemRuntimeData);
        try
        {
            _ = AnimationController
                .GetSequence()
                .Join(MergeDisappear.StartSingle(Node))
                .Join(MergeMoveBehind.GetTween(Node, targetItem.GetCell().Node.WorldPosition));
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
        AnimationController.KillActiveLoops();
        data.MergeTargetLock = false;
        data.PreviousPosition = GetCell().Node.WorldPosition;
        SetColliderState(true);
        Board.Revert(this);
    }
}

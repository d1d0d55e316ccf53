namespace RibbonRoom;

public abstract partial class ItemControllerBase
{
    /// <summary>The merged item appears after this fraction of the disappear animation.</summary>
    private const float FractionOfDisappearAnimationBeforeMerge = 0.8f;

    public DoScale MergingItemDisappearAnimation = null!;
    public DoMove MergingItemMoveAnimation = null!;

    public bool IsMergingPrevented() =>
        ItemRuntimeData.MergeTargetLock
        || ItemRuntimeData.IsFlyingToTask
        || PointerInput.CurrentInteractionStatus
            is ItemPointerInput.InteractionStatus.NONCLICKABLE
                or ItemPointerInput.InteractionStatus.TUTORIAL_NONCLICKABLE;

    /// <summary>Returns the item that this item would merge with, or the machine that it would charge, if it were dropped now.</summary>
    public ItemControllerBase? FindMergePartner() =>
        GetItemsUnderDraggedItem().FirstOrDefault(below => GetMergeOutcome(below) is MergeOutcome.Merge or MergeOutcome.Charge);

    /// <summary>Returns what happens if this item is dropped on the target now.</summary>
    public MergeOutcome GetMergeOutcome(ItemControllerBase target)
    {
        if (this == target || !IsOnBoard || !target.IsOnBoard || IsMergingPrevented() || target.IsMergingPrevented())
            return MergeOutcome.Refused;
        if (!CanChargeMachines && MergeRules.IsChargeForMachine(Data, target.Data))
            return MergeOutcome.Refused;
        var outcome = MergeRules.GetMergeOutcome(new(Data, Entity), new(target.Data, target.Entity));
        var isMergedItemMissing = outcome == MergeOutcome.Merge && Board.GetMergedItemData(target) == null;
        return isMergedItemMissing ? MergeOutcome.Refused : outcome;
    }

    protected virtual bool CanChargeMachines => true;

    /// <summary>
    /// Merges this item with the nearest suitable item below, or charges a machine with it. Returns false if there is none.
    /// </summary>
    protected bool TryMerge()
    {
        foreach (var below in GetItemsUnderDraggedItem())
            switch (GetMergeOutcome(below))
            {
                case MergeOutcome.Merge:
                    MergeInto(below, Board.GetMergedItemData(below)!);
                    return true;
                case MergeOutcome.Charge:
                    ChargeMachine(below);
                    return true;
                case MergeOutcome.AlreadyFull:
                    ShowWarning(BoardWarningType.FULLY_CHARGED);
                    break;
            }
        return false;
    }

    /// <summary>Charges a machine with this item, which is then removed from the board.</summary>
    protected virtual void ChargeMachine(ItemControllerBase machine) { }

    /// <summary>Locks both items, so that they cannot be used while the dragged item disappears.</summary>
    public void LockForMerge(ItemControllerBase partner)
    {
        partner.Animations.FinishAll();
        Animations.EndLift();
        SetPointerEnabled(false);
        ItemRuntimeData.SpawnLock = true;
        ItemRuntimeData.MergeTargetLock = true;
        partner.ItemRuntimeData.MergeTargetLock = true;
    }

    /// <summary>Returns the items below the dragged item, nearest first.</summary>
    private IEnumerable<ItemControllerBase> GetItemsUnderDraggedItem() =>
        IsOnBoard
            ? PointerInput
                .GetComponentsUnderItem<CellMergeArea>()
                .OrderBy(GetDistanceTo)
                .Select(touched => touched.Cell)
                .Where(cell => cell.Board == Board && !cell.CellEntity.IsLocked)
                .Select(Board.FindItemOnCell)
                .OfType<ItemControllerBase>()
            : [];

    private void MergeInto(ItemControllerBase targetItem, BoardItemData mergedItemData)
    {
        Board.OnMergeStarted(this, targetItem, mergedItemData);
        LockForMerge(targetItem);
        targetItem.SetPointerEnabled(false);
        SetSorting(new SortingLayerAndOrder(Sorting.Layer, -1));
        AnimateAndMerge(targetItem, mergedItemData).FireAndForget();
    }

    private async Task AnimateAndMerge(ItemControllerBase targetItem, BoardItemData mergedItemData)
    {
        var ownData = ItemRuntimeData;
        var targetData = targetItem.ItemRuntimeData;
        try
        {
            StartDisappearAnimations(targetItem);
            await Async.Delay(MergingItemDisappearAnimation.Duration * FractionOfDisappearAnimationBeforeMerge, DestroyToken);
            var areBothOnBoard = IsStillSameItem(ownData) && targetItem.IsStillSameItem(targetData);
            if (areBothOnBoard && !ownData.IsFlyingToTask && !targetData.IsFlyingToTask)
                Board.MergeItemInto(this, targetItem, mergedItemData);
        }
        finally
        {
            // If there was no merge, both items still exist and must be unlocked.
            targetItem.UnlockAfterMerge(targetData);
            UnlockAfterMerge(ownData);
        }
    }

    private void StartDisappearAnimations(ItemControllerBase targetItem)
    {
        _ = RunningAnimations
            .CreateSequence()
            .AppendInParallel(MergingItemDisappearAnimation.StartWithoutOtherSteps(Node))
            .AppendInParallel(MergingItemMoveAnimation.CreateTween(Node, targetItem.GetCell().Node.WorldPosition));
        if (!targetItem.Entity.IsJelly)
            _ = targetItem
                .RunningAnimations.CreateSequence()
                .AppendInParallel(MergingItemDisappearAnimation.StartWithoutOtherSteps(targetItem.Node));
    }

    private void UnlockAfterMerge(ItemRuntimeDataBase data)
    {
        if (!IsStillSameItem(data) || data.IsFlyingToTask)
            return;
        RunningAnimations.StopAllAnimations();
        data.MergeTargetLock = false;
        data.CellWorldPosition = GetCell().Node.WorldPosition;
        SetPointerEnabled(true);
        Board.ReturnItemToCell(this);
    }
}

/*
 * Locks both items, plays their disappear animations and asks the board to merge them shortly
 * before these end. Start reports the merge to the board and returns without waiting for the rest.
 * The cleanup runs after success, cancellation and errors alike: it releases the lock and sends
 * back each item that still exists.
 */
namespace RibbonRoom;

/// <summary>Merges a dragged item into the item that it was dropped on, after both have disappeared.</summary>
public sealed class DragMerge(ItemControllerBase item, ItemControllerBase target, BoardItemData mergedItemData)
{
    /// <summary>The merged item appears after this fraction of the disappear animation.</summary>
    private const float FractionOfDisappearAnimationBeforeMerge = 0.8f;

    public void Start()
    {
        // An error in this report is logged and does not prevent the merge.
        Log.RunAndLogErrors(() => item.Board.OnMergeStarted(item, target));
        AnimateAndMerge().FireAndForget();
    }

    private async Task AnimateAndMerge()
    {
        // Item controllers are reused for other items, so the data objects are kept to check after
        // the delay that both still hold the same items.
        var itemData = item.ItemRuntimeData;
        var targetData = target.ItemRuntimeData;
        IDisposable? mergeLock = null;
        try
        {
            mergeLock = item.LockForMerge(target);
            target.SetPointerEnabled(false);
            item.Sorting.Set(new SortingLayerAndOrder(item.Sorting.Current.Layer, -1));
            StartDisappearAnimations();
            var disappearSeconds = item.MergingItemDisappearAnimation.Duration;
            // With a disappear animation of 0.5 seconds the merge follows after 0.4. Destroying
            // the dragged item cancels the wait, which skips the merge but not the cleanup.
            await Async.Delay(disappearSeconds * FractionOfDisappearAnimationBeforeMerge, item.DestroyToken);
            var areBothOnBoard = item.IsStillSameItem(itemData) && target.IsStillSameItem(targetData);
            if (areBothOnBoard && !item.Locks.IsFlyingToTask && !target.Locks.IsFlyingToTask)
                item.Board.MergeItemInto(item, target, mergedItemData);
        }
        finally
        {
            mergeLock?.Dispose();
            // If there was no merge, both items still exist and must return to their cells.
            ReturnToCell(target, targetData);
            ReturnToCell(item, itemData);
        }
    }

    private void StartDisappearAnimations()
    {
        var disappear = item.MergingItemDisappearAnimation;
        _ = item
            .RunningAnimations.CreateSequence()
            .AppendInParallel(disappear.StartWithoutOtherSteps(item.Node))
            .AppendInParallel(item.MergingItemMoveAnimation.CreateTween(item.Node, target.GetCell().Node.WorldPosition));
        // A target in jelly does not play the disappear animation.
        if (!target.Entity.IsJelly)
            _ = target.RunningAnimations.CreateSequence().AppendInParallel(disappear.StartWithoutOtherSteps(target.Node));
    }

    private static void ReturnToCell(ItemControllerBase mergingItem, ItemRuntimeDataBase data)
    {
        // An item on its way to a task is left to that flight.
        if (!mergingItem.IsStillSameItem(data) || mergingItem.Locks.IsFlyingToTask)
            return;
        // The disappear animation may still be running and would compete with the return to the
        // cell.
        mergingItem.RunningAnimations.StopAllAnimations();
        // GlideItemToCell takes its end point from this value, so it is refreshed before the board
        // returns the item.
        data.CellWorldPosition = mergingItem.GetCell().Node.WorldPosition;
        mergingItem.SetPointerEnabled(true);
        mergingItem.Board.ReturnItemToCell(mergingItem);
    }
}

/*
 * Shows a merge of two board items. MergeItemInto raises the merge event, picks a position for a
 * possible extra item and lets session.SavedBoardMerger change the save. ShowMerge then replaces
 * the two old views with views of what is now saved, so it must run after the save has changed.
 * Effects, reports, selection and feature notices run through Log.RunAndLogErrors, so that an
 * error in one of them does not keep the new views from appearing.
 */
namespace RibbonRoom;

/// <summary>Merges two items. <see cref="SavedBoardMerger"/> changes the save, and then this class shows the merge.</summary>
public sealed class ItemMerger(
    BoardSession session,
    BoardGrid grid,
    BoardActionReports reports,
    ItemSelection selection,
    ItemPlacer placer,
    CloudAndBoxOpener cloudAndBoxOpener,
    MergeParticleController mergeEffects
)
{
    private void ShowMerge(SavedMerge merge, BoardPosition sourcePosition, BoardPosition targetPosition)
    {
        var target = targetPosition.Item!;
        // Remembered because the target's view is gone when PlayMergeEffects runs. For a jelly
        // target the break effect replaces the merge burst.
        var wasTargetInJelly = target.Entity.IsJelly;
        Log.RunAndLogErrors(() => reports.CountBoardActionInSession(CountedBoardAction.Merge));
        Log.RunAndLogErrors(() => PlayMergeStartEffects(target));
        // The old views go only after the start effects, which still read the target's node and
        // entity. The selection is kept because the merged item takes the target cell at once.
        placer.RemoveItemView(sourcePosition, keepsSelection: true);
        placer.RemoveItemView(targetPosition, keepsSelection: true);
        if (merge.Neighbor is { IsBubbled: true } bubble)
            Log.RunAndLogErrors(() => reports.ReportCreatedBubble(bubble));
        var mergedItem = placer.ShowSavedItem(targetPosition, ItemOrigin.Merged);
        Log.RunAndLogErrors(() => selection.SelectPositionUnlessPlayerDragsItem(targetPosition));
        if (mergedItem != null)
            Log.RunAndLogErrors(() => PlayMergeEffects(mergedItem, wasTargetInJelly));
        Log.RunAndLogErrors(NotifyFeaturesOfMerge);
        Log.RunAndLogErrors(() => cloudAndBoxOpener.ShowUnboxedItems(merge.UnboxedItems));
        // The extra item starts at the target cell and is thrown from there to its own cell.
        if (merge.Neighbor != null)
            placer.ShowSavedItem(grid.GetBoardPosition(merge.Neighbor.BoardIndex)!, ItemOrigin.BesideMerge, targetPosition.Cell.Node);
        session.SavePlayerData();
        // Raised here because the animator raises only MergeCompleted for a merged item, not the
        // placement events.
        if (mergedItem != null)
            ItemPlacementAnimator.RaiseItemPlacementStarted(mergedItem, ItemPlacementType.MERGE);
    }

    private void PlayMergeStartEffects(ItemController target)
    {
        mergeEffects.HideMergePartnerRing();
        if (target.Entity.IsJelly)
            mergeEffects.PlayJellyBreakEffect(target.Node.WorldPosition);
        PlayMergeSound(target.Entity.IsJelly, target.Entity.Level, target.Entity.SetID);
    }

    private void NotifyFeaturesOfMerge()
    {
        if (!session.IsEventBoard)
            session.Features.NotifyFeatures<IPlayerActionHandler>(nameof(IPlayerActionHandler.OnItemMerged), feature =>
                feature.OnItemMerged()
            );
    }

    private void PlayMergeEffects(ItemController mergedItem, bool wasTargetInJelly)
    {
        if (!wasTargetInJelly)
            mergeEffects.PlayMergeBurst(mergedItem);
        mergedItem.ItemEffectsController.CreateMaxLevelShineIfNeeded();
    }

    private static void PlayMergeSound(bool isJelly, int itemLevel, int itemSetId)
    {
        // Items of this set have their own sound, whatever their level and whether or not they are
        // in jelly.
        if (itemSetId == ItemSetIDs.VendingMachine)
            SoundEffects.Play(SoundController.Sounds.VendingMachine);
        else
            SoundEffects.Play(isJelly ? SoundController.Sounds.BoardItemRemoveJelly : SoundController.Sounds.BoardItemMerge, itemLevel);
    }

    public BoardItemData? GetMergedItemData(ItemControllerBase candidateItem) =>
        session.BoardData.GetMergeResult(candidateItem.Data.SetID, candidateItem.Entity.Level);

    public void MergeItemInto(ItemControllerBase item, ItemControllerBase target, BoardItemData merged)
    {
        var dragged = (ItemController)item;
        var hit = (ItemController)target;
        // Raised before the save changes, so that handlers still find both items on their cells.
        EventBus<BoardEvents.ItemsAboutToMerge>.Raise(new(dragged, hit, merged));
        var (sourcePosition, targetPosition) = (dragged.GetBoardPosition(), hit.GetBoardPosition());
        // The source cell counts as free because its item is about to leave it. This gives the
        // search a candidate even on a full board, and the null-forgiving operator relies on that.
        var neighborPosition = grid.FindFreePositionNearestTo(targetPosition.Coordinate, otherFreePosition: sourcePosition)!;
        var merge = session.SavedBoardMerger.Merge(
            sourcePosition.SavedPosition,
            targetPosition.SavedPosition,
            merged,
            neighborPosition.SavedPosition
        );
        ShowMerge(merge, sourcePosition, targetPosition);
    }

    public void OnMergeStarted(ItemControllerBase item, ItemControllerBase target) =>
        reports.ReportItemAction(ItemPointerInput.BoardActionType.Dezov, item.Entity.BoardIndex, target.Entity.BoardIndex, item.Data);
}

namespace RibbonRoom;

/// <summary>Merges two items. The save changes completely before the merge is shown.</summary>
public sealed class ItemMerger(
    BoardSession session,
    BoardGrid grid,
    BoardActionReports reports,
    ItemMarks itemMarks,
    ItemSelection selection,
    ItemPlacer placer,
    CloudAndBoxOpener cloudAndBoxOpener,
    MergeParticleController mergeEffects
)
{
    /// <summary>Returns true if dropping the first item on the second would merge them or charge a machine.</summary>
    public bool CanMergeItemsOrChargeMachine(ItemController itemController1, ItemController itemController2) =>
        itemController1.Drag.GetMergeOutcome(itemController2) is MergeOutcome.Merge or MergeOutcome.Charge;

    public bool TryFindMergePartners(ItemController itemController, out List<ItemController> mergePartners)
    {
        mergePartners = [.. grid.Items.Where(other => CanMergeItemsOrChargeMachine(itemController, other))];
        return mergePartners.Count > 0;
    }

    /// <summary>
    /// Replaces two saved items with their merged item. A bubble or an extra item may be added beside it, also on the cell of the dragged
    /// item.
    /// </summary>
    private Merge MergeInSave(ItemController source, ItemController target, BoardItemData mergedData)
    {
        var (sourcePosition, targetPosition) = (source.GetBoardPosition(), target.GetBoardPosition());
        var mergedEntity = MergeRules.CreateMergedItem((source.Data, source.Entity), (target.Data, target.Entity), mergedData);
        var neighborPosition = grid.FindFreePositionNearestTo(targetPosition.Coordinate, otherFreePosition: sourcePosition);
        var otherPositions = session.SavedPositions.FindAll(saved =>
            saved != sourcePosition.SavedPosition && saved != targetPosition.SavedPosition
        );
        BubbleRules bubbleRules = new(session.BoardData, session.SavedTasks.ActiveTasks, otherPositions);
        var bubble = neighborPosition == null ? null : bubbleRules.CreateBubbleAfterMerge(mergedEntity, session.User.Level);
        var canHaveExtraItem = neighborPosition != null && bubble == null && !session.IsEventBoard;
        var extraItem = canHaveExtraItem ? MergeRules.CreateExtraItemBesideMerge(mergedData, session.BoardData, session.User.Level) : null;

        List<(BoardPositionEntity, ItemEntity?)> changes =
        [
            (sourcePosition.SavedPosition, null),
            (targetPosition.SavedPosition, mergedEntity),
        ];
        if ((bubble ?? extraItem) is { } neighbor)
            changes.Add((neighborPosition!.SavedPosition, neighbor));
        BoardPositionEntity.SetItems([.. changes]);
        return new(sourcePosition, targetPosition, changes.Count > 2 ? neighborPosition : null, bubble);
    }

    private void ShowMerge(Merge merge, ItemController target)
    {
        var wasTargetInJelly = target.Entity.IsJelly;
        Log.RunAndLogErrors(() => reports.CountBoardActionInSession(CountedBoardAction.Merge));
        Log.RunAndLogErrors(() => PlayMergeStartEffects(target));
        placer.RemoveItemView(merge.SourcePosition, keepsSelection: true);
        placer.RemoveItemView(merge.TargetPosition, keepsSelection: true);
        if (merge.Bubble != null)
            Log.RunAndLogErrors(() => reports.ReportCreatedBubble(merge.Bubble));
        var mergedItem = placer.ShowSavedItem(merge.TargetPosition, ItemOrigin.Merged);
        Log.RunAndLogErrors(() => selection.SelectPositionUnlessPlayerDragsItem(merge.TargetPosition));
        if (mergedItem != null)
            Log.RunAndLogErrors(() => PlayMergeEffects(mergedItem, wasTargetInJelly));
        Log.RunAndLogErrors(NotifyFeaturesOfMerge);
        Log.RunAndLogErrors(() => cloudAndBoxOpener.OpenNeighborBoxes(merge.TargetPosition.Coordinate));
        if (merge.NeighborPosition != null)
            placer.ShowSavedItem(merge.NeighborPosition, ItemOrigin.BesideMerge, merge.TargetPosition.Cell.Node);
        session.SavePlayerData();
        if (mergedItem != null)
            ItemPlacementAnimator.RaiseItemPlacementStarted(mergedItem, ItemPlacementType.MERGE);
        itemMarks.HighlightDeliverableItems();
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
        EventBus<BoardEvents.ItemsAboutToMerge>.Raise(new(dragged, hit, merged));
        ShowMerge(MergeInSave(dragged, hit, merged), hit);
    }

    public void OnMergeStarted(ItemControllerBase item, ItemControllerBase target, BoardItemData merged)
    {
        reports.ReportItemAction(ItemPointerInput.BoardActionType.Dezov, item.Entity.BoardIndex, target.Entity.BoardIndex, item.Data);
        EventBus<BoardEvents.MergeAnimationStarted>.Raise(new((ItemController)item, (ItemController)target, merged));
    }

    /// <param name="NeighborPosition">The position of the bubble or extra item, if there is one.</param>
    private sealed record Merge(
        BoardPosition SourcePosition,
        BoardPosition TargetPosition,
        BoardPosition? NeighborPosition,
        ItemEntity? Bubble
    );
}

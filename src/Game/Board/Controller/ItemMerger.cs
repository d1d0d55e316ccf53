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
        itemController1.GetMergeOutcome(itemController2) is MergeOutcome.Merge or MergeOutcome.Charge;

    public bool TryFindMergePartners(ItemController itemController, out List<ItemController> mergePartners)
    {
        mergePartners = [.. grid.Items.Where(other => CanMergeItemsOrChargeMachine(itemController, other))];
        return mergePartners.Count > 0;
    }

    /// <summary>Replaces two items with their merged item. A bubble or an extra item may be added beside it.</summary>
    private void ReplaceWithMergedItem(ItemController source, ItemController target, BoardItemData mergedData)
    {
        var targetEntity = target.Entity;
        var sourcePosition = source.GetBoardPosition();
        var position = target.GetBoardPosition();
        var mergedEntity = MergeRules.CreateMergedItem(new(source.Data, source.Entity), new(target.Data, target.Entity), mergedData);
        List<(BoardPositionEntity, ItemEntity?)> changes = [(sourcePosition.SavedPosition, null), (position.SavedPosition, mergedEntity)];

        // A bubble or extra item may take the cell of the dragged item.
        var neighborPosition = grid.FindFreePositionNearestTo(position.Coordinate, otherFreePosition: sourcePosition);
        var otherPositions = session.SavedPositions.FindAll(saved =>
            saved != sourcePosition.SavedPosition && saved != position.SavedPosition
        );
        var bubble =
            neighborPosition == null ? null : CreateBubbleRules(otherPositions).CreateBubbleAfterMerge(mergedEntity, session.User.Level);
        var neighborEntity = neighborPosition == null ? null : bubble ?? TryCreateExtraItemBesideMerge(mergedData);
        if (neighborEntity != null)
            changes.Add((neighborPosition!.SavedPosition, neighborEntity));
        BoardPositionEntity.SetItems([.. changes]);

        FollowUp.Run(() => reports.CountBoardActionInSession(CountedBoardAction.Merge));
        FollowUp.Run(() => PlayMergeStartEffects(target));
        FollowUp.Run(() => placer.DestroyItemView(sourcePosition, keepsSelection: true));
        FollowUp.Run(() => placer.DestroyItemView(position, keepsSelection: true));
        if (bubble != null)
            FollowUp.Run(() => reports.ReportCreatedBubble(bubble));
        var mergedItem = placer.ShowSavedItem(position, ItemOrigin.Merged);
        FollowUp.Run(() => selection.SelectPositionUnlessPlayerDragsItem(position));
        if (mergedItem != null)
            FollowUp.Run(() => PlayMergeEffects(mergedItem, targetEntity));
        FollowUp.Run(NotifyFeaturesOfMerge);
        FollowUp.Run(() => cloudAndBoxOpener.OpenNeighborBoxes(position.Coordinate));
        if (neighborEntity != null)
            placer.ShowSavedItem(neighborPosition!, ItemOrigin.BesideMerge, position.Cell.Node);
        session.SavePlayerData();
        if (mergedItem != null)
            ItemPlacementAnimator.RaiseItemPlacementStarted(mergedItem, ItemController.PlacementType.MERGE);
        itemMarks.HighlightDeliverableItems();
    }

    private BubbleRules CreateBubbleRules(List<BoardPositionEntity> positions) =>
        new(session.BoardData, CurrentGame.Balance.BubblesConfigOfShownBoard, session.SavedTasks.ActiveTasks, positions);

    private void PlayMergeStartEffects(ItemController target)
    {
        mergeEffects.HideMergePartnerRing();
        if (target.Entity.IsJelly)
            mergeEffects.PlayJellyBreakEffect(target.Node.WorldPosition);
    }

    private void NotifyFeaturesOfMerge()
    {
        if (!session.IsEventBoard)
            session.Features.NotifyFeatures<IPlayerActionHandler>(nameof(IPlayerActionHandler.OnItemMerged), feature =>
                feature.OnItemMerged()
            );
    }

    private void PlayMergeEffects(ItemController mergedItem, ItemEntity targetEntity)
    {
        if (!targetEntity.IsJelly)
            mergeEffects.PlayMergeBurst(mergedItem);
        mergedItem.ItemEffectsController.CreateMaxLevelShineIfNeeded();
        PlayMergeSound(targetEntity.IsJelly, targetEntity.Level, targetEntity.SetID);
    }

    private static void PlayMergeSound(bool isJelly, int itemLevel, int itemSetId)
    {
        if (itemSetId == ItemSetIDs.VendingMachine)
            SoundEffects.Play(SoundController.Sounds.VendingMachine);
        else
            SoundEffects.Play(isJelly ? SoundController.Sounds.BoardItemRemoveJelly : SoundController.Sounds.BoardItemMerge, itemLevel);
    }

    private ItemEntity? TryCreateExtraItemBesideMerge(BoardItemData merged)
    {
        if (
            session.IsEventBoard
            || merged is CollectableBoardItem
            || merged.Level < CurrentGame.Balance.CollectablesConfig.ExtraItemMinLevel
        )
            return null;
        if (session.User.Level < session.BoardData.MinimumExtraItemGameplayLevel)
            return null;
        var extraItemData = CurrencyItemRules.Instance.FindExtraItemAfterMerge(session.BoardData);
        return extraItemData == null ? null : ItemEntityFactory.Create(extraItemData.ToItemInfo(), "extra");
    }

    public BoardItemData? GetMergedItemData(ItemControllerBase candidateItem) =>
        session.BoardData.GetMergeResult(candidateItem.Data.SetID, candidateItem.Entity.Level);

    public void MergeItemInto(ItemControllerBase item, ItemControllerBase target, BoardItemData merged)
    {
        var dragged = (ItemController)item;
        var hit = (ItemController)target;
        EventBus<BoardEvents.ItemsAboutToMerge>.Raise(new(dragged, hit, merged));
        ReplaceWithMergedItem(dragged, hit, merged);
    }

    public void OnMergeStarted(ItemControllerBase item, ItemControllerBase target, BoardItemData merged)
    {
        reports.ReportItemAction(ItemPointerInput.BoardActionType.Dezov, item.Entity.BoardIndex, target.Entity.BoardIndex, item.Data);
        EventBus<BoardEvents.MergeAnimationStarted>.Raise(new((ItemController)item, (ItemController)target, merged));
    }
}

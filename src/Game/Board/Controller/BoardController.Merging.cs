/*
 * Carries out a merge in two stages: the saved positions change first, in one SetItems call, and
 * the views, effects, sounds and events follow from that saved state. MergeItemInto raises
 * ItemsAboutToMerge while both items are still in place, then hands over to ReplaceWithMergedItem,
 * which creates the merged entity, decides whether a bubble or an extra item goes beside it, and
 * runs the visible steps. Old views have to go before the merged item is shown, because it takes
 * the target's position. The query methods change nothing on the board.
 */
namespace RibbonRoom;

public partial class BoardController
{
    /// <summary>Returns true if dropping the first item on the second would merge them or charge a machine.</summary>
    public bool CanMergeItemsOrChargeMachine(ItemController itemController1, ItemController itemController2) =>
        itemController1.GetMergeOutcome(itemController2) is MergeOutcome.Merge or MergeOutcome.Charge;

    public bool TryFindMergePartners(ItemController itemController, out List<ItemController> mergePartners)
    {
        // A machine that the item would charge counts as a partner too. The list is assigned even
        // when the result is false, and is then empty.
        mergePartners = [.. Items.Where(other => CanMergeItemsOrChargeMachine(itemController, other))];
        return mergePartners.Count > 0;
    }

    /// <summary>Replaces two items with their merged item. A bubble or an extra item may be added beside it.</summary>
    private void ReplaceWithMergedItem(ItemController source, ItemController target, BoardItemData mergedData)
    {
        // Kept for PlayMergeEffects, which runs after the target's view is gone but still needs
        // the jelly state, level and set that the target had before the merge.
        var targetEntity = target.Entity;
        var sourcePosition = source.GetBoardPosition();
        var position = target.GetBoardPosition();
        var mergedEntity = MergeRules.CreateMergedItem(new(source.Data, source.Entity), new(target.Data, target.Entity), mergedData);
        // Each entry pairs a saved position with its new content, and null empties it. The entries
        // are gathered first so that the neighbor can join the same SetItems call.
        List<(BoardPositionEntity, ItemEntity?)> changes = [(sourcePosition.SavedPosition, null), (position.SavedPosition, mergedEntity)];

        // A bubble or extra item may take the cell of the dragged item.
        var neighborPosition = FindFreePositionNearestTo(position.Coordinate, otherFreePosition: sourcePosition);
        // The two merging positions are left out by hand, because SetItems has not run yet and
        // they still hold the old items.
        var otherPositions = SavedPositions.FindAll(saved => saved != sourcePosition.SavedPosition && saved != position.SavedPosition);
        var bubble = neighborPosition == null ? null : CreateBubbleRules(otherPositions).CreateBubbleAfterMerge(mergedEntity, User.Level);
        // A bubble takes precedence: an extra item is tried only if there is a neighbor position
        // and no bubble was created. One merge therefore adds at most one item beside the merged
        // one.
        var neighborEntity = neighborPosition == null ? null : bubble ?? TryCreateExtraItemBesideMerge(mergedData);
        if (neighborEntity != null)
            changes.Add((neighborPosition!.SavedPosition, neighborEntity));
        BoardPositionEntity.SetItems([.. changes]);

        FollowUp.Run(() => CountBoardActionInSession(CountedBoardAction.Merge));
        FollowUp.Run(() => PlayMergeStartEffects(target));
        // Without keepsSelection, DestroyItemView would clear the selection whenever one of these
        // cells is selected, although the merged cell is selected a few steps later.
        FollowUp.Run(() => DestroyItemView(sourcePosition, keepsSelection: true));
        FollowUp.Run(() => DestroyItemView(position, keepsSelection: true));
        if (bubble != null)
            FollowUp.Run(() => ReportCreatedBubble(bubble));
        var mergedItem = ShowSavedItem(position, ItemOrigin.Merged);
        FollowUp.Run(() => SelectPositionUnlessPlayerDragsItem(position));
        // If no view could be shown, the merge effects and the placement event are left out, but
        // the merge is still saved and the neighbor still appears.
        if (mergedItem != null)
            FollowUp.Run(() => PlayMergeEffects(mergedItem, targetEntity));
        FollowUp.Run(NotifyFeaturesOfMerge);
        FollowUp.Run(() => OpenNeighborBoxes(position.Coordinate));
        if (neighborEntity != null)
            ShowSavedItem(neighborPosition!, ItemOrigin.BesideMerge, position.Cell.Node);
        SavePlayerData();
        if (mergedItem != null)
            RaiseItemPlacementStarted(mergedItem, ItemController.PlacementType.MERGE);
        HighlightDeliverableItems();
    }

    private BubbleRules CreateBubbleRules(List<BoardPositionEntity> positions) =>
        new(BoardData, Balance.BubblesConfigOfShownBoard, SavedTasks.ActiveTasks, positions);

    /// <summary>
    /// Has to run before the target's view is destroyed, since the jelly effect takes its place
    /// from the target's node.
    /// </summary>
    private void PlayMergeStartEffects(ItemController target)
    {
        MergeParticleController.HideMergePartnerRing();
        if (target.Entity.IsJelly)
            MergeParticleController.PlayJellyBreakEffect(target.Node.WorldPosition);
    }

    private void NotifyFeaturesOfMerge()
    {
        if (!IsEventBoard)
            Features.NotifyFeatures<IPlayerActionHandler>(nameof(IPlayerActionHandler.OnItemMerged), feature => feature.OnItemMerged());
    }

    private void PlayMergeEffects(ItemController mergedItem, ItemEntity targetEntity)
    {
        // A jelly target already had its own effect in PlayMergeStartEffects, so only other
        // targets get the burst.
        if (!targetEntity.IsJelly)
            MergeParticleController.PlayMergeBurst(mergedItem);
        mergedItem.ItemEffectsController.CreateMaxLevelShineIfNeeded();
        // Passes the target's level from before the merge: merging on an item of level 3 passes 3,
        // whatever level the merged item has.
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
        // A merged level equal to ExtraItemMinLevel is enough; one below it gives nothing. The
        // player's level is compared with its own minimum in the same way.
        if (IsEventBoard || merged is CollectableBoardItem || merged.Level < Balance.CollectablesConfig.ExtraItemMinLevel)
            return null;
        if (User.Level < BoardData.MinimumExtraItemGameplayLevel)
            return null;
        var extraItemData = CurrencyItemRules.Instance.FindExtraItemAfterMerge(BoardData);
        return extraItemData == null ? null : ItemEntityFactory.Create(extraItemData.ToItemInfo(), "extra");
    }

    /// <summary>
    /// Looks only at the candidate's set and level, so the result does not tell whether a
    /// particular second item fits it.
    /// </summary>
    public override BoardItemData? GetMergedItemData(ItemControllerBase candidateItem) =>
        BoardData.GetMergeResult(candidateItem.Data.SetID, candidateItem.Entity.Level);

    public override void MergeItemInto(ItemControllerBase item, ItemControllerBase target, BoardItemData merged)
    {
        var dragged = (ItemController)item;
        var hit = (ItemController)target;
        EventBus<BoardEvents.ItemsAboutToMerge>.Raise(new(dragged, hit, merged));
        ReplaceWithMergedItem(dragged, hit, merged);
    }

    /// <summary>
    /// Only reports and announces the merge. The saved positions and the views are changed by
    /// MergeItemInto.
    /// </summary>
    public override void OnMergeStarted(ItemControllerBase item, ItemControllerBase target, BoardItemData merged)
    {
        ReportItemAction(ItemPointerInput.BoardActionType.Dezov, item.Entity.BoardIndex, target.Entity.BoardIndex, item.Data);
        EventBus<BoardEvents.MergeAnimationStarted>.Raise(new((ItemController)item, (ItemController)target, merged));
    }
}

namespace RibbonRoom;

public partial class BoardController
{
    /// <summary>Returns true if dropping the first item on the second would merge them or charge a machine.</summary>
    public bool CanMergeItemsOrChargeMachine(ItemController itemController1, ItemController itemController2) =>
        MergeRules.GetMergeOutcome(itemController1, itemController2) is MergeOutcome.Merge or MergeOutcome.Charge;

    public bool TryFindMergePartners(ItemController itemController, out List<ItemController> mergePartners)
    {
        mergePartners = [.. Items.Where(other => CanMergeItemsOrChargeMachine(itemController, other))];
        return mergePartners.Count > 0;
    }

    /// <summary>Replaces two items with their merged item. A bubble or an extra item may be added beside it.</summary>
    private void ReplaceWithMergedItem(ItemController source, ItemController target, BoardItemData mergedData)
    {
        CountBoardActionInSession(CountedBoardAction.Merge);
        MergeParticleController.HideMergePartnerRing();
        if (target.Entity.IsJelly)
            MergeParticleController.PlayJellyBreakEffect(target.Node.WorldPosition);

        // Items lose their data when they are destroyed, so everything that is needed later is read now.
        var targetEntity = target.Entity;
        var position = target.GetBoardPosition();
        var mergedEntity = CreateMergedEntity(source, target, mergedData);

        // Both merged items are removed first, so that a bubble or an extra item can use their cells.
        RemoveItemAt(source.Entity.BoardIndex, keepsSelection: true);
        RemoveItemAt(position.Coordinate, keepsSelection: true);

        // The bubble or extra item is created before the merged item is added to the board. Otherwise, the merged item would be counted
        // twice when the game checks whether a task needs a second copy.
        var neighborEntity = TryCreateBubbleBesideMerge(mergedEntity, position.Coordinate)
            ?? TryCreateExtraItemBesideMerge(mergedData, position.Coordinate);

        var mergedItem = AddItem(mergedEntity, ItemOrigin.Merged)!;
        SelectPositionUnlessPlayerDragsItem(position);
        PlayMergeEffects(mergedItem, targetEntity);
        NotifyFeaturesOfMerge();
        OpenNeighborBoxes(position.Coordinate);
        if (neighborEntity != null)
            AddItem(neighborEntity, ItemOrigin.BesideMerge, position.Cell.Node);
        SavePlayerData();
        RaiseItemPlacementStarted(mergedItem, ItemController.PlacementType.MERGE);
        HighlightDeliverableItems();
    }

    private static ItemEntity CreateMergedEntity(ItemController source, ItemController target, BoardItemData mergedData)
    {
        var merged = ItemEntityFactory.CreateMergedItem(source.Entity, target.Entity, mergedData.ToItemInfo().ToSavedItem());
        if (target.Data is MachineBoardItem)
            merged.CurrentTaskIndex = target.Entity.CurrentTaskIndex;
        if (mergedData is PerishableSpawnerBoardItem { IsTokenBased: true })
        {
            var isMachineCompletedByChargeItem = target.Data is ChargeableBoardItem;
            merged.CurrentCapacity = isMachineCompletedByChargeItem ? MergeRules.GetMachineChargeFromItem(source) : 0;
        }
        return merged;
    }

    private void NotifyFeaturesOfMerge()
    {
        if (!IsEventBoard)
            Features.NotifyFeatures<IPlayerActionHandler>(nameof(IPlayerActionHandler.OnItemMerged), feature => feature.OnItemMerged());
    }

    private void PlayMergeEffects(ItemController mergedItem, ItemEntity targetEntity)
    {
        if (!targetEntity.IsJelly)
            MergeParticleController.PlayMergeBurst(mergedItem);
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

    private Coordinate? FindNearestOtherFreeCell(Coordinate mergeCell)
    {
        var freeCells = GetFreeCoordinatesNearestFirst(mergeCell).FindAll(cell => cell != mergeCell);
        return freeCells.Count > 0 ? freeCells[0] : null;
    }

    private ItemEntity? TryCreateExtraItemBesideMerge(BoardItemData merged, Coordinate mergeCell)
    {
        if (IsEventBoard || merged is CollectableBoardItem || merged.Level < Balance.CollectablesConfig.ExtraItemMinLevel)
            return null;
        if (User.Level < BoardData.MinimumExtraItemGameplayLevel)
            return null;
        if (FindNearestOtherFreeCell(mergeCell) is not { } cell)
            return null;
        var extraItemData = CurrencyItemRules.Instance.FindExtraItemAfterMerge(BoardData);
        return extraItemData == null ? null : ItemEntityFactory.Create(extraItemData.ToItemInfo(), "extra", cell);
    }

    public override BoardItemData? GetMergedItemData(ItemControllerBase candidateItem) =>
        BoardData.GetMergeResult(candidateItem.Data.SetID, candidateItem.Entity.Level);

    public override void MergeItemInto(ItemControllerBase item, ItemControllerBase target, BoardItemData merged)
    {
        var dragged = (ItemController)item;
        var hit = (ItemController)target;
        hit.SelectNextItemWantedByMachine();
        EventBus<BoardEvents.ItemsAboutToMerge>.Raise(new(dragged, hit, merged));
        ReplaceWithMergedItem(dragged, hit, merged);
    }

    public override void OnMergeStarted(ItemControllerBase item, ItemControllerBase target, BoardItemData merged)
    {
        ReportItemAction(ItemPointerInput.BoardActionType.Dezov, item.Entity.BoardIndex, target.Entity.BoardIndex, item.Data);
        EventBus<BoardEvents.MergeAnimationStarted>.Raise(new((ItemController)item, (ItemController)target, merged));
    }
}

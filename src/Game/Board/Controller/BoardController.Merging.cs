namespace RibbonRoom;

public partial class BoardController
{
    /// <summary>Whether dropping the first item on the second would merge or charge.</summary>
    public bool CanMergeOrCharge(ItemController itemController1, ItemController itemController2) =>
        MergeRules.GetOutcome(itemController1, itemController2) is MergeOutcome.Merge or MergeOutcome.Charge;

    public bool TryFindMergePartners(ItemController itemController, out List<ItemController> candidates)
    {
        candidates = [.. Items.Where(other => CanMergeOrCharge(itemController, other))];
        return candidates.Count > 0;
    }

    /// <summary>Both items go first, so their cells count as free for a bubble or extra item.</summary>
    private void ReplaceWithMergedItem(ItemController source, ItemController target, BoardItemData itemData)
    {
        var boardPosition = target.GetPosition();
        CountSessionAction(SessionAction.Merge);
        MergeParticleController.HideMergePartnerRing();
        var (dragged, hit, cell) = (source.Entity, target.Entity, boardPosition.Coordinate);
        if (hit.IsJelly)
            MergeParticleController.PlayJellyBreakEffect(target.Node.WorldPosition);
        var charge = target.Data is BoardItemChargeable ? MergeRules.GetChargeAmount(source) : 0;
        var taskIndex = target.Data is BoardItemProgressive ? hit.CurrentTaskIndex : 0;
        DestroyItemAt(dragged.BoardIndex, keepsSelection: true);
        DestroyItemAt(cell, keepsSelection: true);

        var entity = ItemEntityFactory.CreateMerged(dragged, hit, itemData.ToItemInfo().ToSavedItemInfo());
        entity.CurrentTaskIndex = taskIndex;
        if (itemData is BoardItemPerishableSpawner { IsTokenBased: true })
            entity.CurrentCapacity = charge;
        // Once it lay there, the merged item would count twice for an order.
        var followUp = TryCreateBubble(entity, cell) ?? TryCreateExtraItem(itemData, cell);

        var merged = AddItem(entity, ItemOrigin.Merged)!;
        SelectAfterLanding(boardPosition);
        if (!hit.IsJelly)
            MergeParticleController.PlayMergeBurst(merged);
        merged.ItemParticleController.CreateMaxLevelShineIfNeeded();
        PlayMergeSound(hit.IsJelly, hit.Level, hit.SetID);
        if (!IsEventBoard)
            Features.NotifyFeatures<IPlayerActionHandler>(nameof(IPlayerActionHandler.OnItemMerged), feature => feature.OnItemMerged());
        foreach (var box in GetOpenableNeighborBoxes(cell))
            box.Unbox(withAnimation: true);
        if (followUp != null)
            AddItem(followUp, ItemOrigin.BesideMerge, boardPosition.Cell.Node);
        Save();
        RaisePlacementStarted(merged, ItemController.PositionUpdateType.MERGE);
        HighlightDeliverableCells();
    }

    private static void PlayMergeSound(bool isJelly, int level, int setID)
    {
        if (setID == ItemSetIDs.VendingMachine)
            SoundEffects.Play(SoundController.Sounds.VendingMachine);
        else
            SoundEffects.Play(isJelly ? SoundController.Sounds.BoardItemRemoveJelly : SoundController.Sounds.BoardItemMerge, level);
    }

    private Coordinate? FindFreeCellNear(Coordinate mergeCell) =>
        GetFreeCoordinatesByDistance(mergeCell).FindAll(cell => cell != mergeCell) is [var nearest, ..] ? nearest : null;

    private ItemEntity? TryCreateExtraItem(BoardItemData merged, Coordinate targetCoordinate)
    {
        if (IsEventBoard || merged is BoardItemCollectable || merged.Level < Balance.BalanceCollectableConfig.ExtraItemMinLevel)
            return null;
        if (User.Level < BoardData.MinimumExtraItemGameplayLevel || FindFreeCellNear(targetCoordinate) is not { } cell)
            return null;
        return CollectableManager.Instance.GetExtraItemOnMerge(BoardData) is { } extra
            ? ItemEntityFactory.Create(extra.ToItemInfo(), "extra", cell)
            : null;
    }
}

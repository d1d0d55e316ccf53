namespace RibbonRoom;

public partial class BoardController
{
    /// <summary>Whether dropping the first item on the second would merge or charge.</summary>
    public bool IsMergeAvailable(ItemController itemController1, ItemController itemController2) =>
        MergeRules.Judge(itemController1, itemController2) is MergeOutcome.Merge or MergeOutcome.Charge;

    public bool TryFindPartners(ItemController itemController, out List<ItemController> candidates)
    {
        candidates = [.. Items.Where(other => IsMergeAvailable(itemController, other))];
        return candidates.Count > 0;
    }

    /// <summary>Both items go first, so their cells count as free for a bubble or extra item.</summary>
    private void MergeItems(ItemController source, ItemController target, BoardItemData itemData)
    {
        var boardPosition = target.GetPosition();
        CountInSession(SessionAction.Merge);
        MergeParticleController.StopPreMergeParticle();
        var (dragged, hit, cell) = (source.Entity, target.Entity, boardPosition.Index);
        if (hit.IsJelly)
            MergeParticleController.CreateJellyDestroyParticle(target.Node.WorldPosition);
        var charge = target.Data is BoardItemChargeable ? MergeRules.ChargeOf(source) : 0;
        var taskIndex = target.Data is BoardItemProgressive ? hit.CurrentTaskIndex : 0;
        DestroyItemAt(dragged.BoardIndex, keepsSelection: true);
        DestroyItemAt(cell, keepsSelection: true);

        var entity = ItemEntityFactory.Merge(dragged, hit, itemData.ToItemInfo().AsHeld());
        entity.CurrentTaskIndex = taskIndex;
        if (itemData is BoardItemPerishableSpawner { IsTokenBased: true })
            entity.CurrentCapacity = charge;
        // Once it lay there, the merged item would count twice for an order.
        var followUp = TryMakeBubble(entity, cell) ?? TryMakeExtraItem(itemData, cell);

        var merged = Bring(entity, ItemOrigin.Merged)!;
        SelectAfterLanding(boardPosition);
        if (!hit.IsJelly)
            MergeParticleController.CreateAfterMergeParticle(merged);
        merged.ItemParticleController.TryCreateLastLevelShiningParticle();
        PlayMergeSound(hit.IsJelly, hit.Level, hit.SetID);
        if (!IsEventBoard)
            Features.Tell<ITaskProgressHandler>(nameof(ITaskProgressHandler.MergeItem), feature => feature.MergeItem());
        foreach (var box in BoxesBeside(cell))
            box.Unbox(withAnimation: true);
        if (followUp != null)
            Bring(followUp, ItemOrigin.BesideMerge, boardPosition.Cell.Node);
        Save();
        AnnounceStart(merged, ItemController.PositionUpdateType.MERGE);
        LightDoneableCells();
    }

    private static void PlayMergeSound(bool isJelly, int level, int setID)
    {
        if (setID == ItemSetIDs.VendingMachine)
            SoundRaiser.Raise(SoundController.Sounds.VendingMachine);
        else
            SoundRaiser.Raise(isJelly ? SoundController.Sounds.BoardItemRemoveJelly : SoundController.Sounds.BoardItemMerge, level);
    }

    private Coordinate? FreeCellBeside(Coordinate mergeCell) =>
        GetAvailableCellCoordinates(mergeCell).FindAll(cell => cell != mergeCell) is [var nearest, ..] ? nearest : null;

    private ItemEntity? TryMakeExtraItem(BoardItemData merged, Coordinate targetCoordinate)
    {
        if (IsEventBoard || merged is BoardItemCollectable || merged.Level < Balance.BalanceCollectableConfig.ExtraItemMinLevel)
            return null;
        if (User.Level < BoardData.MinimumExtraItemGameplayLevel || FreeCellBeside(targetCoordinate) is not { } cell)
            return null;
        return CollectableManager.Instance.GetExtraItemOnMerge(BoardData) is { } extra
            ? ItemEntityFactory.Make(extra.ToItemInfo(), "extra", cell)
            : null;
    }
}

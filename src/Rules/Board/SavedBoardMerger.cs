namespace RibbonRoom;

/// <summary>Merges items of a saved board, and charges its machines. <see cref="MergeRules"/> decides whether that is possible.</summary>
public sealed class SavedBoardMerger(ISavedBoard save, BoardData board)
{
    /// <summary>
    /// Replaces two items with their merged item. A bubble or a small extra item may appear beside it, and on an event board the boxes
    /// beside it open.
    /// </summary>
    /// <param name="neighborPosition">The position for a bubble or an extra item. It may be the one that the dragged item leaves.</param>
    public SavedMerge Merge(
        BoardPositionEntity dragged,
        BoardPositionEntity target,
        BoardItemData mergedData,
        BoardPositionEntity neighborPosition
    )
    {
        var merged = CreateMergedItem(dragged.Item!, target.Item!, mergedData);
        var otherPositions = save.Positions.FindAll(position => position != dragged && position != target);
        BubbleRules bubbleRules = new(board, save.Tasks.ActiveTasks, otherPositions);
        var neighbor = bubbleRules.CreateBubbleAfterMerge(merged, CurrentGame.PlayerLevel) ?? CreateExtraItem(mergedData);

        ItemStartState.Initialize(merged, board);
        BoardPositionEntity.SetItems((dragged, null), (target, merged));
        if (neighbor != null)
            BoardPositionEntity.SetItems((neighborPosition, ItemStartState.Initialize(neighbor, board)));
        return new(neighbor, new EventBoardBoxes(save, board).OpenBoxesBeside(target));
    }

    /// <summary>Adds the charge of an item to a machine. The item disappears.</summary>
    public void ChargeMachine(BoardPositionEntity chargeItem, ItemEntity machine)
    {
        var charge = MergeRules.GetMachineChargeOfItem(GetData(chargeItem.Item!));
        switch (GetData(machine))
        {
            case PerishableSpawnerBoardItem { Config.ChargedCapacity: var fullCapacity }:
                machine.CurrentCapacity = Math.Min(machine.CurrentCapacity + charge, fullCapacity);
                break;
            case ChargeableBoardItem:
                machine.ChargeAmount += charge;
                break;
        }
        chargeItem.RemoveItemAndItemUnderCloud();
    }

    private ItemEntity CreateMergedItem(ItemEntity dragged, ItemEntity target, BoardItemData mergedData)
    {
        var merged = ItemEntityFactory.CreateMergedItem(dragged, target, mergedData.ToItemInfo().ToSavedItem());
        var targetData = GetData(target);
        if (targetData is MachineBoardItem machine)
            merged.CurrentTaskIndex = machine.Config.GetNextGoalNumber(target.CurrentTaskIndex);
        if (mergedData is PerishableSpawnerBoardItem { IsTokenBased: true })
        {
            var isMachineCompletedByChargeItem = targetData is ChargeableBoardItem;
            merged.CurrentCapacity = isMachineCompletedByChargeItem ? MergeRules.GetMachineChargeOfItem(GetData(dragged)) : 0;
        }
        return merged;
    }

    /// <summary>Creates the small item that appears beside a merged item of a high level. Returns null if there is none.</summary>
    private ItemEntity? CreateExtraItem(BoardItemData merged)
    {
        if (board.IsEventBoard() || CurrentGame.PlayerLevel < board.MinimumExtraItemGameplayLevel)
            return null;
        if (merged is CollectableBoardItem || merged.Level < CurrentGame.Balance.CollectablesConfig.ExtraItemMinLevel)
            return null;
        var extraItemData = CurrencyItemRules.Instance.FindExtraItemAfterMerge(board);
        return extraItemData == null ? null : ItemEntityFactory.Create(extraItemData.ToItemInfo(), "extra");
    }

    private BoardItemData GetData(ItemEntity item) => board.GetItemData(item.ToItemInfo())!;
}

/// <summary>What a merge has changed, apart from the two items.</summary>
/// <param name="Neighbor">The bubble or extra item that has appeared beside the merged item, if there is one.</param>
/// <param name="UnboxedItems">The items whose boxes have opened.</param>
public sealed record SavedMerge(ItemEntity? Neighbor, List<ItemEntity> UnboxedItems);

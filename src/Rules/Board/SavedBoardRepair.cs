namespace RibbonRoom;

/// <summary>Creates the missing parts of a board's save, and repairs items that older versions saved.</summary>
public sealed class SavedBoardRepair(ISavedBoard save, PlayerSave player, BoardData board)
{
    public BoardPositionEntity GetOrCreateSavedPosition(Coordinate coordinate)
    {
        var index = board.GetCellIndex(coordinate);
        var isFirstUnsavedPosition = index == save.Positions.Count;
        if (isFirstUnsavedPosition)
            save.Positions.Add(CreateInitialPosition(coordinate));
        save.Positions[index] ??= new BoardPositionEntity(coordinate);
        var saved = save.Positions[index];
        saved.Cell ??= new BoardCellEntity(coordinate);
        saved.Cell.BoardIndex = coordinate;
        saved.Index = coordinate;
        return saved;
    }

    private BoardPositionEntity CreateInitialPosition(Coordinate coordinate)
    {
        var initial = board.GetInitialCellData(board.GetCellIndex(coordinate));

        // If the save has lost its cells, it may still list this cloud as opened. The cell is then created without the cloud.
        var isUnderCloud = initial.IsCellLocked && (save != player || !player.OpenedCloudLevels.Contains(initial.UnlockLevel));
        if (isUnderCloud)
            return new BoardPositionEntity(coordinate, CreateCellUnderCloud(initial, coordinate), item: null);
        var item = initial.ContainsItem() ? ItemEntityFactory.Create(initial, coordinate) : null;
        return new BoardPositionEntity(coordinate, new BoardCellEntity(coordinate), item);
    }

    private static BoardCellEntity CreateCellUnderCloud(InitialCellData initial, Coordinate coordinate)
    {
        var (itemSetId, itemLevel) = initial.IsItemPresent ? (initial.SetID, initial.LevelID) : (0, 0);
        return new(initial.UnlockLevel, coordinate, itemLevel, itemSetId, initial.IsItemLocked, initial.IsItemBoxed);
    }

    /// <summary>
    /// Returns the replacement for an item that no longer exists: the last item of its set, or a gem if the set no longer exists. Items of
    /// past daily challenges are not replaced.
    /// </summary>
    private BoardItemData? FindReplacementForUnknownItem(int itemSetId)
    {
        var itemSet = board.GetItemSet(itemSetId);
        if (itemSet is { Items.Count: > 0 })
            return itemSet.Items[^1];
        return WonItems.IsDailyChallengeItem(itemSetId) ? null : board.GetItemData((int)CollectableType.Gem, 1);
    }

    public ItemEntity? ReplaceUnknownItem(BoardPositionEntity saved)
    {
        var replacement = FindReplacementForUnknownItem(saved.Item!.SetID);
        if (replacement == null)
            return null;
        saved.Item = ItemEntityFactory.CreateReplacementItem(saved.Item, replacement.ToItemInfo().ToSavedItem());
        saved.Cell.LockedItemSetID = replacement.SetID;
        saved.Cell.LockedItemLevel = replacement.Level;
        return saved.Item;
    }

    /// <summary>Moves items that lie outside the board to the rewards area. This happens if an update has made the board smaller.</summary>
    public void MoveOutOfBoundsItemsToRewardsArea()
    {
        var cellCount = board.ColumnCount * board.RowCount;
        if (save.Positions.Count <= cellCount)
            return;
        foreach (var position in save.Positions.Skip(cellCount))
        {
            var item = position?.Item;
            if (item != null && !item.IsInBubbleOrBox() && !item.RepresentsNoItem())
                save.RewardsAreaItems.Add(new(item.SetID, item.Level));
        }
        save.Positions.RemoveRange(cellCount, save.Positions.Count - cellCount);
        EventRaiser.RequestPlayerDataSave();
    }

    public void ReplaceUnknownRewardsAreaItems()
    {
        var unknown = save.RewardsAreaItems.FindAll(reward => board.GetItemData(reward.SetID, reward.Level) == null);
        foreach (var reward in unknown)
        {
            if (FindReplacementForUnknownItem(reward.SetID) is { } data)
            {
                reward.SetID = data.SetID;
                reward.Level = data.Level;
            }
            else
                save.RewardsAreaItems.Remove(reward);
        }
        if (unknown.Count > 0)
            EventRaiser.RequestPlayerDataSave();
    }

    public void RepairInventory()
    {
        var inventory = save.Inventory;
        var unknownItems = inventory.InventoryItems.FindAll(item => board.GetItemData(item.SetID, item.Level) == null);
        foreach (var item in unknownItems)
        {
            var replacement = FindReplacementForUnknownItem(item.SetID);
            if (replacement == null)
            {
                var deletedSetId = item.SetID;
                inventory.RemoveItemsOfSet(deletedSetId);
                continue;
            }
            item.SetID = replacement.SetID;
            item.Level = replacement.Level;
            item.CurrentTaskIndex = 0;
            item.BoardIndex = Coordinate.zero;
            item.IsJelly = false;
            item.IsBoxed = false;
        }
    }

    /// <summary>Adds the history of items that older versions saved without it.</summary>
    public void AddMissingItemOriginHistories()
    {
        foreach (var reward in save.RewardsAreaItems)
            reward.AddOriginHistoryIfMissing();
        foreach (var item in save.Positions.Select(position => position?.Item).Concat(save.Inventory.InventoryItems))
            item?.AddOriginHistoryIfMissing();
    }
}

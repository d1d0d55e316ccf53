namespace RibbonRoom;

// Finds the items that tasks require and moves them to the task card.
public partial class BoardController
{
    /// <summary>
    /// Animates the delivered items from their cells to the task card. The animation also counts as completed if an item is destroyed on
    /// the way.
    /// </summary>
    public Task FlyItemsToTaskCard(List<Coordinate> coordinates, TaskCardController card)
    {
        var positions = coordinates.ConvertAll(GetBoardPosition).FindAll(position => position?.Item != null);
        List<Task> flights = [];
        foreach (var (goalIndex, position) in positions.Index())
        {
            var item = PrepareItemForFlightToTaskCard(position!);
            flights.Add(item.FlyToTaskCard(card, goalIndex));
        }
        return Task.WhenAll(flights);
    }

    public bool DoesItemMatchTaskGoal(ItemController item, TaskGoal goalItem) => item.Entity.ToItemInfo() == goalItem.ToSavedItem();

    /// <summary>
    /// For each item that the tasks require, returns the position index of a matching item on the board. Missing items are left out.
    /// Returns null if all are missing.
    /// </summary>
    public List<int>? FindPositionIndexesOfTaskItems(List<TaskCardController> tasks)
    {
        var requiredItems = tasks.SelectMany(card => card.CustomerTask.GetRequiredItems());
        var indexes = requiredItems.Select(FindPositionIndexOfDeliverableItem).Where(index => index >= 0).ToList();
        return indexes.Count > 0 ? indexes : null;
    }

    private int FindPositionIndexOfDeliverableItem(ItemInfo itemInfo) =>
        _positions.FindIndex(position =>
            position.Item?.Entity is { } item && !item.IsInJellyOrBubbleOrBox() && item.ToItemInfo() == itemInfo
        );

    /// <summary>
    /// Returns the item level that the player would reach by merging all items of a set. If some items would be left over, the result is
    /// not a whole number.
    /// </summary>
    public float GetLevelIfAllItemsWereMerged(int itemSetId)
    {
        if (PlayerSave == null)
            return -1;
        var levelsOnBoardAndUnderClouds = SavedPositions
            .Where(saved => saved.Item?.SetID == itemSetId || saved.Cell.LockedItemSetID == itemSetId)
            .Select(saved => saved.Item?.Level ?? saved.Cell.LockedItemLevel);
        var levelsInRewards = GetRewardsAreaItems().Where(reward => reward.SetID == itemSetId).Select(reward => reward.Level);
        var levelsInInventory = GetInventoryEntity().InventoryItems.Where(item => item.SetID == itemSetId).Select(item => item.Level);
        var mergePoints = levelsOnBoardAndUnderClouds.Concat(levelsInRewards).Concat(levelsInInventory).Sum(level => MathF.Pow(2, level));
        return mergePoints == 0 ? 0 : MathF.Log2(mergePoints);
    }

    private ItemController PrepareItemForFlightToTaskCard(BoardPosition position)
    {
        var item = position.Item!;
        item.RemoveJelly();
        if (item.ItemRuntimeData.DragLock)
            item.CancelDrag();
        item.FinishItemAnimations();
        position.Cell.HideDeliverableItemHighlight();
        if (SelectedPosition == position)
            position.Cell.Deselect();
        item.ItemRuntimeData.SpawnLock = true;
        item.SetPointerEnabled(false);
        ReportItemAction(ItemPointerInput.BoardActionType.Task, position.Coordinate, TaskCardNameForAnalytics, item.Data);
        return item;
    }
}

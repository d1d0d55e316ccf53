namespace RibbonRoom;

/// <summary>Finds the player's items that no open task needs.</summary>
public class UnneededItemFinder(PlayerSave playerSave)
{
    /// <param name="completedTask">A task that is no longer open, but whose items have not been removed yet.</param>
    public List<ItemInfo> GetItemsNotNeededByTasks(CustomerTask? completedTask = null)
    {
        var items = GetOwnedItems();
        HashSet<CustomerTask> tasks = [.. playerSave.BoardTask.ActiveTasks];
        if (completedTask != null)
            tasks.Add(completedTask);
        var goals = tasks.SelectMany(task => task.GetRequiredItems());
        foreach (var goal in goals.OrderBy(goal => (goal.SetID, goal.Level)))
            RemoveItemsNeededForGoal(items, goal);
        return items;
    }

    /// <summary>
    /// Removes the required item itself or, if the player does not have it, lower items that merge into it, starting with the lowest level.
    /// </summary>
    private static void RemoveItemsNeededForGoal(List<ItemInfo> items, ItemInfo requiredItem)
    {
        var candidates = items.FindAll(item => item.SetID == requiredItem.SetID && item.Level <= requiredItem.Level);
        long missingLevelOneItems = MergeRules.CountLevelOneItems(requiredItem.Level);
        var requiredItemFirstThenLowest = candidates.OrderBy(item => item.Level == requiredItem.Level ? 0 : item.Level);
        foreach (var item in requiredItemFirstThenLowest)
        {
            long levelOneItemCount = MergeRules.CountLevelOneItems(item.Level);
            if (levelOneItemCount > missingLevelOneItems)
                continue;
            missingLevelOneItems -= levelOneItemCount;
            items.Remove(item);
        }
    }

    private List<ItemInfo> GetOwnedItems()
    {
        var itemsOnBoard = playerSave.GetOwnedItems(ItemPlaces.AccessibleOnBoard).ToList();
        var inventory = playerSave.GetOwnedItems(ItemPlaces.Inventory).ToList();
        var rewards = playerSave.GetOwnedItems(ItemPlaces.RewardsArea).ToList();
        List<ItemInfo> items = [.. itemsOnBoard, .. inventory, .. rewards];
        LogManager.Log(
            $"[PlayerItemAnalyzer] CollectAllItems: Board={itemsOnBoard.Count}, Inventory={inventory.Count}, Rewards={rewards.Count}, "
                + $"Total={items.Count}"
        );
        return items;
    }
}

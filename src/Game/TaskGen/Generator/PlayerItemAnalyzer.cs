namespace RibbonRoom;

/// <summary>Tells which of the player's items the open tasks leave over.</summary>
public class PlayerItemAnalyzer(BoardEntity boardEntity)
{
    /// <param name="completedTask">Has left the open tasks, but her things have not been taken yet.</param>
    public List<ItemInfo> GetItemsNotNeededByTasks(BoardTaskItem? completedTask = null)
    {
        var items = CollectAllItems();
        HashSet<BoardTaskItem> tasks = [.. boardEntity.BoardTask.ActiveTasks];
        if (completedTask != null)
            tasks.Add(completedTask);
        var goals = tasks.SelectMany(task => task.GetRequiredItems());
        foreach (var goal in goals.OrderBy(goal => (goal.SetID, goal.Level)))
            RemoveItemsNeededForGoal(items, goal);
        return items;
    }

    /// <summary>A goal claims the very item or, without it, as many lower ones as fit into it, the lowest first.</summary>
    private static void RemoveItemsNeededForGoal(List<ItemInfo> items, ItemInfo goal)
    {
        var candidates = items.FindAll(item => item.SetID == goal.SetID && item.Level <= goal.Level);
        long missing = MergeCalculator.GetLevelOneItemCount(goal.Level);
        foreach (var item in candidates.OrderBy(item => item.Level == goal.Level ? 0 : item.Level))
        {
            long value = MergeCalculator.GetLevelOneItemCount(item.Level);
            if (value > missing)
                continue;
            missing -= value;
            items.Remove(item);
        }
    }

    private List<ItemInfo> CollectAllItems()
    {
        var itemsOnBoard = boardEntity.Positions.Select(position => position.GetActiveItem()).OfType<ItemEntity>().ToList();
        var inventory = boardEntity.Inventory.InventoryItems;
        var rewards = boardEntity.User.ActiveRewards;
        List<ItemInfo> items =
        [
            .. itemsOnBoard.Select(item => item.ToItemInfo()),
            .. inventory.Select(item => item.ToItemInfo()),
            .. rewards.Select(reward => reward.ToItemInfo()),
        ];
        LogManager.Log(
            $"[PlayerItemAnalyzer] CollectAllItems: Board={itemsOnBoard.Count}, Inventory={inventory.Count}, Rewards={rewards.Count}, "
                + $"Total={items.Count}"
        );
        return items;
    }
}

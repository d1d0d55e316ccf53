namespace RibbonRoom;

/// <summary>
/// How close the player is to completing the open tasks. Two items merge into one of the next level, so an item of a lower level counts as
/// a part of the required item.
/// </summary>
/// <param name="TotalProgress">The progress of all tasks together, from 0 to 1. Each item counts only once.</param>
/// <param name="TaskProgressText">The progress of each task, separated by commas.</param>
public sealed record ActiveTaskProgress(float TotalProgress, string TaskNumbersText, string TaskProgressText)
{
    // The types of tasks in TaskNumbersText and TaskProgressText, and how many tasks of these types are reported: six ordinary tasks, and
    // one task of each other kind.
    private static readonly (int Count, BoardTaskType[] Types)[] ReportedTaskCountsAndTypes =
    [
        (6, [BoardTaskType.Default, BoardTaskType.GemIndex]),
        (1, [BoardTaskType.Short, BoardTaskType.Sweeper]),
        (1, [BoardTaskType.Special]),
        (1, [BoardTaskType.TimeLimited]),
    ];

    public static ActiveTaskProgress Calculate(PlayerSave player)
    {
        var tasks = player.BoardTask.ActiveTasks;
        var goalsBySetId = tasks.SelectMany(task => task.SplitIntoSingleItemGoals()).ToLookup(goal => goal.ItemSet);
        var items = GetOwnedItemsForGoals(player, goalsBySetId);
        var reportedTasks = ReportedTaskCountsAndTypes.SelectMany(group => PickTasksToReport(tasks, group.Count, group.Types)).ToList();
        return new(
            GetTotalProgress(goalsBySetId, items),
            string.Join(',', reportedTasks.Select(task => $"{task?.TaskNo}")),
            string.Join(',', reportedTasks.Select(task => GetProgressText(task, items)))
        );
    }

    private static List<ItemInfo> GetOwnedItemsForGoals(PlayerSave player, ILookup<int, TaskGoal> goalsBySetId) =>
        player
            .Positions.Select(position => position.Item)
            .Concat(player.Inventory.InventoryItems)
            .Where(item => item is { IsJelly: false, IsBubbled: false } && goalsBySetId.Contains(item.SetID))
            .Select(item => item.ToItemInfo())
            .ToList();

    private static float GetTotalProgress(ILookup<int, TaskGoal> goalsBySetId, List<ItemInfo> items)
    {
        float totalNeededWeight = 0,
            totalHeldWeight = 0;
        foreach (var goalsOfSet in goalsBySetId)
        {
            float neededWeight = goalsOfSet.Sum(goal => MergeRules.CountLevelOneItems(goal.ItemLevel));
            int maxLevel = goalsOfSet.Max(goal => goal.ItemLevel);
            var usableItems = items.Where(item => item.SetID == goalsOfSet.Key && item.Level <= maxLevel);
            float heldWeight = usableItems.Sum(item => MergeRules.CountLevelOneItems(item.Level));
            totalNeededWeight += neededWeight;
            totalHeldWeight += Math.Min(neededWeight, heldWeight);
        }
        return totalNeededWeight == 0 ? 0 : totalHeldWeight / totalNeededWeight;
    }

    private static string GetProgressText(CustomerTask? task, List<ItemInfo> items) =>
        task == null ? "" : FormattableString.Invariant($"{GetTaskProgress(task, items):0.000}");

    private static IEnumerable<CustomerTask?> PickTasksToReport(List<CustomerTask> tasks, int count, BoardTaskType[] types)
    {
        var pickedTasks = types.SelectMany(type => tasks.Where(task => task.BoardTaskType == type)).Take(count).ToList();
        var emptyPlaces = Enumerable.Repeat<CustomerTask?>(null, count - pickedTasks.Count);
        return pickedTasks.Concat(emptyPlaces);
    }

    /// <summary>
    /// Returns the progress of one task, from 0 to 1. Required and owned items with the highest levels are matched first, and each owned
    /// item counts only once.
    /// </summary>
    private static float GetTaskProgress(CustomerTask task, List<ItemInfo> items)
    {
        var unusedItems = items.OrderByDescending(item => item.Level).ToList();
        float totalNeededWeight = 0,
            totalHeldWeight = 0;
        foreach (var goal in task.SplitIntoSingleItemGoals().OrderByDescending(goal => goal.ItemLevel))
        {
            float neededWeight = MergeRules.CountLevelOneItems(goal.ItemLevel);
            float heldWeight = TakeItemsForGoalAndGetValueInLevelOneItems(unusedItems, goal, neededWeight);
            totalNeededWeight += neededWeight;
            totalHeldWeight += Math.Min(neededWeight, heldWeight);
        }
        return totalNeededWeight == 0 ? 1 : totalHeldWeight / totalNeededWeight;
    }

    private static float TakeItemsForGoalAndGetValueInLevelOneItems(List<ItemInfo> unusedItems, TaskGoal goal, float neededWeight)
    {
        float takenWeight = 0;
        foreach (var item in unusedItems.FindAll(item => item.SetID == goal.ItemSet && item.Level <= goal.ItemLevel))
        {
            if (takenWeight >= neededWeight)
                break;
            takenWeight += MergeRules.CountLevelOneItems(item.Level);
            unusedItems.Remove(item);
        }
        return takenWeight;
    }
}

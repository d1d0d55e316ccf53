namespace RibbonRoom;

/// <summary>
/// How near the board is to the open tasks. Two items of one level make one of the next, so a lower item counts as a part of a higher one.
/// </summary>
/// <param name="Ratio">For all tasks together, with each item counted once.</param>
/// <param name="TaskNumbers">The numbers of up to nine tasks.</param>
/// <param name="TaskProgresses">How far each of them is by itself.</param>
public sealed record ActiveTaskProgress(float Ratio, string TaskNumbers, string TaskProgresses)
{
    // The places in the texts: six ordinary tasks, and one of each other kind.
    private static readonly (int Places, BoardTaskType[] Types)[] TaskGroups =
    [
        (6, [BoardTaskType.Default, BoardTaskType.GemIndex]),
        (1, [BoardTaskType.Short, BoardTaskType.Sweeper]),
        (1, [BoardTaskType.Special]),
        (1, [BoardTaskType.TimeLimited]),
    ];

    public static ActiveTaskProgress Calculate(BoardEntity player)
    {
        var tasks = player.BoardTask.ActiveTasks;
        var goalsBySetId = tasks.SelectMany(task => task.GetSingleItemGoals()).ToLookup(goal => goal.ItemSet);
        var items = player
            .Positions.Select(position => position.Item)
            .Concat(player.Inventory.InventoryItems)
            .Where(item => item is { IsJelly: false, IsBubbled: false } && goalsBySetId.Contains(item.SetID))
            .Select(item => item.ToItemInfo())
            .ToList();

        var reportedTasks = TaskGroups.SelectMany(group => PickTasks(tasks, group.Places, group.Types)).ToList();
        return new(
            GetTotalProgress(goalsBySetId, items),
            string.Join(',', reportedTasks.Select(task => $"{task?.TaskNo}")),
            string.Join(',', reportedTasks.Select(task => GetProgressText(task, items)))
        );
    }

    private static float GetTotalProgress(ILookup<int, BoardTaskGoal> goalsBySetId, List<ItemInfo> items)
    {
        float totalNeededWeight = 0,
            totalHeldWeight = 0;
        foreach (var goalsOfSet in goalsBySetId)
        {
            float neededWeight = goalsOfSet.Sum(goal => GetItemWeight(goal.ItemLevel));
            int maxLevel = goalsOfSet.Max(goal => goal.ItemLevel);
            var usableItems = items.Where(item => item.SetID == goalsOfSet.Key && item.Level <= maxLevel);
            float heldWeight = usableItems.Sum(item => GetItemWeight(item.Level));
            totalNeededWeight += neededWeight;
            totalHeldWeight += Math.Min(neededWeight, heldWeight);
        }
        return totalNeededWeight == 0 ? 0 : totalHeldWeight / totalNeededWeight;
    }

    private static string GetProgressText(BoardTaskItem? task, List<ItemInfo> items) =>
        task == null ? "" : FormattableString.Invariant($"{GetTaskProgress(task, items):0.000}");

    private static IEnumerable<BoardTaskItem?> PickTasks(List<BoardTaskItem> tasks, int places, BoardTaskType[] types)
    {
        var pickedTasks = types.SelectMany(type => tasks.Where(task => task.BoardTaskType == type)).Take(places).ToList();
        var emptyPlaces = Enumerable.Repeat<BoardTaskItem?>(null, places - pickedTasks.Count);
        return pickedTasks.Concat(emptyPlaces);
    }

    /// <summary>The highest goals take the highest items first. What one goal takes is gone for the task's others.</summary>
    private static float GetTaskProgress(BoardTaskItem task, List<ItemInfo> items)
    {
        var unusedItems = items.OrderByDescending(item => item.Level).ToList();
        float totalNeededWeight = 0,
            totalHeldWeight = 0;
        foreach (var goal in task.GetSingleItemGoals().OrderByDescending(goal => goal.ItemLevel))
        {
            float neededWeight = GetItemWeight(goal.ItemLevel),
                heldWeight = 0;
            foreach (var item in unusedItems.FindAll(item => item.SetID == goal.ItemSet && item.Level <= goal.ItemLevel))
            {
                if (heldWeight >= neededWeight)
                    break;
                heldWeight += GetItemWeight(item.Level);
                unusedItems.Remove(item);
            }
            totalNeededWeight += neededWeight;
            totalHeldWeight += Math.Min(neededWeight, heldWeight);
        }
        return totalNeededWeight == 0 ? 1 : Math.Min(1, totalHeldWeight / totalNeededWeight);
    }

    private static float GetItemWeight(int level) => MathF.Pow(2, level - 1);
}

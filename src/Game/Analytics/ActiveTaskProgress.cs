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
        var wanted = tasks.SelectMany(task => task.GetSingleItemGoals()).ToLookup(goal => goal.ItemSet);
        var items = player
            .Positions.Select(position => position.Item)
            .Concat(player.Inventory.InventoryItems)
            .Where(item => item is { IsJelly: false, IsBubbled: false } && wanted.Contains(item.SetID))
            .Select(item => item.ToItemInfo())
            .ToList();

        float asked = 0,
            there = 0;
        foreach (var set in wanted)
        {
            float weight = set.Sum(goal => GetItemWeight(goal.ItemLevel));
            int highest = set.Max(goal => goal.ItemLevel);
            asked += weight;
            there += Math.Min(
                weight,
                items.Where(item => item.SetID == set.Key && item.Level <= highest).Sum(item => GetItemWeight(item.Level))
            );
        }

        var places = TaskGroups.SelectMany(group => PickTasks(tasks, group.Places, group.Types)).ToList();
        return new(
            asked == 0 ? 0 : there / asked,
            string.Join(',', places.Select(task => $"{task?.TaskNo}")),
            string.Join(
                ',',
                places.Select(task => task == null ? "" : FormattableString.Invariant($"{GetTaskProgress(task, items):0.000}"))
            )
        );
    }

    private static IEnumerable<BoardTaskItem?> PickTasks(List<BoardTaskItem> tasks, int places, BoardTaskType[] types)
    {
        var chosen = types.SelectMany(type => tasks.Where(task => task.BoardTaskType == type)).Take(places).ToList();
        return chosen.Concat(Enumerable.Repeat<BoardTaskItem?>(null, places - chosen.Count));
    }

    /// <summary>The highest goals take the highest items first. What one goal takes is gone for the task's others.</summary>
    private static float GetTaskProgress(BoardTaskItem task, List<ItemInfo> items)
    {
        var left = items.OrderByDescending(item => item.Level).ToList();
        float asked = 0,
            there = 0;
        foreach (var goal in task.GetSingleItemGoals().OrderByDescending(goal => goal.ItemLevel))
        {
            float need = GetItemWeight(goal.ItemLevel),
                sum = 0;
            for (int i = 0; i < left.Count && sum < need; )
            {
                if (left[i].SetID != goal.ItemSet || left[i].Level > goal.ItemLevel)
                {
                    i++;
                    continue;
                }
                sum += GetItemWeight(left[i].Level);
                left.RemoveAt(i);
            }
            asked += need;
            there += Math.Min(need, sum);
        }
        return asked == 0 ? 1 : Math.Min(1, there / asked);
    }

    private static float GetItemWeight(int level) => MathF.Pow(2, level - 1);
}

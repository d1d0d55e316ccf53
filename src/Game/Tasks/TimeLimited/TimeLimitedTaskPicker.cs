/*
 * Joins a goal set with the rewards at the same index, from the range that fits the player's
 * level. CreateTask picks the index at random or in order, as the configuration says, and the
 * weekday's rules decide which rewards count. The saved TimeLimitedTaskEntity links one call to
 * the next: both ways of picking read the previous index from it, so SetIds must come after the
 * pick.
 */
namespace RibbonRoom;

/// <summary>Chooses the goals of a timed task and gives it the rewards of the weekday.</summary>
public class TimeLimitedTaskPicker(TimeLimitedTaskData data, BoardEntity boardEntity)
{
    private readonly TimeLimitedTaskConfig _config = data.TimeLimitedTaskConfig;
    private readonly HashSet<int> _introducedItemSetIds =
    [
        .. TaskServices.GeneratedTaskHandler?.GetItemSetIdsBeingIntroduced(boardEntity.BoardTask) ?? [],
    ];

    /// <summary>Notes the pick in the saved state. Null when the configuration has nothing for this level or weekday.</summary>
    public BoardTaskItem? CreateTask()
    {
        var (bucket, position) = _config.GetBucketForLevel(boardEntity.User.Level);
        // Leaves before the saved entity is touched. A TaskCount above zero also keeps the modulo
        // and the array access further down valid.
        if (bucket is not { TaskCount: > 0 } || data.GetRewardRulesOfToday() is not { } day)
            return null;
        var entity = boardEntity.BoardTask.TimeLimitedTaskEntity ??= new();
        int index = _config.IsRandom ? PickRandomTaskIndex(bucket, entity) : PickNextTaskIndex(bucket, entity);
        entity.SetIds(position, index, bucket.MaxLevel);
        entity.IsHighToLow = _config.IsRandom && _config.IsHighToLow;

        var rewards = bucket.TaskRewards[index];
        int coins = Pay(CurrencyType.COIN);
        // Without a multiplier the XP of the goal set counts. The cast cuts off fractions: 1.5
        // times 25 coins gives 37.
        int xp = (int?)(TaskServices.GetXpMultiplier(BoardTaskType.TimeLimited) * coins) ?? bucket.TaskGoals[index].XP;
        var task = new BoardTaskItem(
            data,
            xp,
            [.. bucket.TaskGoals[index].Goals],
            coins,
            Pay(CurrencyType.GEM),
            day.IsSeasonActive ? rewards.SeasonPoint : 0
        );
        foreach (var handler in TaskServices.GetHandlers<ITaskEventPointsHandler>())
        {
            if (day.IsEventActive && rewards.GetEventPoints(handler.ID) is > 0 and var points)
                handler.TryAddPointsToTimeLimitedTask(task, points);
        }
        if (day.IsExtraItemActive && rewards.ExtraItems is [var extra, ..])
            TaskServices.GetHandlers<ITaskRewardItemHandler>().ForEach(handler => handler.AddRewardItemToTimedTask(task, extra));
        return task;

        // A currency that is off today or not listed pays 0; of several entries for one currency
        // the last counts.
        int Pay(CurrencyType type) =>
            day.GrantsCurrency(type) ? rewards.CurrencyRewards.LastOrDefault(reward => reward.CurrencyType == type)?.Quantity ?? 0 : 0;
    }

    // Leans towards the item sets that the open tasks ask for most, or least.
    private int PickRandomTaskIndex(TimeLimitedTaskLevelRange bucket, TimeLimitedTaskEntity previous)
    {
        var openGoals = boardEntity
            .BoardTask.ActiveTasks.SelectMany(task => task.GetSavedGoals())
            .ToLookup(goal => ItemChainManager.GetDefaultSetIDFromArchivedID(goal.ItemSet));
        // Sets that no open task asks for total 0, so they lead when low values are preferred. The
        // factor -1 turns the order round: 300 and 50 become -300 and -50, and 300 comes first.
        var preferred = data
            .CalculatedItemSets.Distinct()
            .OrderBy(set => (_config.IsHighToLow ? -1 : 1) * openGoals[set].Sum(goal => data.GetCoinValueOfItem(set, goal.ItemLevel)))
            .Take(_config.SortedTaskCount)
            .ToHashSet();
        var candidates = Enumerable
            .Range(0, bucket.TaskCount)
            .Where(i =>
                i != previous.TaskIndex
                && !RequiresAnySet(bucket.TaskGoals[i], _introducedItemSetIds)
                && RequiresAnySet(bucket.TaskGoals[i], preferred)
            )
            .ToList();
        // When the filters leave nothing, they are dropped and the pick is made from the bucket
        // without them.
        return candidates.Count > 0 ? Rng.PickItem(candidates) : Rng.PickInRange(0, bucket.TaskCount);
    }

    private int PickNextTaskIndex(TimeLimitedTaskLevelRange bucket, TimeLimitedTaskEntity previous)
    {
        int count = bucket.TaskCount;
        // Goes on after the previous task only within the same level range, otherwise starts at 0.
        // With 4 tasks, index 3 leads back to 0.
        int start = !previous.IsRandom && previous.MaxLevel == bucket.MaxLevel ? (previous.TaskIndex + 1) % count : 0;
        previous.IsRandom = false;
        // Tries each task once, wrapping round: a start of 2 among 4 gives 2, 3, 0, 1. If all of
        // them need a set being introduced, start itself is taken.
        return Enumerable
            .Range(start, count)
            .Select(i => i % count)
            .FirstOrDefault(i => !RequiresAnySet(bucket.TaskGoals[i], _introducedItemSetIds), start);
    }

    private static bool RequiresAnySet(TimeLimitedTaskGoal goalSet, HashSet<int> sets) =>
        goalSet.Goals.Any(goal => sets.Contains(goal.ItemSet));
}

namespace RibbonRoom;

/// <summary>Chooses the goals of a timed task and gives it the rewards of the weekday.</summary>
public class TimeLimitedTaskPicker(TimeLimitedTaskData data, BoardEntity boardEntity)
{
    private readonly TimeLimitedTaskConfig _config = data.TimeLimitedTaskConfig;
    private readonly HashSet<int> _introSets = [.. TaskServices.TaskHandler?.GetPendingIntroTaskSetIds(boardEntity.BoardTask) ?? []];

    /// <summary>Notes the pick in the saved state. Null when the configuration has nothing for this level or weekday.</summary>
    public BoardTaskItem? Build()
    {
        var (bucket, position) = _config.ReturnBucket(boardEntity.User.Level);
        if (bucket is not { Count: > 0 } || data.ReturnCurrentDayRewarding() is not { } day)
            return null;
        var entity = boardEntity.BoardTask.TimeLimitedTaskEntity ??= new();
        int index = _config.IsRandom ? PickRandom(bucket, entity) : PickOrdered(bucket, entity);
        entity.SetIds(position, index, bucket.MaxLevel);
        entity.IsHighToLow = _config.IsRandom && _config.IsHighToLow;

        var rewards = bucket.TaskRewards[index];
        int coins = Pay(CurrencyType.COIN);
        int xp = (int?)(TaskServices.XpMultiplier(BoardTaskType.TimeLimited) * coins) ?? bucket.TaskGoals[index].XP;
        var task = new BoardTaskItem(
            data,
            xp,
            [.. bucket.TaskGoals[index].Goals],
            coins,
            Pay(CurrencyType.GEM),
            day.IsSeasonActive ? rewards.SeasonPoint : 0
        );
        foreach (var handler in TaskServices.Handlers<IEventPointsOnBoardTaskHandler>())
        {
            if (day.IsEventActive && rewards.GetEventPoint(handler.ID) is > 0 and var points)
                handler.TryAddEventPointsToActiveTimeTask(task, points);
        }
        if (day.IsExtraItemActive && rewards.ExtraItems is [var extra, ..])
            TaskServices
                .Handlers<IExtraRewardItemOnBoardTaskHandler>()
                .ForEach(handler => handler.TryAddExtraRewardItemToActiveTimeTask(task, extra));
        return task;

        int Pay(CurrencyType type) =>
            day.IsCurrencyRewardingAvailable(type)
                ? rewards.CurrencyRewards.LastOrDefault(reward => reward.CurrencyType == type)?.Quantity ?? 0
                : 0;
    }

    // Leans towards the item sets that the open tasks ask for most, or least.
    private int PickRandom(TimeLimitedTaskBucket bucket, TimeLimitedTaskEntity previous)
    {
        var openGoals = boardEntity
            .BoardTask.ActiveTasks.SelectMany(task => task.GetGoalsRaw())
            .ToLookup(goal => ItemChainManager.GetDefaultSetIDFromArchivedID(goal.ItemSet));
        var preferred = data
            .CalculatedItemSets.Distinct()
            .OrderBy(set => (_config.IsHighToLow ? -1 : 1) * openGoals[set].Sum(goal => data.ReturnItemCoinReward(set, goal.ItemLevel)))
            .Take(_config.SortedTaskCount)
            .ToHashSet();
        var candidates = Enumerable
            .Range(0, bucket.Count)
            .Where(i => i != previous.TaskIndex && !Uses(bucket.TaskGoals[i], _introSets) && Uses(bucket.TaskGoals[i], preferred))
            .ToList();
        return candidates.Count > 0 ? Rng.Pick(candidates) : Rng.Range(0, bucket.Count);
    }

    private int PickOrdered(TimeLimitedTaskBucket bucket, TimeLimitedTaskEntity previous)
    {
        int count = bucket.Count;
        int start = !previous.IsRandom && previous.MaxLevel == bucket.MaxLevel ? (previous.TaskIndex + 1) % count : 0;
        previous.IsRandom = false;
        return Enumerable.Range(start, count).Select(i => i % count).FirstOrDefault(i => !Uses(bucket.TaskGoals[i], _introSets), start);
    }

    private static bool Uses(TimeLimitedTaskGoal goalSet, HashSet<int> sets) => goalSet.Goals.Any(goal => sets.Contains(goal.ItemSet));
}

/*
 * Builds the timed task for the player's level and the current weekday. CreateTask selects the
 * tasks for the level, picks an index either at random or in the configured order, and records the
 * pick in the saved entity. It then combines the goals and rewards at that index, leaving out
 * rewards that the weekday rules don't grant. Both ways of picking read the previous pick from the
 * same entity, and both try to avoid item sets that are just being introduced.
 */
namespace RibbonRoom;

public class TimeLimitedTaskFactory(TimeLimitedTaskData data, PlayerSave playerSave)
{
    private readonly TimeLimitedTaskConfig _config = data.TimeLimitedTaskConfig;
    /// <summary>
    /// Copied once at construction, so an existing factory doesn't notice sets whose introduction
    /// starts or ends later.
    /// </summary>
    private readonly HashSet<int> _itemSetIdsBeingIntroduced = [.. playerSave.BoardTask.GetItemSetIdsBeingIntroduced()];

    /// <summary>Creates a task and saves which one was picked. Returns null if the config has no task for this level or weekday.</summary>
    public CustomerTask? CreateTask()
    {
        var (bucket, bucketPosition) = _config.GetTasksForPlayerLevel(playerSave.User.Level);
        var rules = data.GetTodaysRewardRules();
        // TaskCount must be above zero here, because the pick in configured order calculates a
        // remainder by it.
        if (bucket is not { TaskCount: > 0 } || rules == null)
            return null;
        var entity = playerSave.BoardTask.TimeLimitedTaskEntity ??= new();
        // The pick must happen before the entity is updated below, since it compares against the
        // index, maximum level and mode of the previous task.
        int taskIndex = _config.IsRandom ? PickRandomTaskIndex(bucket, entity) : PickTaskIndexInConfiguredOrder(bucket, entity);
        entity.SetTimeLimitedTaskId(bucketPosition, taskIndex, bucket.MaxLevel);
        entity.IsRandom = _config.IsRandom;
        entity.IsHighToLow = _config.IsRandom && _config.IsHighToLow;

        return CreateTaskWithRewards(bucket, taskIndex, rules);
    }

    private CustomerTask CreateTaskWithRewards(TimeLimitedTasksForPlayerLevels tasksForLevels, int taskIndex, WeekdayRewardRules rules)
    {
        var goals = tasksForLevels.TaskGoals[taskIndex];
        var rewards = tasksForLevels.TaskRewards[taskIndex];
        int coins = GetAmount(CurrencyType.COIN);
        int gems = GetAmount(CurrencyType.GEM);
        int seasonPoints = rules.IsSeasonActive ? rewards.SeasonPoint : 0;
        // The result is null only if there is no XP factor for timed tasks, and then the XP
        // configured with the goals applies. With a factor, a task that grants no coins today gets
        // 0 XP, not the configured XP.
        int? calculatedXp = (int?)(FeaturesUsedByTasks.GetXpPerCoinOfTaskType(BoardTaskType.TimeLimited) * coins);
        int xp = calculatedXp ?? goals.XP;
        var task = new CustomerTask(data, xp, [.. goals.Goals], coins, gems, seasonPoints);
        if (rules.IsEventActive)
            AddEventPoints(task, rewards);
        if (rules.IsExtraItemActive && rewards.ExtraItems is [var extraItem, ..])
            AddRewardItem(task, extraItem);
        return task;

        int GetAmount(CurrencyType type)
        {
            if (!rules.GrantsCurrency(type))
                return 0;
            // If a currency is listed more than once, the last entry wins and amounts are not
            // added up.
            return rewards.CurrencyRewards.LastOrDefault(reward => reward.CurrencyType == type)?.Quantity ?? 0;
        }
    }

    private static void AddEventPoints(CustomerTask task, TimeLimitedTaskRewards rewards)
    {
        foreach (var handler in FeaturesUsedByTasks.GetFeatureHandlers<IEventWithTaskPoints>())
        {
            int points = rewards.GetEventPoints(handler.ID);
            if (points > 0)
                handler.AddPointsToTimeLimitedTaskIfAllowed(task, points);
        }
    }

    private static void AddRewardItem(CustomerTask task, ConfiguredItemReward extraItem) =>
        FeaturesUsedByTasks
            .GetFeatureHandlers<IFeatureWithTaskRewardItems>()
            .ForEach(handler => handler.AddRewardItemToTimeLimitedTask(task, extraItem));

    // Picks a random task, preferably one that requires certain item sets: those whose items in open tasks have the highest total coin
    // value, or the lowest, depending on the config.
    private int PickRandomTaskIndex(TimeLimitedTasksForPlayerLevels tasksForLevels, TimeLimitedTaskEntity savedTask)
    {
        var preferredSetIds = FindItemSetIdsPreferredInRandomPick();
        List<int> preferredTaskIndices = [];
        for (int i = 0; i < tasksForLevels.TaskCount; i++)
        {
            var goals = tasksForLevels.TaskGoals[i];
            bool isRepetition = i == savedTask.TaskIndex;
            bool isPreferred =
                !isRepetition && !RequiresAnyOfItemSets(goals, _itemSetIdsBeingIntroduced) && RequiresAnyOfItemSets(goals, preferredSetIds);
            if (isPreferred)
                preferredTaskIndices.Add(i);
        }
        // Without a preferred task, the pick ignores all conditions, so it can repeat the previous
        // task or require a set being introduced.
        return preferredTaskIndices.Count > 0 ? Rng.PickElement(preferredTaskIndices) : Rng.PickInRange(0, tasksForLevels.TaskCount);
    }

    private HashSet<int> FindItemSetIdsPreferredInRandomPick()
    {
        // Goals are grouped by the set ID in the first chain version, so that goals for other
        // versions of a chain count towards the same set.
        var openGoalsBySetId = playerSave
            .BoardTask.ActiveTasks.SelectMany(task => task.GetSavedGoals())
            .ToLookup(goal => ItemChainManager.GetSetIdInFirstChainVersion(goal.ItemSet));
        var setIds = data.CalculatedItemSets.Distinct();
        // A set that no open task requires has the value 0, so it comes first when sorting from
        // low to high. Sets of equal value keep their order in CalculatedItemSets.
        var sortedSetIds = _config.IsHighToLow ? setIds.OrderByDescending(GetRequiredValue) : setIds.OrderBy(GetRequiredValue);
        return [.. sortedSetIds.Take(_config.SortedTaskCount)];

        int GetRequiredValue(int setId) => openGoalsBySetId[setId].Sum(goal => data.GetCoinValueOfItem(setId, goal.ItemLevel));
    }

    private int PickTaskIndexInConfiguredOrder(TimeLimitedTasksForPlayerLevels tasksForLevels, TimeLimitedTaskEntity savedTask)
    {
        int count = tasksForLevels.TaskCount;
        // The sequence continues only if the previous task was also picked in order and from tasks
        // with the same maximum level. Otherwise it restarts at 0. With 3 tasks and a previous
        // index of 2, (2 + 1) % 3 also leads back to 0.
        bool continuesPrevious = !savedTask.IsRandom && savedTask.MaxLevel == tasksForLevels.MaxLevel;
        int firstIndex = continuesPrevious ? (savedTask.TaskIndex + 1) % count : 0;
        for (int i = 0; i < count; i++)
        {
            int index = (firstIndex + i) % count;
            if (!RequiresAnyOfItemSets(tasksForLevels.TaskGoals[index], _itemSetIdsBeingIntroduced))
                return index;
        }
        // Each task requires a set being introduced, so the next one in order is used anyway.
        return firstIndex;
    }

    private static bool RequiresAnyOfItemSets(TimeLimitedTaskGoal goals, HashSet<int> itemSetIds) =>
        goals.Goals.Any(goal => itemSetIds.Contains(goal.ItemSet));
}

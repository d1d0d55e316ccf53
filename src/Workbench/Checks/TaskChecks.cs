/*
 * Checks the written, repeated, introductory, timed and story tasks against the level table, the
 * item chains and the spawners. The methods marked ContentCheck are independent of each other and
 * yield messages. Those that look at task goals each create their own check with
 * CreateCheckForImpossibleTaskGoals, which remembers the items it has reported. The XP rules rest
 * on running totals over the task list, so the order of that list matters.
 */
namespace Workbench;

/// <summary>
/// Checks that tasks need only items that the player can make, and that the task list fits the first tutorials and the level table.
/// </summary>
internal static class TaskChecks
{
    private const int NumberOfFirstTaskWithTwoItems = 20;

    private static BalanceValues Balance => CurrentGame.Balance;

    [ContentCheck]
    private static IEnumerable<string> FindTaskListErrors()
    {
        var taskData = Balance.BoardTasksConfig.BoardTaskData;
        var tasks = taskData.TaskList;
        var levels = Balance.LevelRewardsConfig.LevelData;
        // One check serves the whole list, so an item needed by many tasks is reported for the
        // first of them only.
        var findNewGoalErrors = CreateCheckForImpossibleTaskGoals();
        var xpAfterEachTask = new HashSet<int>();
        int xp = 0;
        foreach (var task in tasks)
        {
            string name = $"task {task.TaskNo}";
            // Quantities are summed, so one goal for two items counts the same as two goals for
            // one item each.
            bool asksForTwoItems = task.GetSavedGoals().Sum(goal => goal.Quantity) == 2;
            bool mustAskForTwoItems = task.TaskNo == NumberOfFirstTaskWithTwoItems;
            foreach (string error in findNewGoalErrors(task.GetSavedGoals(), task.LevelCondition))
                yield return $"{name} {error}";
            if (task.CoinReward < 1 || task.XP < 1)
                yield return $"{name} must give coins and XP";
            if (task.TaskNo <= NumberOfFirstTaskWithTwoItems && asksForTwoItems != mustAskForTwoItems)
                yield return $"{name}: of the first {NumberOfFirstTaskWithTwoItems} tasks, exactly task {NumberOfFirstTaskWithTwoItems} must ask for two items, because of its tutorial";
            // This comes before the task's own XP is added, because a task cannot help to reach
            // the level that it requires.
            if (xp < levels.GetTotalXPAtLevelStart(task.LevelCondition))
                yield return $"{name} has the LevelCondition {task.LevelCondition}, but the tasks before it do not give enough XP for this level";
            xp += task.XP;
            xpAfterEachTask.Add(xp);
        }
        // Has to follow the loop, which fills the set of XP totals.
        foreach (string error in FindTaskXpErrors(tasks, levels, xpAfterEachTask).Concat(FindErrorsInRepeatedTasks(taskData, levels)))
            yield return error;
    }

    private static IEnumerable<string> FindTaskXpErrors(List<CustomerTask> tasks, LevelData levels, HashSet<int> totalXpAfterEachTask)
    {
        // Each level has to end exactly with a task. Tasks of 10, 15 and 20 XP give the totals 10,
        // 25 and 45, so a level may end at 25 or 45, but not at 40. The task list must not be
        // empty, as its last task sets the range.
        for (int level = 1; level <= tasks[^1].LevelCondition; level++)
        {
            if (!totalXpAfterEachTask.Contains(levels.GetTotalXPAtLevelStartAndEnd(level)[1]))
                yield return $"the XP of the tasks does not add up to the end of level {level}";
        }
        int firstGeneratedLevel = BuiltInConfigFiles
            .Load<GeneratedTaskConfig>("default_dynamic_board_task_config")!
            .DynamicTaskInitialLevel;
        // With 10 as the first generated level, the tasks for levels 1 to 9 must add up to the XP
        // at which level 10 starts. More is wrong as well as less.
        int xpOfWrittenTasks = tasks.Where(task => task.LevelCondition < firstGeneratedLevel).Sum(task => task.XP);
        if (xpOfWrittenTasks != levels.GetTotalXPAtLevelStart(firstGeneratedLevel))
            yield return $"the written tasks up to level {firstGeneratedLevel - 1} must give exactly the XP of these levels, or they delay the generated tasks";
    }

    private static IEnumerable<string> FindErrorsInRepeatedTasks(DesignedTaskData taskData, LevelData levels)
    {
        // StartIndex counts from 1 and the range includes both ends: StartIndex 41 and Mod 10
        // repeat tasks 41 to 50.
        int lastRepeatedTask = taskData.StartIndex + taskData.Mod - 1;
        // The XP is compared only if the range is valid, since Skip and Take would silently sum
        // fewer tasks otherwise.
        if (taskData.Mod < 1 || taskData.StartIndex < 1 || lastRepeatedTask > taskData.TaskList.Count)
            yield return "the range of repeated tasks (StartIndex, Mod) must be inside the task list";
        else if (!IsRepeatedTaskXpMultipleOfRepeatedLevelXp(taskData, levels))
            yield return "the XP of the repeated tasks must be a multiple of the XP of the repeated levels";
    }

    private static bool IsRepeatedTaskXpMultipleOfRepeatedLevelXp(DesignedTaskData taskData, LevelData levels)
    {
        // One round of the repeated tasks must fill whole rounds of the repeated levels, which run
        // from LoopIndex to the end of the table. 600 XP of tasks fit levels of 200 XP, three
        // rounds, but not levels of 250. The levels must give some XP, as a sum of zero makes the
        // remainder throw.
        int xpOfLoopedTasks = taskData.TaskList.Skip(taskData.StartIndex - 1).Take(taskData.Mod).Sum(task => task.XP);
        int xpOfLoopedLevels = levels.LevelItems.Skip(levels.LoopIndex - 1).Sum(level => level.TotalXP);
        return xpOfLoopedTasks % xpOfLoopedLevels == 0;
    }

    /// <summary>Finds tasks that introduce new item sets but need items that players cannot make. Such a task would stay forever.</summary>
    [ContentCheck(RunsForEachConfigProfile = true)]
    private static IEnumerable<string> FindIntroTaskErrors()
    {
        // Created outside the query, so that all levels share one memory of reported items.
        var findNewGoalErrors = CreateCheckForImpossibleTaskGoals();
        return from level in RemoteFeatures.GeneratedTasks.Value.StaticLevelConfigs ?? []
            from task in level.StaticTasks ?? []
            from fault in findNewGoalErrors(task.GetSavedGoals(), level.Level.Number)
            select $"an intro task {fault}";
    }

    /// <summary>Finds player levels that are in LevelXpConfigs, but have no task configuration.</summary>
    [ContentCheck]
    private static IEnumerable<string> FindPlayerLevelsWithoutTaskConfig() =>
        from config in BalanceChecks.GetConfigsOfType<GeneratedTaskConfig>()
        from need in config.Value.LevelXpConfigs ?? []
        where config.Value.BoardTaskLevelConfigList?.Exists(level => level.Level == need.Level) != true
        select $"{config.Place}: level {need.Level} is in LevelXpConfigs, but not in BoardTaskLevelConfigList";

    /// <summary>
    /// Buckets name only their highest level, so the lowest follows from the bucket before. With
    /// UnlockLevel 8 and buckets up to 15 and 25, the goals are checked at levels 8 and 16, where
    /// the fewest items are unlocked.
    /// </summary>
    [ContentCheck]
    private static IEnumerable<string> FindTimedTaskErrors()
    {
        var data = TimeLimitedTaskData.Load();
        var config = data.TimeLimitedTaskConfig;
        var findNewGoalErrors = CreateCheckForImpossibleTaskGoals();
        int fromLevel = config.UnlockLevel;
        // Sorting is needed because fromLevel carries over from one bucket to the next.
        foreach (var bucket in (config.TaskBuckets ?? []).OrderBy(bucket => bucket.MaxLevel))
        {
            if (bucket.TaskGoals.Length == 0 || bucket.TaskGoals.Length != bucket.TaskRewards.Length)
                yield return $"the timed tasks up to level {bucket.MaxLevel} need one reward for each set of goals";
            foreach (string fault in findNewGoalErrors(bucket.TaskGoals.SelectMany(set => set.Goals), fromLevel))
                yield return $"a timed task up to level {bucket.MaxLevel} {fault}";
            fromLevel = bucket.MaxLevel + 1;
        }
        if (config.SortedTaskCount > data.CalculatedItemSets.Distinct().Count())
            yield return $"SortedTaskCount of the timed tasks is {config.SortedTaskCount}, but there are only {data.CalculatedItemSets.Distinct().Count()} item sets to choose from";
    }

    /// <summary>Finds rows with the same key. The game uses only the first of them.</summary>
    [ContentCheck]
    private static IEnumerable<string> FindDuplicateTaskConfigRows()
    {
        // Bags are searched one level at a time, so the same key in the bags of two levels is no
        // error.
        return from config in BalanceChecks.GetConfigsOfType<GeneratedTaskConfig>()
            let levels = config.Value.BoardTaskLevelConfigList ?? []
            from fault in FindRepeatedRows("ItemXp", config.Value.ItemXp)
                .Concat(FindRepeatedRows("ItemCoin", config.Value.ItemCoin))
                .Concat(levels.SelectMany(level => FindRepeatedRows($"ItemCountBag of level {level.Level}", level.ItemCountBag)))
                .Concat(levels.SelectMany(level => FindRepeatedRows($"ItemSetBag of level {level.Level}", level.ItemSetBag)))
            select $"{config.Place}: {fault}";

        static IEnumerable<string> FindRepeatedRows<TKey>(string table, JsonDictionary<TKey, int>? rows)
            where TKey : notnull => rows?.FindRepeatedKeys().Select(key => $"{key} is listed twice in {table}") ?? [];
    }

    [ContentCheck]
    private static IEnumerable<string> FindTaskStripOrderErrors()
    {
        var ranks = Assets.ReadJson<Dictionary<TaskStripEntryType, int>>("tasks/strip-order.json");
        // Only the next number is forbidden: if DefaultTask is 5, then 6 is reported and 7 is not.
        int customers = ranks[TaskStripEntryType.DefaultTask];
        return ranks
            .Where(kind => kind.Value == customers + 1)
            .Select(kind =>
                $"content/tasks/strip-order.json: {kind.Key} must not have the number directly after DefaultTask, or it would be sorted among the customers"
            );
    }

    [ContentCheck(RunsForEachConfigProfile = true)]
    private static IEnumerable<string> FindStoryAndCustomerErrors()
    {
        foreach (var error in StoryData.Load().SpecialTaskDataList.SelectMany(FindSpecialTaskErrors))
            yield return error;
        const int SpareCustomers = 3;
        var customerFigures = CustomerFigureData.Load().BoardTaskAnimations.Values;
        if (customerFigures.Contains(TimeLimitedTaskData.Load().TimeLimitedTaskDataUI?.CharAnimationData))
            yield return "content/tasks/customers.json must not contain the customer of timed.json, or the same face could appear twice";
        int customerCount = customerFigures.Count;
        // The spare customers come on top of the tasks that can be active at once: a board with 5
        // active tasks needs 8 customers.
        int minCustomerCount = BoardDataLoader.LoadMainBoard().MaxActiveTaskCount + SpareCustomers;
        if (customerCount < minCustomerCount)
            yield return $"content/tasks/customers.json needs at least {minCustomerCount} customers, so that no two on the screen are the same";
    }

    private static IEnumerable<string> FindSpecialTaskErrors(SpecialTaskData task)
    {
        // The pattern fails for a missing configuration, for missing or empty Spawners and for a
        // missing Reward, so one message covers them all.
        if (task.GetSpecialTaskConfig() is not { Spawners.Count: > 0, Reward: not null })
            yield return $"special task {task.ID} needs Spawners and a Reward in SpecialTaskConfigs";
        if (task.BoardTaskGoals.Count == 0)
            yield return $"content/tasks/story.json: special task {task.ID} asks for no items";
        // Task 3 needs the texts key_special_task_story_3 and
        // key_special_task_story_reward_popup_3.
        string[] textKeys = [$"key_special_task_story_{task.ID}", $"key_special_task_story_reward_popup_{task.ID}"];
        foreach (string key in textKeys.Where(key => LocalizedTexts.Find(key) == null))
            yield return $"special task {task.ID} has no text '{key}'";
    }

    /// <summary>Creates a check that reports each impossible item only once, because hundreds of tasks may need it.</summary>
    private static Func<IEnumerable<TaskGoal>, int, IEnumerable<string>> CreateCheckForImpossibleTaskGoals()
    {
        // The returned function keeps this set between calls, so each check method must create its
        // own function to start with no reported items.
        HashSet<string> reportedItems = [];
        var boardData = BoardDataLoader.LoadMainBoard();
        var itemChains = new ItemChainManager(BuiltInConfigFiles.Load<ItemChainsConfig>("default_new_spawner_config"), playerSave: null);
        var links = itemChains.GetChainVersionsSortedByUnlockLevel();
        var spawnedSets = GetSetIdsSpawnedForNewPlayers(Balance.SpawnersConfig);
        return FindNewGoalErrors;

        // Runs only while its result is read, and then adds to reportedItems. Reading the same
        // result twice would therefore find nothing new the second time.
        IEnumerable<string> FindNewGoalErrors(IEnumerable<TaskGoal> goals, int level)
        {
            foreach (var goal in goals)
            {
                var exists = boardData.GetItemData(goal.ItemSet, goal.ItemLevel, skipWarning: true) != null;
                var isUnlocked = links.Any(link => link.ContainsItemSet(goal.ItemSet) && link.UnlockedAtPlayerLevel <= level);
                // The goal may name a set from a later chain version, so its ID is first turned
                // into that of the first version, the form in which the spawned sets are looked
                // up.
                var isSpawned = spawnedSets.Contains(ItemChainManager.GetSetIdInFirstChainVersion(goal.ItemSet));
                if (exists && isUnlocked && isSpawned)
                    continue;
                var item = $"{goal.ItemSet}_{goal.ItemLevel}";
                // Add returns false for an item already in the set. The message thus names the
                // level of the first task that failed, not the lowest one.
                if (reportedItems.Add(item))
                    yield return $"asks for {item}, which players cannot make at level {level}";
            }
        }
    }

    /// <summary>Returns the item sets that the lowest spawner of each kind gives. New players have no higher spawners.</summary>
    public static HashSet<int> GetSetIdsSpawnedForNewPlayers(SpawnersConfig config)
    {
        // Spawners and perishables are brought into the same tuple shape, so that they can be
        // joined and grouped together.
        var spawners = config.SpawnerConfigs.Select(spawner => (Item: spawner.SetIDLevel, spawner.SpawnedItems));
        var perishables = config.PerishableConfigs.Select(perishable => (Item: perishable.SetIDLevel, perishable.SpawnedItems));
        // A spawner's key holds both its set and its level. If set 7 has spawners of levels 3 and
        // 5, only the items of the level 3 one count, and what only level 5 gives is treated as
        // impossible.
        var lowestSpawners = spawners
            .Concat(perishables)
            .GroupBy(spawner => ItemKeyConverter.ParseItemInfo(spawner.Item).SetID)
            .Select(set => set.MinBy(spawner => ItemKeyConverter.ParseItemInfo(spawner.Item).Level));
        // An item listed with probability 0 never appears, so it does not make its set available.
        var spawnedItems = lowestSpawners.SelectMany(spawner => spawner.SpawnedItems).Where(item => item.Probability > 0);
        // Only the set is kept. The level of a goal is tested elsewhere, by looking the item up in
        // the board data.
        return [.. spawnedItems.Select(item => ItemKeyConverter.ParseItemInfo(item.SetIDLevel).SetID)];
    }
}

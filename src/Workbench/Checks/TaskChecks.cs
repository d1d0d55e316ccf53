namespace Workbench;

/// <summary>
/// Tasks ask only for what exists and can be made, and the list keeps what the first lessons and the level table rely on.
/// </summary>
internal static class TaskChecks
{
    private static BalanceValues Balance => CurrentGame.Balance;

    [ContentCheck]
    private static IEnumerable<string> FindTaskListErrors()
    {
        var list = Balance.BalanceBoardTaskConfig.BoardTaskData;
        var levels = Balance.BalanceLevelRewardConfig.LevelData;
        var goalFaults = CreateGoalCheck();
        var totals = new HashSet<int>();
        int xp = 0;
        foreach (var task in list.TaskList)
        {
            string name = $"task {task.TaskNo}";
            int goals = task.GetSavedGoals().Sum(goal => goal.Quantity);
            foreach (string fault in goalFaults(task.GetSavedGoals(), task.LevelCondition))
                yield return $"{name} {fault}";
            if (task.CoinReward < 1 || task.XP < 1)
                yield return $"{name} must pay coins and XP";
            if (task.TaskNo <= 20 && (goals == 2) != (task.TaskNo == 20))
                yield return $"{name}: the lesson about two goals belongs to task 20";
            if (xp < levels.GetTotalXPRangeOfLevel(task.LevelCondition)[0])
                yield return $"{name} waits for a level that the tasks before it do not reach";
            totals.Add(xp += task.XP);
        }
        for (int level = 1; level <= list.TaskList[^1].LevelCondition; level++)
        {
            if (!totals.Contains(levels.GetTotalXPRangeOfLevel(level)[1]))
                yield return $"the XP of the tasks does not add up to the end of level {level}";
        }
        int generated = BuiltInConfigFiles.Load<DynamicBoardTaskConfig>("default_dynamic_board_task_config")!.DynamicTaskInitialLevel;
        if (
            list.TaskList.Where(task => task.LevelCondition < generated).Sum(task => task.XP) != levels.GetTotalXPRangeOfLevel(generated)[0]
        )
            yield return $"the tasks up to level {generated - 1} outlast it, and the generated ones would wait for the last of them";
        if (list.Mod < 1 || list.StartIndex < 1 || list.StartIndex + list.Mod - 1 > list.TaskList.Count)
            yield return "the looped block of tasks does not lie inside the list";
        else if (
            list.TaskList.Skip(list.StartIndex - 1).Sum(task => task.XP)
                % levels.LevelItems.Skip(levels.LoopIndex - 1).Sum(level => level.TotalXP)
            != 0
        )
            yield return "the looped block of tasks does not span whole rounds of the level table's loop";
    }

    /// <summary>They stay until they are served, and meanwhile nobody else asks for their sets.</summary>
    [ContentCheck(RunsForEachProfile = true)]
    private static IEnumerable<string> FindIntroTaskErrors()
    {
        var goalFaults = CreateGoalCheck();
        return from level in RemoteFeatures.DynamicTasks.Value.StaticLevelConfigs ?? []
            from task in level.StaticTasks ?? []
            from fault in goalFaults(task.GetSavedGoals(), level.Level)
            select $"an intro {fault}";
    }

    /// <summary>A level without a configuration of its own takes the experience of an earlier one.</summary>
    [ContentCheck]
    private static IEnumerable<string> FindLevelsWithoutTaskConfig() =>
        from config in BalanceChecks.GetConfigsOfType<DynamicBoardTaskConfig>()
        from need in config.Value.LevelXpConfigs ?? []
        where config.Value.BoardTaskLevelConfigList?.Exists(level => level.Level == need.Level) != true
        select $"{config.Place}: level {need.Level} has its need in LevelXpConfigs, but no entry in BoardTaskLevelConfigList";

    [ContentCheck]
    private static IEnumerable<string> FindTimedTaskErrors()
    {
        var data = TimeLimitedTaskData.Load();
        var config = data.TimeLimitedTaskConfig;
        var goalFaults = CreateGoalCheck();
        int fromLevel = config.UnlockLevel;
        foreach (var bucket in (config.TaskBuckets ?? []).OrderBy(bucket => bucket.MaxLevel))
        {
            if (bucket.TaskGoals.Length == 0 || bucket.TaskGoals.Length != bucket.TaskRewards.Length)
                yield return $"the timed tasks up to level {bucket.MaxLevel} need one reward for each set of goals";
            foreach (string fault in goalFaults(bucket.TaskGoals.SelectMany(set => set.Goals), fromLevel))
                yield return $"a timed task up to level {bucket.MaxLevel} {fault}";
            fromLevel = bucket.MaxLevel + 1;
        }
        if (config.SortedTaskCount > data.CalculatedItemSets.Distinct().Count())
            yield return "timed tasks prefer more item sets than they weigh";
    }

    /// <summary>The game takes the first of two rows, whichever was meant.</summary>
    [ContentCheck]
    private static IEnumerable<string> FindDuplicateRows()
    {
        return from config in BalanceChecks.GetConfigsOfType<DynamicBoardTaskConfig>()
            let levels = config.Value.BoardTaskLevelConfigList ?? []
            from fault in Name("ItemXp", config.Value.ItemXp)
                .Concat(Name("ItemCoin", config.Value.ItemCoin))
                .Concat(levels.SelectMany(level => Name($"ItemCountBag of level {level.Level}", level.ItemCountBag)))
                .Concat(levels.SelectMany(level => Name($"ItemSetBag of level {level.Level}", level.ItemSetBag)))
            select $"{config.Place}: {fault}";

        static IEnumerable<string> Name<TKey>(string table, JsonDictionary<TKey, int>? rows)
            where TKey : notnull => rows?.FindRepeatedKeys().Select(key => $"{key} stands twice in {table}") ?? [];
    }

    [ContentCheck]
    private static IEnumerable<string> FindTaskStripOrderErrors()
    {
        var ranks = Assets.ReadJson<Dictionary<TaskStripElementType, int>>("tasks/strip-order.json");
        int customers = ranks[TaskStripElementType.DefaultTask];
        return ranks.Where(kind => kind.Value == customers + 1).Select(kind => $"{kind.Key} would change places with the customers");
    }

    [ContentCheck(RunsForEachProfile = true)]
    private static IEnumerable<string> FindStoryAndCustomerErrors()
    {
        foreach (var chapter in StoryData.Load().SpecialTaskDataList)
        {
            if (chapter.GetSpecialTaskConfig() is not { Spawners.Count: > 0, Reward: not null })
                yield return $"chapter {chapter.ID} has no spawner or no reward in the balance";
            if (chapter.BoardTaskGoals.Count == 0)
                yield return $"content/tasks/story.json: chapter {chapter.ID} asks for nothing";
            foreach (string key in new[] { $"key_special_task_story_{chapter.ID}", $"key_special_task_story_reward_popup_{chapter.ID}" })
            {
                if (LocalizedTexts.Find(key) == null)
                    yield return $"chapter {chapter.ID} has no text '{key}'";
            }
        }
        if (
            Assets.ReadJson<BoardTaskUIData>("tasks/customers.json").BoardTaskAnimations.Count
            < BoardDataLoader.LoadMainBoard().MaxActiveTaskCount + 3
        )
            yield return "there are too few customers for a full strip with extra tasks and a card that is leaving";
    }

    /// <summary>Names each item that can't be made where it is first asked for: hundreds of tasks may want it.</summary>
    private static Func<IEnumerable<BoardTaskGoal>, int, IEnumerable<string>> CreateGoalCheck()
    {
        HashSet<string> named = [];
        var boardData = BoardDataLoader.LoadMainBoard();
        var links = new ItemChainManager(
            BuiltInConfigFiles.Load<ItemChainsConfig>("default_new_spawner_config"),
            boardEntity: null
        ).GetAllLinksOrderedByUnlockLevel();
        var given = GetSetsOfLowestSpawners(Balance.BalanceSpawnerConfig);
        return (goals, level) =>
            goals
                .Where(goal =>
                    boardData.GetExactItemData(goal.ItemSet, goal.ItemLevel, skipWarning: true) == null
                    || !links.Any(link => link.ContainsItemSet(goal.ItemSet) && link.UnlockLevel <= level)
                    || !given.Contains(ItemChainManager.GetDefaultSetIDFromArchivedID(goal.ItemSet))
                )
                .Select(goal => $"{goal.ItemSet}_{goal.ItemLevel}")
                .Where(named.Add)
                .Select(item => $"asks for {item}, which cannot be made at level {level}");
    }

    /// <summary>What the lowest spawner of each kind gives: who has just got it has no other.</summary>
    public static HashSet<int> GetSetsOfLowestSpawners(BalanceSpawnerConfigModel spawners) =>
        [
            .. spawners
                .SpawnerConfigs.Select(spawner => (spawner.SetIDLevel, spawner.SpawnedItems))
                .Concat(spawners.PerishableConfigs.Select(spawner => (spawner.SetIDLevel, spawner.SpawnedItems)))
                .Select(spawner => (Kind: ItemKeyParser.ParseItemInfo(spawner.SetIDLevel), spawner.SpawnedItems))
                .GroupBy(spawner => spawner.Kind.SetID)
                .SelectMany(set => set.MinBy(spawner => spawner.Kind.Level).SpawnedItems)
                .Where(item => item.Probability > 0)
                .Select(item => ItemKeyParser.ParseItemInfo(item.SetIDLevel).SetID),
        ];
}

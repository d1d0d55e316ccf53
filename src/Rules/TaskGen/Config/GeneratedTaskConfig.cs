namespace RibbonRoom;

/// <summary>The config for generating tasks. In the remote config, it is the feature "dynamic_board_task_config".</summary>
public class GeneratedTaskConfig : RemoteConfig<GeneratedTaskConfig>
{
    public bool Enabled;
    public int DynamicTaskInitialLevel;
    public int BoardSweepTriggerSurplus;
    public int SweeperTaskRequestCount;

    [RequiredContent("players beyond the last level get tasks for beginners")]
    public int LevelLoopStart;

    [RequiredContent("all players get tasks of the same level")]
    public int LevelLoopEnd;

    /// <summary>The value of 100 energy in gems. The prices of tasks are calculated from it.</summary>
    [RequiredContent("tasks ask for far too many items")]
    public float EnergyGemIndex;
    public int GroupId;
    public int GlobalResetTasksVersion;
    public int GlobalResetCountdownVersion;
    public int GlobalXpRolloutVersion;
    public int ControlVersion;
    public JsonDictionaryWithStringKeys<int>? ItemXp;
    public XpRewardSettings? XpRewardSettings;
    public JsonDictionaryWithStringKeys<int>? ItemCoin;
    public GlickoRatingConfig? GlickoRatingConfig;
    public List<TaskGenerationLevelConfig>? BoardTaskLevelConfigList;
    public List<IntroTaskLevelData>? StaticLevelConfigs;
    public List<LevelXpConfig>? LevelXpConfigs;
    public List<MinItemLevelsForEnergyMultiplier>? EnergyMultiplierMinLevels;

    protected override string ConfigName => "default_dynamic_board_task_config";

    protected override bool HasAllRequiredValues =>
        !Enabled || (BoardTaskLevelConfigList is { Count: > 0 } levels && levels.TrueForAll(level => level.HasTaskSlots));

    /// <summary>The configs of the last levels repeat in a loop for all higher player levels.</summary>
    public TaskConfigLevel GetConfigLevel(int playerLevel)
    {
        if (playerLevel <= LevelLoopEnd)
            return new(playerLevel);
        int loopLength = Math.Max(1, LevelLoopEnd - LevelLoopStart + 1);
        return new(LevelLoopStart + (playerLevel - LevelLoopEnd - 1) % loopLength);
    }

    public TaskGenerationLevelConfig? FindTaskConfigOfLevel(TaskConfigLevel level) =>
        FindConfigRowThatAppliesToLevel(level, BoardTaskLevelConfigList, config => config.Level);

    /// <summary>Below the first configured level, the first config applies, so that there are always tasks.</summary>
    public TaskGenerationLevelConfig? GetTaskConfigForPlayerLevel(int playerLevel) =>
        FindTaskConfigOfLevel(GetConfigLevel(playerLevel)) ?? BoardTaskLevelConfigList?.MinBy(config => config.Level.Number);

    public LevelXpConfig? FindXpConfigOfLevel(TaskConfigLevel level) =>
        FindConfigRowThatAppliesToLevel(level, LevelXpConfigs, config => config.Level);

    public int GetXpNeededToCompleteLevel(TaskConfigLevel level, int xpRating)
    {
        var ranges = FindXpConfigOfLevel(level)?.XpRanges ?? [];
        var rangeOfRating = ranges.Where(range => range.MinXpRating <= xpRating).MaxBy(range => range.MinXpRating);
        return rangeOfRating?.XP ?? 0;
    }

    /// <summary>For an item that is missing in the coin table, the task grants as many coins as the item costs in gems.</summary>
    public int CalculateTaskCoins(IEnumerable<TaskGoal> goals, ItemGemPrices? prices) =>
        goals.Sum(goal => goal.Quantity * CalculateCoinsForItem(goal, prices));

    /// <summary>For items that are missing in the XP table, the XP is calculated from their coins.</summary>
    public int CalculateTaskXp(IEnumerable<TaskGoal> goals, float xpPerCoin, ItemGemPrices? prices) =>
        goals.Sum(goal =>
            goal.Quantity * (FindCoinsOrXpOfGoalItem(ItemXp, goal) ?? (int)(xpPerCoin * CalculateCoinsForItem(goal, prices)))
        );

    public int GetMinItemLevelForTasks(int itemSetId, int energyMultiplier) =>
        EnergyMultiplierMinLevels?.FindLast(config => config.Multiplier == energyMultiplier)?.GetMinItemLevel(itemSetId) ?? 1;

    private static T? FindConfigRowThatAppliesToLevel<T>(TaskConfigLevel level, List<T>? rows, Func<T, TaskConfigLevel> getLevel)
        where T : class => rows?.Where(row => getLevel(row).Number <= level.Number).MaxBy(row => getLevel(row).Number);

    private static int? FindCoinsOrXpOfGoalItem(JsonDictionaryWithStringKeys<int>? table, TaskGoal goal) =>
        table != null && table.Dict.TryGetValue($"{goal.ItemSet}_{goal.ItemLevel}", out int value) ? value : null;

    private int CalculateCoinsForItem(TaskGoal goal, ItemGemPrices? prices)
    {
        if (FindCoinsOrXpOfGoalItem(ItemCoin, goal) is { } coins)
            return coins;
        var price = (int)MathF.Ceiling(prices?.GetGemPriceIgnoringOwnedItems(goal.ItemSet, goal.ItemLevel) ?? 0);
        LogManager.Log($"[CalculateRewards] No ItemCoin entry for {goal.ItemSet}_{goal.ItemLevel}, using GemIndex fallback: {price}");
        return price;
    }
}

/// <summary>The lowest item levels that tasks can require while the player uses a certain energy multiplier.</summary>
public class MinItemLevelsForEnergyMultiplier
{
    public int Multiplier;
    public List<ItemSetWithMinItemLevel>? MinLevels;

    /// <summary>Returns at least 1, because there are no items below level 1.</summary>
    public int GetMinItemLevel(int itemSetId) => Math.Max(1, MinLevels?.FindLast(entry => entry.SetId == itemSetId)?.MinLevel ?? 1);
}

/// <summary>The lowest item level that tasks can require from one item set.</summary>
public class ItemSetWithMinItemLevel
{
    [ContentReference(ContentReferenceKind.ItemSet)]
    public int SetId;

    [RequiredContent("tasks ask for items that are too easy")]
    public int MinLevel;
}

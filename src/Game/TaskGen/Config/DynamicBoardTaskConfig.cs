namespace RibbonRoom;

/// <summary>Every setting of generated tasks: the remote feature "dynamic_board_task_config".</summary>
public class DynamicBoardTaskConfig : RemoteConfig<DynamicBoardTaskConfig>
{
    public bool Enabled;
    public int DynamicTaskInitialLevel;
    public int BoardSweepTriggerSurplus;
    public int SweeperTaskRequestCount;

    [RequiredContent("players past the last level get a beginner's wishes")]
    public int LevelLoopStart;

    [RequiredContent("everybody gets the wishes of one level")]
    public int LevelLoopEnd;

    /// <summary>The gem value of 100 energy.</summary>
    [RequiredContent("customers wish for far too much")]
    public float EnergyGemIndex;
    public int GroupId;
    public int GlobalResetTasksVersion;
    public int GlobalResetCountdownVersion;
    public int GlobalXpRolloutVersion;
    public int ControlVersion;
    public JsonStringDictionary<int>? ItemXp;
    public XpRewardSettings? XpRewardSettings;
    public JsonStringDictionary<int>? ItemCoin;
    public GlickoRatingConfig? GlickoRatingConfig;
    public List<TaskGenerationLevelModel>? BoardTaskLevelConfigList;
    public List<IntroTaskLevelData>? StaticLevelConfigs;
    public List<LevelXpConfig>? LevelXpConfigs;
    public List<EnergyMultiplierMinLevelConfig>? EnergyMultiplierMinLevels;

    protected override string ConfigName => "default_dynamic_board_task_config";

    protected override bool IsComplete =>
        !Enabled || (BoardTaskLevelConfigList is { Count: > 0 } levels && levels.TrueForAll(level => level.HasTaskSlots));

    /// <summary>The level whose settings a player of this level gets: past the loop's end they begin again at its start.</summary>
    public int GetLoopedLevel(int level)
    {
        if (level <= LevelLoopEnd)
            return level;
        int loopLength = Math.Max(1, LevelLoopEnd - LevelLoopStart + 1);
        return LevelLoopStart + (level - LevelLoopEnd - 1) % loopLength;
    }

    public TaskGenerationLevelModel? GetLevelConfig(int level) => FindRowForLevel(level, BoardTaskLevelConfigList, config => config.Level);

    /// <summary>What customers are made by. Below the first row, the first holds: there are always customers.</summary>
    public TaskGenerationLevelModel? GetLevelConfigOrFirst(int playerLevel) =>
        GetLevelConfig(GetLoopedLevel(playerLevel)) ?? BoardTaskLevelConfigList?.MinBy(config => config.Level);

    public LevelXpConfig? GetLevelXpConfig(int level) => FindRowForLevel(level, LevelXpConfigs, config => config.Level);

    public int GetLevelXp(int level, int xpRating)
    {
        var ranges = GetLevelXpConfig(level)?.XpRanges ?? [];
        var rangeOfRating = ranges.Where(range => range.MinXpRating <= xpRating).MaxBy(range => range.MinXpRating);
        return rangeOfRating?.XP ?? 0;
    }

    /// <summary>An item that the coin table lacks pays its price in gems.</summary>
    public int CalculateCoins(IEnumerable<BoardTaskGoal> goals, IItemPriceProvider? prices) =>
        goals.Sum(goal => goal.Quantity * CalculateCoinsForOneItem(goal, prices));

    /// <summary>An item that the XP table lacks pays a share of its coins.</summary>
    public int CalculateXp(IEnumerable<BoardTaskGoal> goals, float multiplier, IItemPriceProvider? prices) =>
        goals.Sum(goal => goal.Quantity * (FindValueOfItem(ItemXp, goal) ?? (int)(multiplier * CalculateCoinsForOneItem(goal, prices))));

    public int GetMinItemLevel(int setId, int energyMultiplier) =>
        EnergyMultiplierMinLevels?.FindLast(config => config.Multiplier == energyMultiplier)?.GetMinLevel(setId) ?? 1;

    private static T? FindRowForLevel<T>(int level, List<T>? rows, Func<T, int> levelOf)
        where T : class => rows?.Where(row => levelOf(row) <= level).MaxBy(levelOf);

    private static int? FindValueOfItem(JsonStringDictionary<int>? table, BoardTaskGoal goal) =>
        table != null && table.Dict.TryGetValue($"{goal.ItemSet}_{goal.ItemLevel}", out int value) ? value : null;

    private int CalculateCoinsForOneItem(BoardTaskGoal goal, IItemPriceProvider? prices)
    {
        if (FindValueOfItem(ItemCoin, goal) is { } coins)
            return coins;
        var price = (int)MathF.Ceiling(prices?.GetFullGemPrice(goal.ItemSet, goal.ItemLevel) ?? 0);
        LogManager.Log($"[CalculateRewards] No ItemCoin entry for {goal.ItemSet}_{goal.ItemLevel}, using GemIndex fallback: {price}");
        return price;
    }
}

/// <summary>The lowest item levels that tasks ask for under one energy multiplier.</summary>
public class EnergyMultiplierMinLevelConfig
{
    public int Multiplier;
    public List<ItemSetMinLevel>? MinLevels;

    /// <summary>Below 1 there is nothing that anybody could make.</summary>
    public int GetMinLevel(int setId) => Math.Max(1, MinLevels?.FindLast(entry => entry.SetId == setId)?.MinLevel ?? 1);
}

/// <summary>The lowest level that tasks ask for of one set.</summary>
public class ItemSetMinLevel
{
    [ContentReference(ContentReferenceKind.ItemSet)]
    public int SetId;

    [RequiredContent("customers wish for trifles")]
    public int MinLevel;
}

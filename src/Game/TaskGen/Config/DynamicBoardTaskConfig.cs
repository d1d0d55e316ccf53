namespace VevazAzovaz.TaskGen;

/// <summary>Every setting of generated tasks: the remote feature "dynamic_board_task_config".</summary>
public class DynamicBoardTaskConfig : RemoteRecord<DynamicBoardTaskConfig>
{
    public bool Enabled;
    public int DynamicTaskInitialLevel;
    public int BoardSweepTriggerSurplus;
    public int SweeperTaskRequestCount;
    public int LevelLoopStart;
    public int LevelLoopEnd;

    /// <summary>The gem value of 100 energy.</summary>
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
    public List<BoardTaskLevelModel>? BoardTaskLevelConfigList;
    public List<StaticLevelData>? StaticLevelConfigs;
    public List<LevelXpConfig>? LevelXpConfigs;
    public List<EnergyMultiplierMinLevelConfig>? EnergyMultiplierMinLevels;

    protected override string Resource => "default_dynamic_board_task_config";

    public int GetLevelXp(int level, int xpRating) =>
        LevelXpConfigs?.Where(config => config.Level <= level).MaxBy(config => config.Level)
            ?.XpRanges?.Where(range => range.MinXpRating <= xpRating).MaxBy(range => range.MinXpRating)?.XP ?? 0;

    public int GetMinItemLevel(int setId, int energyMultiplier) =>
        EnergyMultiplierMinLevels?.FindLast(config => config.Multiplier == energyMultiplier)?.GetMinLevel(setId) ?? 1;
}

/// <summary>The lowest item levels that tasks ask for under one energy multiplier.</summary>
public class EnergyMultiplierMinLevelConfig
{
    public int Multiplier;
    public List<ItemSetMinLevel>? MinLevels;

    public int GetMinLevel(int setId) => MinLevels?.FindLast(entry => entry.SetId == setId)?.MinLevel ?? 1;
}

/// <summary>The lowest level that tasks ask for of one set.</summary>
public class ItemSetMinLevel
{
    public int SetId;
    public int MinLevel;
}

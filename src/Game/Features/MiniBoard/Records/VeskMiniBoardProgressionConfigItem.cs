namespace VevazAzovaz.RemoteConfig;

/// <summary>The event played on a small second board.</summary>
public class VeskMiniBoardProgressionConfigItem : RecurringEventWithExtras
{
    public VeskMiniBoardProgressionExtraConfigItem MiniBoardProgression = new();
}

/// <summary>The small boards and where their items come from.</summary>
public class VeskMiniBoardProgressionExtraConfigItem
{
    public int MainItemSetID;
    public List<VeskMiniBoardInitialBoardModel> InitialBoardDataList = [];
    public List<VeskMiniBoardItemReward> InitialActiveRewards = [];
    public List<int> TargetItemLevels = [];
    public bool UseSpawnerForItemGet;
    public List<int> SpawnerList = [];
    public List<EnergyDropChance> SpawnerItemProbabilityList = [];
    public List<VeskMiniBoardProgressionSpawnRewardProbabilityConfig> SpawnRewardProbabilityList = [];
    public bool UseTasksForItemGet;
    public List<VeskMiniBoardProgressionTaskRewardConfig> TaskRewardConfigList = [];
    public List<VeskMiniBoardItemDezovReward> ItemDezovRewardList = [];
    public List<BalancePerishableConfigModelItem> PerishableSpawnerList = [];
    public List<RecurringConversionData> ConversionDataList = [];
}

/// <summary>The first layout of one small board.</summary>
public class VeskMiniBoardInitialBoardModel
{
    public int RowCount;
    public int ColumnCount;
    public List<BoardPositionData> InitialPositionData = [];
}

/// <summary>Items for the small board.</summary>
public class VeskMiniBoardItemReward
{
    public string SetIDLevel = "";
    public int Quantity = 1;
    public GameMainReward? Reward;

    /// <summary>Without effect: whatever is listed is given.</summary>
    public float Probability;
}

/// <summary>The extra items of one merge.</summary>
public class VeskMiniBoardItemDezovReward
{
    public string SetIDLevel = "";
    public List<VeskMiniBoardItemReward> Rewards = [];
}

/// <summary>One item that spawners may drop.</summary>
public class VeskMiniBoardProgressionSpawnRewardProbabilityConfig
{
    public string SetIDLevel = "";
    public float Probability;
}

/// <summary>The items paid by tasks within a span of coins.</summary>
public class VeskMiniBoardProgressionTaskRewardConfig
{
    public int MinAmount;
    public int MaxAmount;
    public List<VeskMiniBoardItemReward> ItemRewardList = [];
}

namespace RibbonRoom;

/// <summary>The event played on a small second board.</summary>
public class MiniBoardProgressionConfigItem : RecurringEventWithExtras
{
    public MiniBoardProgressionExtraConfigItem MiniBoardProgression = new();
}

/// <summary>The small boards and where their items come from.</summary>
public class MiniBoardProgressionExtraConfigItem
{
    [ContentReference(ContentReferenceKind.ItemSet)]
    public int MainItemSetID;
    public List<MiniBoardInitialLayout> InitialBoardDataList = [];
    public List<MiniBoardItemReward> InitialActiveRewards = [];
    public List<int> TargetItemLevels = [];
    public bool UseSpawnerForItemGet;

    [ContentReference(ContentReferenceKind.ItemSet)]
    public List<int> SpawnerList = [];
    public List<EnergyDropChance> SpawnerItemProbabilityList = [];
    public List<MiniBoardSpawnRewardConfig> SpawnRewardProbabilityList = [];
    public bool UseTasksForItemGet;
    public List<MiniBoardTaskRewardConfig> TaskRewardConfigList = [];

    [JsonProperty("ItemDezovRewardList")]
    [RequiredContent("merging pays nothing")]
    public List<MiniBoardMergeReward> ItemMergeRewardList = [];
    public List<PerishableConfig> PerishableSpawnerList = [];

    [RequiredContent("what is left over is worth nothing")]
    public List<RecurringConversionData> ConversionDataList = [];
}

/// <summary>The first layout of one small board.</summary>
public class MiniBoardInitialLayout
{
    public int RowCount;
    public int ColumnCount;
    public List<BoardPositionData> InitialPositionData = [];
}

/// <summary>Items for the small board.</summary>
public class MiniBoardItemReward
{
    [RequiredContent("it is no piece of the house")]
    public string SetIDLevel = "";
    public int Quantity = 1;
    public GameMainReward? Reward;

    /// <summary>Without effect: whatever is listed is given.</summary>
    public float Probability;
}

/// <summary>The extra items of one merge.</summary>
public class MiniBoardMergeReward
{
    [RequiredContent("no merge brings it")]
    public string SetIDLevel = "";

    [RequiredContent("the merge pays nothing")]
    public List<MiniBoardItemReward> Rewards = [];
}

/// <summary>One item that spawners may drop.</summary>
public class MiniBoardSpawnRewardConfig
{
    [RequiredContent("it is no piece of the house")]
    public string SetIDLevel = "";
    public float Probability;
}

/// <summary>The items paid by tasks within a span of coins.</summary>
public class MiniBoardTaskRewardConfig
{
    public int MinAmount;

    [RequiredContent("no customer brings it")]
    public int MaxAmount;

    [RequiredContent("the customer brings nothing")]
    public List<MiniBoardItemReward> ItemRewardList = [];
}

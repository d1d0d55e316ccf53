namespace RibbonRoom;

/// <summary>The configuration of the doll's house.</summary>
public class MiniBoardProgressionConfig : RecurringEventConfigBase
{
    public MiniBoardRoomsAndItemsConfig MiniBoardProgression = new();
}

/// <summary>The configuration of the rooms, and of how the player gets items for them.</summary>
public class MiniBoardRoomsAndItemsConfig
{
    [ContentReference(ContentReferenceKind.ItemSet)]
    public int MainItemSetID;
    public List<MiniBoardInitialLayout> InitialBoardDataList = [];
    public List<MiniBoardItemReward> InitialActiveRewards = [];
    public List<int> TargetItemLevels = [];
    public bool UseSpawnerForItemGet;

    [ContentReference(ContentReferenceKind.ItemSet)]
    public List<int> SpawnerList = [];
    public List<EventItemDropChance> SpawnerItemProbabilityList = [];
    public List<MiniBoardSpawnerDropConfig> SpawnRewardProbabilityList = [];
    public bool UseTasksForItemGet;
    public List<MiniBoardTaskRewardConfig> TaskRewardConfigList = [];

    [JsonProperty("ItemDezovRewardList")]
    [RequiredContent("merges give no extra items")]
    public List<MiniBoardMergeReward> ItemMergeRewardList = [];
    public List<PerishableSpawnerConfig> PerishableSpawnerList = [];

    [RequiredContent("players get nothing for the items that are left at the end")]
    public List<RemainingCurrencyConversionData> ConversionDataList = [];
}

public class MiniBoardInitialLayout
{
    public int RowCount;
    public int ColumnCount;
    public List<InitialCellData> InitialPositionData = [];
}

public class MiniBoardItemReward
{
    [RequiredContent("the entry gives no item")]
    public string SetIDLevel = "";
    public int Quantity = 1;
    public CombinedReward? Reward;

    /// <summary>Not used: all listed items are always granted.</summary>
    public float Probability;
}

/// <summary>The additional items for merging two items of one kind.</summary>
public class MiniBoardMergeReward
{
    [RequiredContent("no merge gives this reward")]
    public string SetIDLevel = "";

    [RequiredContent("the merge gives no extra items")]
    public List<MiniBoardItemReward> Rewards = [];
}

/// <summary>One item that spawners may drop.</summary>
public class MiniBoardSpawnerDropConfig
{
    [RequiredContent("the entry gives no item")]
    public string SetIDLevel = "";
    public float Probability;
}

/// <summary>The items that a task grants if its coin reward is within a range.</summary>
public class MiniBoardTaskRewardConfig
{
    public int MinAmount;

    [RequiredContent("no task gives these items")]
    public int MaxAmount;

    [RequiredContent("the task gives no items")]
    public List<MiniBoardItemReward> ItemRewardList = [];
}

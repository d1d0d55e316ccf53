namespace RibbonRoom;

/// <summary>
/// The chances that merging two items also creates a copy of the new item in a bubble, and the prices for popping the bubble.
/// </summary>
public class BubblesConfig : RemoteConfig<BubblesConfig>
{
    protected override string ConfigName => "default_bubble_config";

    public bool ProbabilityLogicActive;
    public bool AllowGemSkipWithRewarded;
    public int BubbleTimeSeconds;
    public int MaxActiveBubbleCount;
    public int BubblePinMinLevel;
    public int SessionBubblePinAdLimit;
    public int MinBubblePinCountForAd;
    public List<BubbleGroupConfig> BubbleGroupList = [];

    /// <summary>The chances and prices that several item sets share.</summary>
    public class BubbleGroupConfig
    {
        public int GroupID;
        public List<BubbleItemConfig> BubbleItemList = [];
    }

    /// <summary>The chance and price of a bubble for one item level.</summary>
    public class BubbleItemConfig
    {
        public int Level;
        public float BubbleChance;

        [JsonProperty(Required = Required.Always)]
        public int ReqGemToSkip;
        public bool Rewarded;
    }
}

/// <summary>Settings for the whole board, and the item sets that can appear in bubbles.</summary>
public class ItemSetsConfig : RemoteConfig<ItemSetsConfig>
{
    protected override string ConfigName => "default_item_set_config";

    public bool SpawnersUseBigCapacity;
    public bool AutoSpawnersUseAltLogic;
    public bool UseVariantItemDictionary;
    public List<ItemSetConfig> BalanceSetList = [];

    /// <summary>
    /// Contains the minimum levels at which merging items of a set can create a bubble for a task: the level of the merged item, and the
    /// level of the item that the task requires. The bubble group contains the chances and prices.
    /// </summary>
    public class ItemSetConfig
    {
        [ContentReference(ContentReferenceKind.ItemSet)]
        public int SetID;
        public int MinLevelForBubble;
        public int MinTaskForBubble;
        public int BubbleGroupId;
    }
}

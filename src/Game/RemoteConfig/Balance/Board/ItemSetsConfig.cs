namespace RibbonRoom;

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

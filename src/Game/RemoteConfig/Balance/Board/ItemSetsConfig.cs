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
    /// The lowest level of a merged item and the lowest item level required by a task for which a merge creates a bubble, and the price
    /// group of these bubbles.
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

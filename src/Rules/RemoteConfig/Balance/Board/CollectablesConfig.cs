namespace RibbonRoom;

/// <summary>The values of the currency items, and the currency items that appear after merges and when bubbles burst.</summary>
public class CollectablesConfig : RemoteConfig<CollectablesConfig>
{
    protected override string ConfigName => "default_collectable_config";

    public int ExtraItemMinLevel;

    [JsonProperty("ExtraItemIdOnDezov")]
    public string? ExtraItemIdOnMerge;
    public string? ExtraItemIdOnBubble;
    public List<CollectableItemConfig> CollectableItems = [];

    /// <summary>The value of one currency item. If an amount is 0, the value from the item's definition is used.</summary>
    public class CollectableItemConfig
    {
        public string SetIDLevel = "";
        public int RewardAmount;
        public int AnimatedAmount;
    }
}

namespace RibbonRoom;

/// <summary>What the currency items are worth, and which of them merges and burst bubbles leave.</summary>
public class BalanceCollectableConfigModel : RemoteConfig<BalanceCollectableConfigModel>
{
    protected override string ConfigName => "default_collectable_config";

    public int ExtraItemMinLevel;

    [JsonProperty("ExtraItemIdOnDezov")]
    public string? ExtraItemIdOnMerge;
    public string? ExtraItemIdOnBubble;
    public List<BalanceCollectableItemModel> CollectableItems = [];

    /// <summary>The worth of one currency item; an amount of 0 leaves it to the item's definition.</summary>
    public class BalanceCollectableItemModel
    {
        public string SetIDLevel = "";
        public int RewardAmount;
        public int AnimatedAmount;
    }
}

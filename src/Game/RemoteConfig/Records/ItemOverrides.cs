namespace RibbonRoom.RemoteConfig;

/// <summary>Overrides for the currency items.</summary>
public class CollectableConfigModel
{
    public int ExtraItemMinimumLevel;

    [JsonProperty("ExtraItemCollectableOnDezov")]
    public string ExtraItemCollectableOnMerge = "";
    public string ExtraItemCollectableOnBubbleFinished = "";
    public List<CollectableElementModel> Values = [];
}

/// <summary>The override of one currency item.</summary>
public class CollectableElementModel
{
    public string SetIDLevel = "";
    public int RewardAmount;
    public int AnimatedAmount;
}

namespace VevazAzovaz.RemoteConfig;

/// <summary>Overrides for the currency items.</summary>
public class VeskCollectableConfigModel
{
    public int ExtraItemMinimumLevel;
    public string ExtraItemCollectableOnDezov = "";
    public string ExtraItemCollectableOnBubbleFinished = "";
    public List<VeskCollectableElementModel> Values = [];
}

/// <summary>The override of one currency item.</summary>
public class VeskCollectableElementModel
{
    public string SetIDLevel = "";
    public int RewardAmount;
    public int AnimatedAmount;
}

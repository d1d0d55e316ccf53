namespace VevazAzovaz.RemoteConfig;

/// <summary>Overrides for single spawners.</summary>
public class VeskIndividualSpawnerConfigModel
{
    public List<VeskSpawnerElementModel> Values = [];
}

/// <summary>The override of one spawner.</summary>
public class VeskSpawnerElementModel
{
    public string SetIDLevel = "";
    public int SmallCapacity;
    public int BigCapacity;
    public int ChargeTime;
    public int GemSkipAmount;
    public int GemDecreaseCount;
    public int RewardedCapacity;
}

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

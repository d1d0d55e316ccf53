namespace RibbonRoom;

/// <summary>What spawners, the machines that wear out and their charge items hold and cost.</summary>
public class BalanceSpawnerConfigModel : RemoteRecord<BalanceSpawnerConfigModel>
{
    protected override string Resource => "default_spawner_config";

    public bool PreventRecharge;
    public List<BalanceSpawnerConfigModelItem> SpawnerConfigs = [];
    public List<BalancePerishableConfigModelItem> PerishableConfigs = [];
    public List<BalanceChargeModelItem> ChargeConfigs = [];
}

/// <summary>One level of a spawner that refills over time.</summary>
public class BalanceSpawnerConfigModelItem
{
    public string SetIDLevel = "";
    public bool UsesEnergy;
    public int SmallCapacity;
    public int BigCapacity;

    /// <summary>Seconds to refill the big capacity.</summary>
    public int ChargeTime;

    [JsonProperty(Required = Required.Always)]
    public int GemSkipAmount;
    public int GemDecreaseCount;
    public int RewardedCapacity;
    public List<BalanceSpawnItemModelItem> SpawnedItems = [];
    public List<BalanceSpawnItemModelItem> TutorialItems = [];
    public SpawnerState SpawnerStartState;
    public SpawnerState SpawnerSkippedState;
}

/// <summary>A spawner with a fixed number of uses.</summary>
public class BalancePerishableConfigModelItem
{
    public string SetIDLevel = "";
    public bool UsesEnergy;
    public int Capacity;

    /// <summary>The item left behind after the last use; empty for none.</summary>
    public string PerishedSpawn = "";

    [Names(Named.ItemSet)]
    public int ChargeSetID;
    public int ChargedCapacity;
    public bool ShowItemPercentages;
    public bool NonProbabilistic;
    public bool HasProgressText;
    public bool UseIndexedSpawn;
    public List<BalanceSpawnItemModelItem> SpawnedItems = [];
    public List<BalanceSpawnIndexedItemGroup> IndexedSpawnedItems = [];
}

/// <summary>The capacity that one charge item adds.</summary>
public class BalanceChargeModelItem
{
    public string SetIDLevel = "";
    public int ChargedCapacity;
}

/// <summary>One possible output of a spawner or chest.</summary>
public class BalanceSpawnItemModelItem
{
    public string SetIDLevel = "";
    public float Probability;

    /// <summary>The item comes out in jelly.</summary>
    public bool IsLocked;

    public GameMainReward? Reward;
}

/// <summary>The outputs of one particular use of a perishable spawner.</summary>
public class BalanceSpawnIndexedItemGroup
{
    public int Index;
    public List<BalanceSpawnItemModelItem> ItemList = [];
}

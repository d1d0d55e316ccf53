namespace RibbonRoom;

/// <summary>The contents of every chest and box.</summary>
public class BalanceChestConfigModel : RemoteRecord<BalanceChestConfigModel>
{
    protected override string Resource => "default_chest_config";

    public List<BalanceChestConfigModelItem> ChestConfigs = [];
    public List<BalancePickBoxConfigModelItem> PickBoxConfigs = [];
    public List<BalancePerishableConfigModelItem> PerishableConfigs = [];
    public List<BalanceLevelBasedChestSpawnerConfigModelItem> LevelBasedChestConfigs = [];
    public List<BalanceTaskSupportChestModel>? TaskSupportChests;
}

/// <summary>What all chests that take time to open have in common.</summary>
public class BalanceChestModelBase
{
    public string SetIDLevel = "";
    public bool UsesEnergy;
    public int Capacity;

    /// <summary>Seconds to open.</summary>
    public int ChargeTime;

    [JsonProperty(Required = Required.Always)]
    public int GemSkipAmount;
    public int GemDecreaseCount;

    /// <summary>The outputs come in list order.</summary>
    public bool NonProbabilistic;
}

/// <summary>A chest with one table of contents.</summary>
public class BalanceChestConfigModelItem : BalanceChestModelBase
{
    public List<BalanceSpawnItemModelItem> SpawnedItems = [];
}

/// <summary>A chest whose contents grow with the player's level.</summary>
public class BalanceLevelBasedChestSpawnerConfigModelItem : BalanceChestModelBase
{
    public List<BalanceLevelBasedChestSpawn> LevelBasedChestSpawnList = [];
}

/// <summary>The contents of a chest from one player level on.</summary>
public class BalanceLevelBasedChestSpawn
{
    public int LevelThreshold;
    public List<BalanceSpawnItemModelItem> SpawnedItems = [];
}

/// <summary>A box that offers three choices, either always the same tables or by player level.</summary>
public class BalancePickBoxConfigModelItem
{
    public string SetIDLevel = "";
    public List<BalanceSpawnItemModelItem>? SpawnedItems1;
    public List<BalanceSpawnItemModelItem>? SpawnedItems2;
    public List<BalanceSpawnItemModelItem>? SpawnedItems3;
    public BalancePickBoxLevelBucket[]? LevelBuckets;
}

/// <summary>The three choices of a pick box up to one player level.</summary>
public class BalancePickBoxLevelBucket
{
    public int MaxLevel;
    public List<BalanceSpawnItemModelItem> SpawnedItems1 = [];
    public List<BalanceSpawnItemModelItem> SpawnedItems2 = [];
    public List<BalanceSpawnItemModelItem> SpawnedItems3 = [];
}

/// <summary>A chest that gives what open tasks ask for.</summary>
public class BalanceTaskSupportChestModel
{
    public string SetIDLevel = "";
    public int Capacity;
    public List<BalanceTaskSupportCategory> Categories = [];
}

/// <summary>One band of item levels of a task-support chest, and its share.</summary>
public class BalanceTaskSupportCategory
{
    public float Probability;
    public List<BalanceTaskSupportCategorySet> Sets = [];
}

/// <summary>The levels of one item set that belong to a band.</summary>
public class BalanceTaskSupportCategorySet
{
    [Names(Named.ItemSet)]
    public string SetID = "";
    public int MinLevel;
    public int MaxLevel;
}

namespace RibbonRoom;

/// <summary>The contents of every chest and box.</summary>
public class BalanceChestConfigModel : RemoteConfig<BalanceChestConfigModel>
{
    protected override string ConfigName => "default_chest_config";

    public List<ChestConfig> ChestConfigs = [];
    public List<PickBoxConfig> PickBoxConfigs = [];
    public List<PerishableConfig> PerishableConfigs = [];
    public List<ChestConfig> LevelBasedChestConfigs = [];
    public List<TaskSupportChestConfig>? TaskSupportChests;
}

/// <summary>A chest that takes time to open.</summary>
public class ChestConfig : ItemConfig
{
    public bool UsesEnergy;
    public int Capacity;

    /// <summary>Seconds to open.</summary>
    public int ChargeTime;

    [JsonProperty(Required = Required.Always)]
    public int GemSkipAmount;
    public int GemDecreaseCount;

    /// <summary>The outputs come in list order.</summary>
    public bool NonProbabilistic;
    public List<SpawnOutput> SpawnedItems = [];

    /// <summary>In place of that, contents that grow with the player's level.</summary>
    public List<BalanceLevelBasedChestSpawn> LevelBasedChestSpawnList = [];

    public List<SpawnOutput> GetContents(int playerLevel)
    {
        if (LevelBasedChestSpawnList is not { Count: > 0 })
            return SpawnedItems;
        var reachedEntries = LevelBasedChestSpawnList.Where(entry => entry.LevelThreshold > 0 && entry.LevelThreshold <= playerLevel);
        return reachedEntries.MaxBy(entry => entry.LevelThreshold)?.SpawnedItems ?? [];
    }
}

/// <summary>The contents of a chest from one player level on.</summary>
public class BalanceLevelBasedChestSpawn
{
    public int LevelThreshold;
    public List<SpawnOutput> SpawnedItems = [];
}

/// <summary>A box that offers three choices, either always the same tables or by player level.</summary>
public class PickBoxConfig : ItemConfig
{
    public List<SpawnOutput>? SpawnedItems1;
    public List<SpawnOutput>? SpawnedItems2;
    public List<SpawnOutput>? SpawnedItems3;
    public BalancePickBoxLevelBucket[]? LevelBuckets;

    /// <summary>One for each of the three choices.</summary>
    public List<SpawnOutput>?[] GetChoices(int playerLevel)
    {
        var bucket = LevelBuckets?.FirstOrDefault(bucket => bucket.MaxLevel >= playerLevel) ?? LevelBuckets?.LastOrDefault();
        return bucket == null
            ? [SpawnedItems1, SpawnedItems2, SpawnedItems3]
            : [bucket.SpawnedItems1, bucket.SpawnedItems2, bucket.SpawnedItems3];
    }
}

/// <summary>The three choices of a pick box up to one player level.</summary>
public class BalancePickBoxLevelBucket
{
    public int MaxLevel;
    public List<SpawnOutput> SpawnedItems1 = [];
    public List<SpawnOutput> SpawnedItems2 = [];
    public List<SpawnOutput> SpawnedItems3 = [];
}

/// <summary>A chest that gives what open tasks ask for.</summary>
public class TaskSupportChestConfig : ItemConfig
{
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
    [ContentReference(ContentReferenceKind.ItemSet)]
    public string SetID = "";
    public int MinLevel;
    public int MaxLevel;
}

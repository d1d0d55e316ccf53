namespace RibbonRoom;

/// <summary>The contents of every chest and box.</summary>
public class ChestsConfig : RemoteConfig<ChestsConfig>
{
    protected override string ConfigName => "default_chest_config";

    public List<ChestConfig> ChestConfigs = [];
    public List<PickBoxConfig> PickBoxConfigs = [];
    public List<PerishableSpawnerConfig> PerishableConfigs = [];
    public List<ChestConfig> LevelBasedChestConfigs = [];
    public List<TaskSupportChestConfig>? TaskSupportChests;
}

/// <summary>A chest that takes time to open.</summary>
public class ChestConfig : ItemConfig
{
    public bool UsesEnergy;
    public int Capacity;

    /// <summary>The seconds until the chest opens.</summary>
    public int ChargeTime;

    [JsonProperty(Required = Required.Always)]
    public int GemSkipAmount;
    public int GemDecreaseCount;

    /// <summary>True if the items come out in the order of the list instead of randomly.</summary>
    public bool NonProbabilistic;
    public List<SpawnableItemConfig> SpawnedItems = [];

    /// <summary>The contents for different player levels. If this list is not empty, it replaces <see cref="SpawnedItems"/>.</summary>
    public List<ChestContentsForLevels> LevelBasedChestSpawnList = [];

    public List<SpawnableItemConfig> GetSpawnableItems(int playerLevel)
    {
        if (LevelBasedChestSpawnList is not { Count: > 0 })
            return SpawnedItems;
        var reachedEntries = LevelBasedChestSpawnList.Where(entry => entry.LevelThreshold > 0 && entry.LevelThreshold <= playerLevel);
        return reachedEntries.MaxBy(entry => entry.LevelThreshold)?.SpawnedItems ?? [];
    }
}

/// <summary>The contents of a chest from a certain player level on.</summary>
public class ChestContentsForLevels
{
    public int LevelThreshold;
    public List<SpawnableItemConfig> SpawnedItems = [];
}

/// <summary>A box that offers three items, of which the player chooses one.</summary>
public class PickBoxConfig : ItemConfig
{
    public List<SpawnableItemConfig>? SpawnedItems1;
    public List<SpawnableItemConfig>? SpawnedItems2;
    public List<SpawnableItemConfig>? SpawnedItems3;
    public ItemChoicesOfPickBox[]? LevelBuckets;

    /// <summary>Returns the possible items for each of the three choices.</summary>
    public List<SpawnableItemConfig>?[] GetPossibleItemsOfEachChoice(int playerLevel)
    {
        var bucket = LevelBuckets?.FirstOrDefault(bucket => bucket.MaxLevel >= playerLevel) ?? LevelBuckets?.LastOrDefault();
        return bucket == null
            ? [SpawnedItems1, SpawnedItems2, SpawnedItems3]
            : [bucket.SpawnedItems1, bucket.SpawnedItems2, bucket.SpawnedItems3];
    }
}

/// <summary>The three choices of a pick box for players up to a certain level.</summary>
public class ItemChoicesOfPickBox
{
    public int MaxLevel;
    public List<SpawnableItemConfig> SpawnedItems1 = [];
    public List<SpawnableItemConfig> SpawnedItems2 = [];
    public List<SpawnableItemConfig> SpawnedItems3 = [];
}

/// <summary>A chest with items that help the player to complete the current tasks.</summary>
public class TaskSupportChestConfig : ItemConfig
{
    public int Capacity;
    public List<TaskSupportChestCategory> Categories = [];
}

/// <summary>A group of item levels in a task-support chest, and the probability of that group.</summary>
public class TaskSupportChestCategory
{
    public float Probability;
    public List<TaskSupportChestItemLevelRange> Sets = [];
}

/// <summary>The levels of one item set that belong to the group.</summary>
public class TaskSupportChestItemLevelRange
{
    [ContentReference(ContentReferenceKind.ItemSet)]
    public string SetID = "";
    public int MinLevel;
    public int MaxLevel;
}

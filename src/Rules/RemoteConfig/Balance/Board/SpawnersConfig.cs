namespace RibbonRoom;

/// <summary>The capacities, prices and spawned items of all spawners, and the items that charge a used-up spawner.</summary>
public class SpawnersConfig : RemoteConfig<SpawnersConfig>
{
    protected override string ConfigName => "default_spawner_config";

    public bool PreventRecharge;
    public List<SpawnerConfig> SpawnerConfigs = [];
    public List<PerishableSpawnerConfig> PerishableConfigs = [];
    public List<ChargeItemConfig> ChargeConfigs = [];
}

/// <summary>The balance values of one item. All versions of an item chain use the config of the first version.</summary>
public abstract class ItemConfig
{
    public string SetIDLevel = "";
}

/// <summary>The config of a spawner that refills over time. Each item level of a spawner has its own config.</summary>
public class SpawnerConfig : ItemConfig
{
    public bool UsesEnergy;

    [RequiredContent("the spawner never runs out of items")]
    public int SmallCapacity;

    [RequiredContent("the spawner gives no items")]
    public int BigCapacity;

    /// <summary>The seconds until an empty spawner is refilled to its <see cref="BigCapacity"/>.</summary>
    [RequiredContent("the spawner never runs out of items")]
    public int ChargeTime;

    [JsonProperty(Required = Required.Always)]
    [RequiredContent("players can skip the recharge for free")]
    public int GemSkipAmount;
    public int GemDecreaseCount;

    [RequiredContent("watching an ad gives no items")]
    public int RewardedCapacity;

    [RequiredContent("the spawner gives no items")]
    public List<SpawnableItemConfig> SpawnedItems = [];
    public List<SpawnableItemConfig> TutorialItems = [];
    public SpawnerState SpawnerStartState;
    public SpawnerState SpawnerSkippedState;
}

/// <summary>A spawner with a fixed number of uses.</summary>
public class PerishableSpawnerConfig : ItemConfig
{
    public bool UsesEnergy;

    [RequiredContent("the spawner gives no items")]
    public int Capacity;

    /// <summary>The item that is left behind after the last use. Empty if there is none.</summary>
    public string PerishedSpawn = "";

    [ContentReference(ContentReferenceKind.ItemSet)]
    public int ChargeSetID;
    public int ChargedCapacity;
    public bool ShowItemPercentages;
    public bool NonProbabilistic;
    public bool HasProgressText;
    public bool UseIndexedSpawn;
    public List<SpawnableItemConfig> SpawnedItems = [];

    /// <summary>
    /// The tables of items for the individual uses of the spawner, if <see cref="UseIndexedSpawn"/> is set. The last table applies to all
    /// further uses.
    /// </summary>
    public List<SpawnerUseConfig> IndexedSpawnedItems = [];

    /// <summary>Returns the items in the order in which they come out of the spawner, or null if they are picked randomly.</summary>
    public List<SpawnableItemConfig>? GetItemsInFixedOrder() => NonProbabilistic && !UseIndexedSpawn ? SpawnedItems : null;

    public List<SpawnableItemConfig> GetSpawnableItemsOfNextUse(int usesLeftAfterNextUse)
    {
        if (!UseIndexedSpawn)
            return SpawnedItems;
        var useIndex = Capacity - usesLeftAfterNextUse;
        var outputs = IndexedSpawnedItems.Find(group => group.Index == useIndex) ?? IndexedSpawnedItems.LastOrDefault();
        return outputs == null ? SpawnedItems : outputs.ItemList;
    }
}

/// <summary>The number of uses that a charge item adds.</summary>
public class ChargeItemConfig : ItemConfig
{
    public int ChargedCapacity;
}

/// <summary>An item that a spawner or chest can give, and its probability.</summary>
public class SpawnableItemConfig
{
    public string SetIDLevel = "";
    public float Probability;

    /// <summary>True if the item is covered by jelly.</summary>
    public bool IsLocked;

    public CombinedReward? Reward;
}

/// <summary>The items that a perishable spawner can give at one individual use.</summary>
public class SpawnerUseConfig
{
    public int Index;
    public List<SpawnableItemConfig> ItemList = [];
}

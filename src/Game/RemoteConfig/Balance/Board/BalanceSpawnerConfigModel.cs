namespace RibbonRoom;

/// <summary>What spawners, the machines that wear out and their charge items hold and cost.</summary>
public class BalanceSpawnerConfigModel : RemoteConfig<BalanceSpawnerConfigModel>
{
    protected override string ConfigName => "default_spawner_config";

    public bool PreventRecharge;
    public List<SpawnerConfig> SpawnerConfigs = [];
    public List<PerishableConfig> PerishableConfigs = [];
    public List<ChargeConfig> ChargeConfigs = [];
}

/// <summary>What the balance says of one kind of item, named by its set and level. A chain's later links share the record of the first.</summary>
public abstract class ItemConfig
{
    public string SetIDLevel = "";
}

/// <summary>One level of a spawner that refills over time.</summary>
public class SpawnerConfig : ItemConfig
{
    public bool UsesEnergy;

    [RequiredContent("it never runs dry")]
    public int SmallCapacity;

    [RequiredContent("it gives nothing")]
    public int BigCapacity;

    /// <summary>Seconds to refill the big capacity.</summary>
    [RequiredContent("it never runs dry")]
    public int ChargeTime;

    [JsonProperty(Required = Required.Always)]
    [RequiredContent("its wait is skipped for nothing")]
    public int GemSkipAmount;
    public int GemDecreaseCount;

    [RequiredContent("a clip gives nothing")]
    public int RewardedCapacity;

    [RequiredContent("it gives nothing")]
    public List<SpawnOutput> SpawnedItems = [];
    public List<SpawnOutput> TutorialItems = [];
    public SpawnerState SpawnerStartState;
    public SpawnerState SpawnerSkippedState;
}

/// <summary>A spawner with a fixed number of uses.</summary>
public class PerishableConfig : ItemConfig
{
    public bool UsesEnergy;

    [RequiredContent("it gives nothing")]
    public int Capacity;

    /// <summary>The item left behind after the last use; empty for none.</summary>
    public string PerishedSpawn = "";

    [ContentReference(ContentReferenceKind.ItemSet)]
    public int ChargeSetID;
    public int ChargedCapacity;
    public bool ShowItemPercentages;
    public bool NonProbabilistic;
    public bool HasProgressText;
    public bool UseIndexedSpawn;
    public List<SpawnOutput> SpawnedItems = [];

    /// <summary>With <see cref="UseIndexedSpawn"/> each use has a table of its own, and those beyond the last share it.</summary>
    public List<BalanceSpawnIndexedItemGroup> IndexedSpawnedItems = [];

    /// <summary>What it gives one after another; none where chance decides.</summary>
    public List<SpawnOutput>? GetContents() => NonProbabilistic && !UseIndexedSpawn ? SpawnedItems : null;

    /// <param name="remainingUses">How often it can still be used after this use.</param>
    public List<SpawnOutput> GetOutputsOfUse(int remainingUses)
    {
        if (!UseIndexedSpawn)
            return SpawnedItems;
        var useIndex = Capacity - remainingUses;
        var outputs = IndexedSpawnedItems.Find(group => group.Index == useIndex) ?? IndexedSpawnedItems.LastOrDefault();
        return outputs == null ? SpawnedItems : outputs.ItemList;
    }
}

/// <summary>The capacity that one charge item adds.</summary>
public class ChargeConfig : ItemConfig
{
    public int ChargedCapacity;
}

/// <summary>One possible output of a spawner or chest.</summary>
public class SpawnOutput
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
    public List<SpawnOutput> ItemList = [];
}

namespace VevazAzovaz.RemoteConfig;

/// <summary>A perishable spawner's rules as saved with an event, so that they last as long as the event does.</summary>
public class PerishableSpawnerEntity
{
    public int SetID;
    public bool UsesEnergy;
    public int Capacity;
    public bool NonProbabilistic;
    public bool UseIndexedSpawn;
    public List<SpawnerSpawnedItem> SpawnedItems = [];
    public List<SpawnerSpawnIndexedItemGroup> IndexedSpawnedItemGroups = [];
}

/// <summary>One saved output.</summary>
public class SpawnerSpawnedItem
{
    public string SetIDLevel = "";
    public float Probability;
    public bool IsLocked;
    public GameMainReward? Reward;
}

/// <summary>The saved outputs of one particular use.</summary>
public class SpawnerSpawnIndexedItemGroup
{
    public int Index;
    public List<SpawnerSpawnedItem> SpawnedItems = [];
}

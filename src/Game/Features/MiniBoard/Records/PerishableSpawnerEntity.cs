namespace RibbonRoom;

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

    public SpawnerSpawnedItem? GetRandomItem() => Draw(SpawnedItems);

    /// <param name="currentCapacity">What is left after this item.</param>
    public SpawnerSpawnedItem? GetNonProbabilisticItem(int currentCapacity) => SpawnTable.InOrder(SpawnedItems, currentCapacity);

    public SpawnerSpawnedItem? GetIndexedSpawnedItem(int currentCapacity) =>
        (IndexedSpawnedItemGroups.Find(each => each.Index == Capacity - currentCapacity) ?? IndexedSpawnedItemGroups.LastOrDefault())
            is { } group
            ? Draw(group.SpawnedItems)
            : null;

    private static SpawnerSpawnedItem? Draw(List<SpawnerSpawnedItem> table)
    {
        float roll = Rng.Value,
            sum = 0;
        return table.Find(entry => roll <= (sum += entry.Probability));
    }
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

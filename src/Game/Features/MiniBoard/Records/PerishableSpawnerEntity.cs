namespace RibbonRoom;

/// <summary>A perishable spawner's rules as saved with an event, so that they last as long as the event does.</summary>
public class PerishableSpawnerEntity
{
    public int SetID;
    public bool UsesEnergy;
    public int Capacity;
    public bool NonProbabilistic;
    public bool UseIndexedSpawn;
    public List<Output> SpawnedItems = [];
    public List<SpawnerSpawnIndexedItemGroup> IndexedSpawnedItemGroups = [];

    public PerishableSpawnerEntity() { }

    public PerishableSpawnerEntity(PerishableConfig config)
    {
        SetID = StringUtils.ParseSetIDAndLevelItemInfo(config.SetIDLevel).SetID;
        (UsesEnergy, Capacity) = (config.UsesEnergy, config.Capacity);
        (NonProbabilistic, UseIndexedSpawn) = (config.NonProbabilistic, config.UseIndexedSpawn);
        SpawnedItems = [.. config.SpawnedItems];
        IndexedSpawnedItemGroups = config.IndexedSpawnedItems.ConvertAll(use => new SpawnerSpawnIndexedItemGroup
        {
            Index = use.Index,
            SpawnedItems = [.. use.ItemList],
        });
    }

    public Output? GetRandomItem() => Draw(SpawnedItems);

    /// <param name="currentCapacity">What is left after this item.</param>
    public Output? GetNonProbabilisticItem(int currentCapacity) => SpawnTable.InOrder(SpawnedItems, currentCapacity);

    public Output? GetIndexedSpawnedItem(int currentCapacity) =>
        (IndexedSpawnedItemGroups.Find(each => each.Index == Capacity - currentCapacity) ?? IndexedSpawnedItemGroups.LastOrDefault())
            is { } group
            ? Draw(group.SpawnedItems)
            : null;

    private static Output? Draw(List<Output> table)
    {
        float roll = Rng.Value,
            sum = 0;
        return table.Find(entry => roll <= (sum += entry.Probability));
    }
}

/// <summary>The saved outputs of one particular use.</summary>
public class SpawnerSpawnIndexedItemGroup
{
    public int Index;
    public List<Output> SpawnedItems = [];
}

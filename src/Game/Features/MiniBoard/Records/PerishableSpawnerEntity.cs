/*
 * Copies a perishable spawner's config into plain fields and picks outputs from that copy: by
 * chance, by remaining count, or by chance within the group for the current use. The flags are
 * stored but not read by the picking methods, so the caller chooses among them.
 */
namespace RibbonRoom;

/// <summary>A perishable spawner's rules as saved with an event, so that they last as long as the event does.</summary>
public class PerishableSpawnerEntity
{
    public int SetID;
    public bool UsesEnergy;
    public int Capacity;
    public bool NonProbabilistic;
    public bool UseIndexedSpawn;
    public List<SpawnOutput> SpawnedItems = [];
    public List<SpawnerSpawnIndexedItemGroup> IndexedSpawnedItemGroups = [];

    public PerishableSpawnerEntity() { }

    public PerishableSpawnerEntity(PerishableConfig config)
    {
        SetID = ItemKeyParser.ParseItemInfo(config.SetIDLevel).SetID;
        (UsesEnergy, Capacity) = (config.UsesEnergy, config.Capacity);
        (NonProbabilistic, UseIndexedSpawn) = (config.NonProbabilistic, config.UseIndexedSpawn);
        // A new list, so entries later added to or removed from the config's list do not show up
        // here.
        SpawnedItems = [.. config.SpawnedItems];
        IndexedSpawnedItemGroups = config.IndexedSpawnedItems.ConvertAll(use => new SpawnerSpawnIndexedItemGroup
        {
            Index = use.Index,
            SpawnedItems = [.. use.ItemList],
        });
    }

    public SpawnOutput? PickRandomItem() => PickByProbability(SpawnedItems);

    /// <param name="remainingCapacity">What is left after this item.</param>
    public SpawnOutput? GetNextItemInOrder(int remainingCapacity) => SpawnTable.GetEntryByRemainingCount(SpawnedItems, remainingCapacity);

    /// <summary>
    /// With Capacity 10 and 7 left after this item, 10 - 7 = 3 selects the group with Index 3.
    /// Without a match the last group in the list serves; without groups the result is null.
    /// </summary>
    public SpawnOutput? PickItemByUseCount(int remainingCapacity) =>
        (IndexedSpawnedItemGroups.Find(each => each.Index == Capacity - remainingCapacity) ?? IndexedSpawnedItemGroups.LastOrDefault())
            is { } group
            ? PickByProbability(group.SpawnedItems)
            : null;

    private static SpawnOutput? PickByProbability(List<SpawnOutput> table)
    {
        float roll = Rng.NextFloat,
            sum = 0;
        // Entries of 0.2 and 0.5 add up to 0.2, then 0.7, so a roll of 0.6 takes the second. A
        // roll above the total finds none.
        return table.Find(entry => roll <= (sum += entry.Probability));
    }
}

/// <summary>The saved outputs of one particular use.</summary>
public class SpawnerSpawnIndexedItemGroup
{
    public int Index;
    public List<SpawnOutput> SpawnedItems = [];
}

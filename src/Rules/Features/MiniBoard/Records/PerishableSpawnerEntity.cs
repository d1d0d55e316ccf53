/*
 * Keeps one crate's settings and picks the item that a tap on it yields. SavedMiniBoard finds the
 * entry by SetID and calls one of the three pickers: the one for the current tap if
 * UseIndexedSpawn is set, else the one in config order if NonProbabilistic is set, else the random
 * one. If the result is null or unknown to the board, the caller takes the first known item in
 * SpawnedItems.
 */
namespace RibbonRoom;

/// <summary>The rules of a crate, which don't change during an event run.</summary>
public class PerishableSpawnerEntity
{
    public int SetID;
    public bool UsesEnergy;
    public int Capacity;
    public bool NonProbabilistic;
    public bool UseIndexedSpawn;
    public List<SpawnableItemConfig> SpawnedItems = [];
    public List<CrateItemsForNthTap> IndexedSpawnedItemGroups = [];

    public PerishableSpawnerEntity() { }

    public PerishableSpawnerEntity(PerishableSpawnerConfig config)
    {
        SetID = ItemKeyConverter.ParseItemInfo(config.SetIDLevel).SetID;
        UsesEnergy = config.UsesEnergy;
        Capacity = config.Capacity;
        NonProbabilistic = config.NonProbabilistic;
        UseIndexedSpawn = config.UseIndexedSpawn;
        SpawnedItems = [.. config.SpawnedItems];
        IndexedSpawnedItemGroups = config.IndexedSpawnedItems.ConvertAll(group => new CrateItemsForNthTap
        {
            Index = group.Index,
            SpawnedItems = [.. group.ItemList],
        });
    }

    public SpawnableItemConfig? PickRandomItem() => PickItemByProbability(SpawnedItems);

    /// <param name="remainingCapacity">The number of items left after this one.</param>
    public SpawnableItemConfig? GetNextItemInConfigOrder(int remainingCapacity) =>
        RandomSpawnedItemPicker.GetEntryFromEnd(SpawnedItems, remainingCapacity);

    public SpawnableItemConfig? PickItemForCurrentTap(int remainingCapacity)
    {
        // With a Capacity of 5, the first tap leaves 4 items, so tapCount is 1. A tap without a
        // group of its own uses the last group in the list.
        var tapCount = Capacity - remainingCapacity;
        var group = IndexedSpawnedItemGroups.Find(group => group.Index == tapCount) ?? IndexedSpawnedItemGroups.LastOrDefault();
        return group == null ? null : PickItemByProbability(group.SpawnedItems);
    }

    private static SpawnableItemConfig? PickItemByProbability(List<SpawnableItemConfig> items)
    {
        var roll = Rng.NextFloat;
        var probabilitySum = 0f;
        foreach (var output in items)
        {
            // Probabilities of 0.2 and 0.5 give the second item for a roll of 0.6, and null for
            // 0.9.
            probabilitySum += output.Probability;
            if (roll <= probabilitySum)
                return output;
        }
        return null;
    }
}

/// <summary>The items that a crate can give when it is tapped for the n-th time.</summary>
public class CrateItemsForNthTap
{
    public int Index;
    public List<SpawnableItemConfig> SpawnedItems = [];
}

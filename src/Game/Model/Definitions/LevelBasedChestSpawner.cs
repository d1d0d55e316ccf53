/*
 * Picks a chest's contents by player level: the item list, the random draw and the ordered draw
 * all start from GetCurrentSpawnedItems.
 */
namespace RibbonRoom;

/// <summary>A chest whose contents grow with the player's level.</summary>
public class LevelBasedChestSpawner : BoardItemChestSpawner, IConfigAdaptor<LevelBasedChestSpawnerConfigAdaptor>
{
    public LevelBasedChestSpawnerConfig LevelBasedSpawnerConfig = new();

    public override LevelBasedChestSpawnerConfigAdaptor GetConfigAdaptor() => FindAdaptor<LevelBasedChestSpawnerConfigAdaptor>(Level);

    public override AdaptorBase ConvertFromLocal() => new LevelBasedChestSpawnerConfigAdaptor(this);

    /// <summary>
    /// The highest threshold that the player has reached wins: with thresholds 1, 10 and 20, level
    /// 15 gets the entry for 10. Entries with a threshold of 0 or less are skipped, and if none is
    /// left, the list is empty.
    /// </summary>
    public List<SpawnedItem> GetCurrentSpawnedItems() =>
        GetConfigAdaptor()
            .GetLevelBasedChestSpawns()
            .Where(entry => entry.LevelThreshold > 0 && entry.LevelThreshold <= Live.PlayerLevel)
            .MaxBy(entry => entry.LevelThreshold)
            ?.SpawnedItems.AsGiven()
        ?? [];

    public override List<SpawnedItem> GetSpawnedItems(bool useOriginalSetID = false) => GetCurrentSpawnedItems();

    public override SpawnedItem? GetRandomItem() => SpawnTable.Draw(GetCurrentSpawnedItems());

    public override SpawnedItem? GetNonProbabilisticItem(int currentCapacity) =>
        SpawnTable.InOrder(GetCurrentSpawnedItems(), currentCapacity);
}

namespace RibbonRoom;

public partial class ItemChainManager
{
    /// <summary>Returns the spawners that every player must have from a certain player level on, sorted by this level.</summary>
    public List<GuaranteedSpawnersConfig> GetGuaranteedSpawnersConfigs() => [.. _config?.SpawnerBackupItems?.Order().AsEnumerable() ?? []];

    /// <summary>Returns the spawners that the player must always have, with their levels.</summary>
    public Dictionary<int, int> GetGuaranteedSpawnerLevelsBySetId()
    {
        Dictionary<int, int> guaranteed = [];
        foreach (var spawner in GetSpawnersGuaranteedAtPlayerLevel())
            guaranteed[GetSetIdInCurrentChainVersion(spawner.SetID)] = spawner.SpawnerLevel;
        return guaranteed;
    }

    /// <summary>
    /// Returns true if the player can sell the spawner. The player must keep the best spawner of a set if there is no second one of its
    /// level, and all spawners that are needed to merge one of the guaranteed level. Spawners that are archived, or whose set already has
    /// one on the shelf, can be sold if no task requires their items.
    /// </summary>
    public bool CanSellSpawner(int spawnerSetId, int spawnerLevel)
    {
        int setID = GetSetIdBeforeArchiving(spawnerSetId);
        if (IsItemSetArchivedAndNotRequestedByTask(setID) || IsItemSetOnSpawnerShelf(setID))
            return true;

        int value = MergeRules.CountLevelOneItems(spawnerLevel);
        var ownedValues = CountLevelOneItemsInEachOwnedItem(setID);
        var isBestSpawner = value == ownedValues.DefaultIfEmpty().Max();
        var isOnlyOneOfLevel = ownedValues.Count(owned => owned == value) < 2;
        if (isBestSpawner && isOnlyOneOfLevel)
            return false;
        int guaranteedLevel = GetGuaranteedSpawnerLevel(setID);
        var remainingValue = ownedValues.Sum() - value;
        return guaranteedLevel == 0 || remainingValue >= MergeRules.CountLevelOneItems(guaranteedLevel);
    }

    private bool IsItemSetArchivedAndNotRequestedByTask(int itemSetId)
    {
        var archivedVersion = IsItemSetArchived(itemSetId) ? FindChainVersionOfItemSet(itemSetId) : null;
        return archivedVersion != null && !IsChainVersionRequestedByTask(archivedVersion);
    }

    private bool IsItemSetOnSpawnerShelf(int itemSetId) =>
        CurrentPlayerSave!.Inventory.GetSpawnersOnShelf().Exists(spawner => GetSetIdBeforeArchiving(spawner.SetID) == itemSetId);

    /// <summary>
    /// Returns the highest guaranteed level that has applied to the player so far, or 0. A lower level that the config guarantees later is
    /// only used to replace lost spawners.
    /// </summary>
    private int GetGuaranteedSpawnerLevel(int itemSetId) =>
        GetSpawnersGuaranteedAtPlayerLevel()
            .Where(spawner => GetSetIdInCurrentChainVersion(spawner.SetID) == itemSetId)
            .Select(spawner => spawner.SpawnerLevel)
            .DefaultIfEmpty()
            .Max();

    private IEnumerable<GuaranteedSpawnersConfig.GuaranteedSpawnerConfig> GetSpawnersGuaranteedAtPlayerLevel() =>
        GetGuaranteedSpawnersConfigs()
            .Where(rule => rule.Level <= CurrentPlayerSave!.User.Level)
            .SelectMany(rule => rule.SpawnerList ?? []);

    /// <summary>
    /// For each item of the set that the player has on the board, in the inventory or among the won items, returns how many items of level
    /// 1 must be merged to get it.
    /// </summary>
    private List<int> CountLevelOneItemsInEachOwnedItem(int itemSetId) =>
        [
            .. CurrentPlayerSave!
                .GetOwnedItems(ItemPlaces.Board | ItemPlaces.Inventory | ItemPlaces.RewardsArea)
                .Where(owned => GetSetIdBeforeArchiving(owned.SetID) == itemSetId)
                .Select(owned => MergeRules.CountLevelOneItems(owned.Level)),
        ];
}

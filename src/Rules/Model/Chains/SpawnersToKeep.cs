namespace RibbonRoom;

/// <summary>Decides which spawners the player must keep, and which ones can be sold or removed.</summary>
public sealed class SpawnersToKeep(ItemChainManager chains)
{
    private PlayerSave PlayerSave => chains.PlayerSave!;

    /// <summary>Returns the spawners that the player must always have, with their levels.</summary>
    public Dictionary<int, int> GetGuaranteedSpawnerLevelsBySetId()
    {
        Dictionary<int, int> guaranteed = [];
        foreach (var spawner in GetSpawnersGuaranteedAtPlayerLevel())
            guaranteed[chains.GetSetIdInCurrentChainVersion(spawner.SetID)] = spawner.SpawnerLevel;
        return guaranteed;
    }

    /// <summary>
    /// Returns true if the player can sell the spawner. The player must keep the best spawner of a set if there is no second one of its
    /// level, and all spawners that are needed to merge one of the guaranteed level. Spawners that are archived, or whose set already has
    /// one on the shelf, can be sold if no task requires their items.
    /// </summary>
    public bool CanSellSpawner(int spawnerSetId, int spawnerLevel)
    {
        int setID = ItemChainManager.GetSetIdBeforeArchiving(spawnerSetId);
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

    /// <summary>
    /// For each item of the set that the player has on the board, in the inventory or among the won items, returns how many items of level
    /// 1 must be merged to get it.
    /// </summary>
    public List<int> CountLevelOneItemsInEachOwnedItem(int itemSetId) =>
        [
            .. PlayerSave
                .GetOwnedItems(ItemPlaces.Board | ItemPlaces.Inventory | ItemPlaces.RewardsArea)
                .Where(owned => ItemChainManager.GetSetIdBeforeArchiving(owned.SetID) == itemSetId)
                .Select(owned => MergeRules.CountLevelOneItems(owned.Level)),
        ];

    /// <summary>
    /// Removes surplus spawners of a set. If the shelf already contains one, all others are surplus. Otherwise the player keeps the highest
    /// ones that are needed to merge one of the top level. Spawners on the board are returned, and the caller must remove them.
    /// </summary>
    public List<ItemEntity> RemoveSurplusSpawnersAndGetThoseLeftOnBoard(IEnumerable<ItemEntity> itemsOnBoard, int spawnerSetId)
    {
        var inventory = PlayerSave.Inventory;
        var user = PlayerSave.User;
        var spawnersOnBoard = itemsOnBoard.Where(item => item.SetID == spawnerSetId).ToList();
        var spawnersInInventory = inventory.InventoryItems.FindAll(item => item.SetID == spawnerSetId);
        var wonSpawners = user.ActiveRewards.FindAll(reward => reward.SetID == spawnerSetId);

        List<(int Level, object Spawner)> allSpawners =
        [
            .. spawnersOnBoard.Select(item => (item.Level, (object)item)),
            .. spawnersInInventory.Select(item => (item.Level, (object)item)),
            .. wonSpawners.Select(reward => (reward.Level, (object)reward)),
        ];
        var surplus = FindSurplusSpawners(allSpawners, CountLevelOneSpawnersToKeep(spawnerSetId));
        var surplusOnBoard = surplus.OfType<ItemEntity>().Intersect(spawnersOnBoard).ToList();
        foreach (var item in surplus.OfType<ItemEntity>().Except(surplusOnBoard))
            inventory.InventoryItems.Remove(item);
        foreach (var reward in surplus.OfType<WonItemEntity>())
            user.RemoveWonItem(reward);
        return [.. surplusOnBoard.OrderBy(item => item.Level)];
    }

    private static List<object> FindSurplusSpawners(List<(int Level, object Spawner)> spawners, int levelOneSpawnerCountToKeep)
    {
        List<object> surplus = [];
        var keptValue = 0;
        foreach (var (level, spawner) in spawners.OrderByDescending(spawner => spawner.Level))
        {
            if (keptValue >= levelOneSpawnerCountToKeep)
                surplus.Add(spawner);
            else
                keptValue += MergeRules.CountLevelOneItems(level);
        }
        return surplus;
    }

    private int CountLevelOneSpawnersToKeep(int itemSetId)
    {
        var version = chains.FindChainVersionOfItemSet(ItemChainManager.GetSetIdBeforeArchiving(itemSetId));
        var shelf = PlayerSave.Inventory.SpawnerItems;
        var isShelved = version != null && shelf?.Exists(shelved => shelved.LinkID == version.VersionId.PackedChainAndVersionIndex) == true;
        if (isShelved)
            return 0;
        var topLevel = CurrentGame.MainBoardData.FindItems(itemSetId)?.Count ?? 1;
        return MergeRules.CountLevelOneItems(topLevel);
    }

    private bool IsItemSetArchivedAndNotRequestedByTask(int itemSetId)
    {
        var archivedVersion = chains.IsItemSetArchived(itemSetId) ? chains.FindChainVersionOfItemSet(itemSetId) : null;
        return archivedVersion != null && !IsChainVersionRequestedByTask(archivedVersion);
    }

    /// <summary>True if an active task still requires items from this version.</summary>
    private bool IsChainVersionRequestedByTask(ItemChainVersion chainVersion)
    {
        var versions = chains.GetChainVersionAndChildChainVersions(chainVersion);
        return PlayerSave.BoardTask.ActiveTasks.Exists(task => versions.Exists(task.RequiresItemOfChainVersion));
    }

    private bool IsItemSetOnSpawnerShelf(int itemSetId) =>
        PlayerSave
            .GetOwnedItems(ItemPlaces.SpawnerShelf)
            .Any(spawner => ItemChainManager.GetSetIdBeforeArchiving(spawner.SetID) == itemSetId);

    /// <summary>
    /// Returns the highest guaranteed level that has applied to the player so far, or 0. A lower level that the config guarantees later is
    /// only used to replace lost spawners.
    /// </summary>
    private int GetGuaranteedSpawnerLevel(int itemSetId) =>
        GetSpawnersGuaranteedAtPlayerLevel()
            .Where(spawner => chains.GetSetIdInCurrentChainVersion(spawner.SetID) == itemSetId)
            .Select(spawner => spawner.SpawnerLevel)
            .DefaultIfEmpty()
            .Max();

    private IEnumerable<GuaranteedSpawnersConfig.GuaranteedSpawnerConfig> GetSpawnersGuaranteedAtPlayerLevel() =>
        chains.GetGuaranteedSpawnersConfigs().Where(rule => rule.Level <= PlayerSave.User.Level).SelectMany(rule => rule.SpawnerList ?? []);
}

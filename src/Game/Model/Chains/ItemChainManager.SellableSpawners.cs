namespace RibbonRoom;

public partial class ItemChainManager
{
    /// <summary>Returns the guaranteed spawners, sorted by player level.</summary>
    public List<GuaranteedSpawnersConfig> GetGuaranteedSpawnersConfigs() => [.. _config?.SpawnerBackupItems?.Order().AsEnumerable() ?? []];

    /// <summary>
    /// Returns the spawners that the player must always have, with their levels. When a generation is archived, the spawner of the next one
    /// is guaranteed.
    /// </summary>
    public Dictionary<int, int> GetGuaranteedSpawnerLevelsBySetId()
    {
        Dictionary<int, int> guaranteed = [];
        foreach (var spawner in GetSpawnersGuaranteedAtPlayerLevel())
            guaranteed[GetSetIdInCurrentGeneration(spawner.SetID)] = spawner.SpawnerLevel;
        return guaranteed;
    }

    /// <summary>
    /// Returns false for the player's best spawner if it is the only one of its level, and if the remaining spawners would be worth less
    /// than the guaranteed one. Archived spawners can be sold as soon as no task requires their items.
    /// </summary>
    public bool CanSellSpawner(int querySetID, int level)
    {
        int setID = GetUnarchivedSetId(querySetID);
        var archivedLink = IsItemSetArchived(setID) ? FindLinkOfItemSet(setID) : null;
        if (archivedLink != null && !AreLinkItemsRequestedByTask(archivedLink))
            return true;
        var shelf = Player!.Inventory.SpawnerItems ??= [];
        if (shelf.Exists(shelved => shelved.ItemEntity != null && GetUnarchivedSetId(shelved.ItemEntity.SetID) == setID))
            return true;

        int value = GetFirstLevelItemCount(level);
        var ownedValues = GetOwnedFirstLevelItemCounts(setID);
        var isBestSpawner = value == ownedValues.DefaultIfEmpty().Max();
        var isOnlyOneOfLevel = ownedValues.Count(owned => owned == value) < 2;
        if (isBestSpawner && isOnlyOneOfLevel)
            return false;
        // The highest guarantee that the player has reached applies. If a later one is lower, it only replaces lost spawners, and the
        // player can't sell down to it.
        int guaranteedLevel = GetSpawnersGuaranteedAtPlayerLevel()
            .Where(spawner => GetSetIdInCurrentGeneration(spawner.SetID) == setID)
            .Select(spawner => spawner.SpawnerLevel)
            .DefaultIfEmpty()
            .Max();
        var remainingValue = ownedValues.Sum() - value;
        return guaranteedLevel == 0 || remainingValue >= GetFirstLevelItemCount(guaranteedLevel);
    }

    private IEnumerable<GuaranteedSpawnersConfig.GuaranteedSpawnerConfig> GetSpawnersGuaranteedAtPlayerLevel() =>
        GetGuaranteedSpawnersConfigs().Where(rule => rule.Level <= Player!.User.Level).SelectMany(rule => rule.SpawnerList ?? []);

    /// <summary>
    /// Returns the value of each item of a set that the player owns on the board, in the inventory and among the won items, counted in
    /// items of level 1.
    /// </summary>
    private List<int> GetOwnedFirstLevelItemCounts(int setID)
    {
        var player = Player!;
        return
        [
            .. player
                .Positions.Select(position => position?.Item)
                .Concat(player.Inventory.InventoryItems)
                .Select(item => item.ToItemInfo())
                .Concat(player.User.ActiveRewards.Select(won => won.ToItemInfo()))
                .Where(held => GetUnarchivedSetId(held.SetID) == setID)
                .Select(held => GetFirstLevelItemCount(held.Level)),
        ];
    }

    /// <summary>Returns the value of an item in items of level 1. Two items of a level are worth one of the next.</summary>
    private static int GetFirstLevelItemCount(int level) => level < 1 ? 0 : 1 << (level - 1);
}

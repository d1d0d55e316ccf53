namespace RibbonRoom;

public partial class ItemChainManager
{
    /// <summary>The guarantees, by rising player level.</summary>
    public List<SpawnerBackupItem> GetSpawnerGuarantees() => [.. _config?.SpawnerBackupItems?.Order().AsEnumerable() ?? []];

    /// <summary>
    /// The spawners that the player must not be without, each with its level. When a generation retires, the next one is guaranteed.
    /// </summary>
    public Dictionary<int, int> GetGuaranteedSpawners()
    {
        Dictionary<int, int> guaranteed = [];
        foreach (var spawner in GetReachedSpawnerGuarantees())
            guaranteed[GetActiveLinkSetID(spawner.SetID)] = spawner.SpawnerLevel;
        return guaranteed;
    }

    /// <summary>
    /// The only best piece of a spawner is never sold, nor one without which less than the guaranteed spawner would be left. What has
    /// retired is free to go once no customer waits for what it makes.
    /// </summary>
    public bool IsSpawnerSellable(int querySetID, int level)
    {
        int setID = GetSetIDFromArchivedID(querySetID);
        var archivedLink = IsItemArchived(setID) ? FindLinkOfItemSet(setID) : null;
        if (archivedLink != null && !IsRequestedByTask(archivedLink))
            return true;
        var shelf = Player!.Inventory.SpawnerItems ??= [];
        if (shelf.Exists(shelved => shelved.ItemEntity != null && GetSetIDFromArchivedID(shelved.ItemEntity.SetID) == setID))
            return true;

        int points = GetMergePoints(level);
        var ownedPoints = GetMergePointsOfOwnedItems(setID);
        var isBestSpawner = points == ownedPoints.DefaultIfEmpty().Max();
        var isOnlyOneOfLevel = ownedPoints.Count(owned => owned == points) < 2;
        if (isBestSpawner && isOnlyOneOfLevel)
            return false;
        // A later guarantee that is lower is meant for what is lost, and not for what she still has.
        int guaranteedLevel = GetReachedSpawnerGuarantees()
            .Where(spawner => GetActiveLinkSetID(spawner.SetID) == setID)
            .Select(spawner => spawner.SpawnerLevel)
            .DefaultIfEmpty()
            .Max();
        var remainingPoints = ownedPoints.Sum() - points;
        return guaranteedLevel == 0 || remainingPoints >= GetMergePoints(guaranteedLevel);
    }

    private IEnumerable<SpawnerBackupItem.BackupSpawnerModel> GetReachedSpawnerGuarantees() =>
        GetSpawnerGuarantees().Where(rule => rule.Level <= Player!.User.Level).SelectMany(rule => rule.SpawnerList ?? []);

    /// <summary>Of each item of a set that the player has on the board, in the bag and among the won ones.</summary>
    private List<int> GetMergePointsOfOwnedItems(int setID)
    {
        var player = Player!;
        return
        [
            .. player
                .Positions.Select(position => position?.Item)
                .Concat(player.Inventory.InventoryItems)
                .Select(item => item.ToItemInfo())
                .Concat(player.User.ActiveRewards.Select(won => won.ToItemInfo()))
                .Where(held => GetSetIDFromArchivedID(held.SetID) == setID)
                .Select(held => GetMergePoints(held.Level)),
        ];
    }

    /// <summary>Two items of a level are worth one of the next.</summary>
    private static int GetMergePoints(int level) => level < 1 ? 0 : 1 << (level - 1);
}

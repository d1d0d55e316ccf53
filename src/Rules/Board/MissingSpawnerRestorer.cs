namespace RibbonRoom;

/// <summary>
/// Restores lost spawners of the main board. The items from which the player can merge the spawner again are added to the rewards area.
/// </summary>
public sealed class MissingSpawnerRestorer(PlayerSave save, BoardData board, ItemChainManager itemChains)
{
    private UserEntity User => save.User;

    /// <returns>True if the player got any items.</returns>
    public bool RestoreMissingSpawners()
    {
        var availableItems = GetOwnedAndSpawnableItems();
        var oldRewardCount = User.ActiveRewards.Count;
        foreach (var (setID, guaranteedLevel) in new SpawnersToKeep(itemChains).GetGuaranteedSpawnerLevelsBySetId())
        {
            var availableLevels = GetAvailableItemLevels(availableItems, setID);
            var requiredLevel = availableLevels.Count > 0 ? guaranteedLevel : GetLevelOfRestoredSpawner(setID, guaranteedLevel);
            var isSpawnerMissing = requiredLevel >= 1 && !availableLevels.Exists(level => level >= requiredLevel);
            if (isSpawnerMissing)
                GrantItemsThatMergeIntoSpawner(setID, requiredLevel, availableLevels);
        }
        RestoreSpecialTaskSpawner(availableItems);
        return User.ActiveRewards.Count != oldRewardCount;
    }

    /// <summary>
    /// Returns the level at which a spawner is restored if the player has no item of its set. It is at least the highest level that the
    /// chests of the player's earlier level-ups contained.
    /// </summary>
    private int GetLevelOfRestoredSpawner(int itemSetId, int guaranteedLevel) =>
        Math.Max(guaranteedLevel, new SpawnersInLevelUpChests(itemChains).GetMaxSpawnerLevelInEarlierLevelUpChests(itemSetId));

    private static List<int> GetAvailableItemLevels(List<BoardItemData> availableItems, int itemSetId) =>
        [.. availableItems.Where(data => data.SetID == itemSetId).Select(data => data.Level)];

    /// <summary>Returns all items that the player owns or that are under a cloud, and all items that they can spawn.</summary>
    private List<BoardItemData> GetOwnedAndSpawnableItems()
    {
        var inventory = save.Inventory;
        List<BoardItemData?> ownedItems =
        [
            .. User.ActiveRewards.Select(reward => board.GetItemData(reward.SetID, reward.Level)),
            .. inventory.InventoryItems.Select(FindItemDataOfSavedItem),
            .. inventory.SpawnerItems.Select(shelved => FindItemDataOfSavedItem(shelved.ItemEntity)),
            .. save.Positions.Select(position => FindItemDataUnderCloud(position.Cell) ?? FindItemDataOfSavedItem(position.Item)),
        ];
        List<BoardItemData> result = [];
        foreach (var data in ownedItems.OfType<BoardItemData>())
        {
            var spawnedItems = data.GetSpawnableItems() ?? [];
            result.AddRange(spawnedItems.Select(spawned => spawned.Item).OfType<BoardItemData>());
            result.Add(data);
        }
        return result;
    }

    private BoardItemData? FindItemDataOfSavedItem(ItemEntity? item) => item == null ? null : board.GetItemData(item.SetID, item.Level);

    private BoardItemData? FindItemDataUnderCloud(BoardCellEntity cell) =>
        cell.IsLocked ? board.GetItemData(cell.LockedItemSetID, cell.LockedItemLevel, skipWarning: true) : null;

    private void GrantItemsThatMergeIntoSpawner(int itemSetId, int spawnerLevel, List<int> availableLevels)
    {
        var missingLevelOneItems = MergeRules.CountLevelOneItems(spawnerLevel) - availableLevels.Sum(MergeRules.CountLevelOneItems);
        while (missingLevelOneItems > 0)
        {
            var highestMissingLevel = int.Log2(missingLevelOneItems) + 1;
            GrantMissingSpawnerItem(itemSetId, highestMissingLevel);
            missingLevelOneItems -= MergeRules.CountLevelOneItems(highestMissingLevel);
        }
    }

    private void RestoreSpecialTaskSpawner(List<BoardItemData> availableItems)
    {
        if (FindSpawnerSetOfSpecialTask() is not { } spawnerSet)
            return;
        var spawner = spawnerSet.Items.Find(item => item is TapSpawnerBoardItem);
        if (spawner == null)
            return;
        var availableLevels = GetAvailableItemLevels(availableItems, spawnerSet.SetID);
        if (availableLevels.Exists(level => level >= spawner.Level))
            return;
        if (availableLevels.Count == 0)
            GrantMissingSpawnerItem(spawnerSet.SetID, spawner.Level);
        else
            GrantMissingMergePartners(spawnerSet.SetID, spawner.Level, availableLevels);
    }

    private BoardItemSetData? FindSpawnerSetOfSpecialTask()
    {
        if (!save.BoardTask.ActiveTasks.Exists(task => task.BoardTaskType == BoardTaskType.Special))
            return null;
        var specialTask = board.StoryData?.GetSpecialTaskData(save.BoardTask.SpecialTaskEntity!.ActiveTaskID);
        return specialTask == null ? null : board.GetItemSet(specialTask.SpawnerSet);
    }

    private void GrantMissingMergePartners(int itemSetId, int spawnerLevel, List<int> availableLevels)
    {
        // If the player has an odd number of items of a level, one more is granted, so that all items can be merged into the spawner.
        var mergedFromLevelBelow = 0;
        for (var level = 1; level < spawnerLevel; level++)
        {
            var itemCount = mergedFromLevelBelow + availableLevels.Count(availableLevel => availableLevel == level);
            if (itemCount % 2 == 1)
                GrantMissingSpawnerItem(itemSetId, level);
            mergedFromLevelBelow = (itemCount + 1) / 2;
        }
    }

    private void GrantMissingSpawnerItem(int itemSetId, int level)
    {
        if (board.GetItemData(itemSetId, level) is not { } data)
        {
            LogManager.LogWarning("Invalid item id or set");
            return;
        }
        LogManager.LogWarning($"Missing Spawner Fix: {itemSetId}_{level}");
        User.AddWonItem(data.SetID, data.Level, AnalyticsEvents.AnalyticsReasonPrefix.RestoredSpawner.Text, keepsExactSet: true);
    }
}

/*
 * Compares the spawners that the player should have with the items already owned, and grants the
 * difference as won items. The sums use merge points, which double with each level.
 * RestoreMissingSpawners takes one snapshot of the owned items and uses it both for the guaranteed
 * spawners and for the spawner of an active special task, so grants made on the way do not enter
 * the count. Event boards are left alone.
 */
namespace RibbonRoom;

// A player who has lost a spawner gets exactly the merge points that are missing, as items in the rewards area.
public partial class BoardController
{
    /// <summary>How many items of level 1 make one of this level.</summary>
    public static int GetMergePoints(int level) => 1 << (level - 1);

    public void RestoreMissingSpawners()
    {
        if (IsEventBoard)
            return;
        var held = GetOwnedItemData();
        // Compared with the count after the grants, so that the rewards area is refreshed only if
        // something was added.
        var owedBefore = User.ActiveRewards.Count;
        foreach (var (setID, level) in Features.ItemChainManager.GetGuaranteedSpawners())
        {
            var levels = GetOwnedItemLevels(held, setID);
            // Who has none at all never opened the chest that would have brought it.
            int owed = levels.Count > 0 ? level : Math.Max(level, Features.ItemChainManager.GetSpawnerLevelInPassedChests(setID));
            // One own item of the owed level or higher settles the matter. Otherwise, with level 4
            // owed (8 points) and levels 3 and 1 owned (4 + 1 = 5), 3 points are missing. A level
            // of 0 must not reach GetMergePoints, where a shift by -1 would act as a shift by 31
            // and give a negative number.
            if (owed >= 1 && !levels.Exists(own => own >= owed))
                GrantMissingMergePoints(setID, GetMergePoints(owed) - levels.Sum(GetMergePoints));
        }
        RestoreSpecialTaskSpawner(held);
        if (User.ActiveRewards.Count != owedBefore)
            EventBusRaiser.RaiseUpdateRewardsArea();
        TutorialController.MoveTutorialRewardToTop();
    }

    /// <summary>
    /// Keeps one entry per item, duplicates included, because each adds its own merge points.
    /// </summary>
    private static List<int> GetOwnedItemLevels(List<BoardItemData> ownedItems, int setID) =>
        [.. ownedItems.Where(data => data.SetID == setID).Select(data => data.Level)];

    /// <summary>Everything the player owns or has under a cloud, and all that these things can produce.</summary>
    private List<BoardItemData> GetOwnedItemData()
    {
        var inventory = GetInventoryEntity();
        var owned = GetActiveRewards()
            .Select(reward => FindItemData(reward.SetID, reward.Level))
            .Concat(inventory.InventoryItems.Select(DataOf))
            .Concat(inventory.SpawnerItems.Select(shelved => DataOf(shelved.ItemEntity)))
            .Concat(BoardEntity.Positions.Select(position => HiddenIn(position.Cell) ?? DataOf(position.Item)))
            .OfType<BoardItemData>();
        // Each owned item is asked once for what it spawns; the results are not asked in turn.
        return
        [
            .. owned.SelectMany(data => (data.GetSpawnedItems() ?? []).Select(made => made.itemData).Append(data)).OfType<BoardItemData>(),
        ];

        BoardItemData? DataOf(ItemEntity? item) => item == null ? null : FindItemData(item.SetID, item.Level);

        // In a locked cell, the item named by the cell counts. If no data is found for it, the
        // caller falls back to the item on the position.
        BoardItemData? HiddenIn(CellEntity cell) =>
            cell.IsLocked ? BoardData.GetExactItemData(cell.LockedItemSetID, cell.LockedItemLevel, skipWarning: true) : null;
    }

    private void GrantMissingMergePoints(int setID, int missingPoints)
    {
        while (missingPoints > 0)
        {
            // Takes the highest level that fits. For 3 missing points, Log2 gives 1, so level 2 is
            // granted; the 1 point left gives level 1. Zero or negative points grant nothing.
            var level = int.Log2(missingPoints) + 1;
            GrantMissingSpawnerItem(setID, level);
            missingPoints -= GetMergePoints(level);
        }
    }

    private void RestoreSpecialTaskSpawner(List<BoardItemData> ownedItems)
    {
        if (!BoardTask.ActiveTasks.Exists(task => task.BoardTaskType == BoardTaskType.Special))
            return;
        var story = BoardData.StoryData?.GetSpecialTaskData(BoardTask.SpecialTaskEntity!.ActiveTaskID);
        var set = story == null ? null : BoardData.GetExactItemSet(story.SpawnerSet);
        if (set?.Items.Find(item => item is BoardItemTapSpawner) is not { } spawner)
            return;

        var levels = GetOwnedItemLevels(ownedItems, set.SetID);
        if (levels.Exists(level => level >= spawner.Level))
            return;
        // Handled apart, because with no items each count in the loop below would be 0 and nothing
        // would be granted.
        if (levels.Count == 0)
        {
            GrantMissingSpawnerItem(set.SetID, spawner.Level);
            return;
        }

        // Every odd one out gets a twin, level by level, until the whole merges up to the spawner.
        var carried = 0;
        // With a spawner of level 4 and own levels 1 and 3, level 1 gets a twin and carries 1,
        // level 2 then counts 1 and gets a twin, and level 3 counts 1 + 1 = 2 and needs none.
        for (var level = 1; level < spawner.Level; level++)
        {
            var count = carried + levels.Count(own => own == level);
            if (count % 2 == 1)
                GrantMissingSpawnerItem(set.SetID, level);
            carried = (count + 1) / 2;
        }
    }

    private void GrantMissingSpawnerItem(int setID, int level)
    {
        // Unknown data is skipped, yet GrantMissingMergePoints still subtracts its points, so its
        // loop ends.
        if (FindItemData(setID, level) is not { } data)
        {
            LogManager.LogWarning("Invalid item id or set");
            return;
        }
        LogManager.LogWarning($"Missing Spawner Fix: {setID}_{level}");
        User.AddWonItem(data.SetID, data.Level, ReportEvents.ReasonPrefix.SpawnerBackupSystem.Value, isExactSet: true);
    }
}

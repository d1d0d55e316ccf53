/*
 * Finds an item set whose highest item on the board is owned in larger numbers than open tasks
 * need, and adds one task that asks for some of these items. SelectLevel supplies the item sets of
 * the level, and sets unlocked in the save are searched as well. AddTaskIfDue checks its
 * conditions, takes the first set with enough surplus and passes the finished task to
 * OpenTaskList, which stores it and requests a save.
 */
namespace RibbonRoom;

/// <summary>Adds sweeper tasks, which remove surplus items from the board.</summary>
internal sealed class SurplusItemTasks(
    PlayerSave playerSave,
    BoardData boardData,
    GeneratedTaskConfig config,
    IReadOnlySet<int> excludedItemSetIds,
    GeneratedTaskRewards rewards,
    OpenTaskList openTasks
)
{
    private const int DefaultItemCountOfTask = 2;

    private IEnumerable<int> _itemSetIdsOfLevel = [];
    private List<int> _itemSetIdsToCheck = [];
    /// <summary>
    /// The number of unlocked sets when the list was last built. A different number tells
    /// FindSurplusItem to build it again.
    /// </summary>
    private int _unlockedItemSetCount;

    private SavedTasksEntity SavedTasks => playerSave.BoardTask;

    public void SelectLevel(TaskGenerationLevelConfig levelConfig)
    {
        // Without a bag, the sets of the previously selected level stay in use.
        if (levelConfig.ItemSetBag is not { } bag)
            return;
        _itemSetIdsOfLevel = bag.Keys;
        UpdateItemSetsToCheck();
    }

    public void AddTaskIfDue()
    {
        int minSurplus = config.BoardSweepTriggerSurplus;
        // A threshold below 1 turns these tasks off. The pattern also fails if Customers is null.
        if (minSurplus < 1 || openTasks.Customers is not { IsCustomerLeaving: false })
            return;
        if (SavedTasks.ActiveTasks.Exists(task => task.IsSweeperTask))
            return;
        if (FindSurplusItem(minSurplus) is not { } item)
            return;
        LogManager.Log($"[Sweeper] TRIGGERING sweeper for Set {item.SetID} L{item.Level}");
        int configuredQuantity = config.SweeperTaskRequestCount;
        AddTask(item, configuredQuantity >= 1 ? configuredQuantity : DefaultItemCountOfTask);
    }

    private void UpdateItemSetsToCheck()
    {
        var setIds = _itemSetIdsOfLevel.Concat(SavedTasks.UnlockedItemSetIds);
        // Duplicates are removed after the conversion, so that ids leading to the same current set
        // are checked once.
        _itemSetIdsToCheck = [.. setIds.Select(CurrentGame.ItemChains.GetSetIdInCurrentChainVersion).Distinct()];
        _unlockedItemSetCount = SavedTasks.UnlockedItemSetIds.Count;
    }

    private ItemInfo? FindSurplusItem(int minSurplus)
    {
        bool hasUnlockedItemSets = SavedTasks.UnlockedItemSetIds.Count != _unlockedItemSetCount;
        if (hasUnlockedItemSets)
            UpdateItemSetsToCheck();
        foreach (int setId in _itemSetIdsToCheck)
        {
            if (CurrentGame.ItemChains.IsItemSetArchived(setId) || excludedItemSetIds.Contains(setId))
                continue;
            var itemsByLevel = boardData.FindItems(setId);
            // The number of entries serves as the level of the last entry. With five entries, the
            // fifth must be a plain item, and level 5 is checked.
            if (itemsByLevel is not { Count: > 0 } || itemsByLevel[^1] is not PlainBoardItem)
                continue;
            var topItem = new ItemInfo(setId, itemsByLevel.Count);
            int ownedCount = playerSave.GetOwnedItemCount(topItem.Level, setId);
            // Needed items can only lower the surplus, so this skips the set without searching the
            // tasks.
            if (ownedCount < minSurplus)
                continue;
            // With a threshold of 4, six owned and three needed items leave 3, so the search
            // continues. With one needed item, 5 are left and the set is chosen.
            int surplus = ownedCount - CountItemsNeededByTasks(topItem);
            if (surplus >= minSurplus)
                return topItem;
        }
        return null;
    }

    private int CountItemsNeededByTasks(ItemInfo item) =>
        SavedTasks.ActiveTasks.Sum(task => task.GetRequiredItems().Count(kind => kind == item));

    private void AddTask(ItemInfo item, int quantity)
    {
        var task = CustomerTask.CreateShortTask([new(item.SetID, item.Level, quantity)], coinReward: 0, adIntervalMs: 0);
        task.IsSweeperTask = true;
        task.BoardTaskType = BoardTaskType.Sweeper;
        task.TaskSource = "board_sweeper";
        task.TaskTrigger = "surplus_check";
        task.TaskId = Rng.CreateGuid().ToString();
        // The rewards are calculated from the task, so its items and sweeper marks are set before.
        // Season points depend on the coins and must follow them.
        task.CoinReward = rewards.CalculateCoins(task);
        task.XP = rewards.CalculateXp(task);
        task.SeasonPoint = TaskSeasonPoints.CalculateForCoins(task.CoinReward);
        openTasks.Add(task);
        LogManager.Log($"Spawned Sweeper Task: {task.TaskNo} for Set {item.SetID} Level {item.Level}");
    }
}

/*
 * Looks for an item set whose top-level item the player owns in excess, and creates one task that
 * asks for that item. The sets to search are held in a list that
 * UpdateItemSetsToCheckForSurplusItems rebuilds; until it has run with both a bag and a save, the
 * list is empty and no task is created. The search stops at the first set that qualifies, so list
 * order decides, not the size of the surplus.
 */
namespace RibbonRoom;

// Adds sweeper tasks, which remove surplus items from the board.
public partial class GeneratedTaskHandler
{
    private const int DefaultItemCountOfSurplusItemTask = 2;

    private List<int> _itemSetIdsToCheckForSurplusItems = [];

    private void UpdateItemSetsToCheckForSurplusItems()
    {
        var bag = _taskConfigOfPlayerLevel?.ItemSetBag;
        var entity = SavedTasks;
        if (bag == null || entity == null)
            return;
        var setIds = bag.Keys.Concat(entity.UnlockedItemSetIds);
        // IDs are converted before Distinct, so two IDs that lead to the same current set are
        // searched once.
        _itemSetIdsToCheckForSurplusItems = [.. setIds.Select(CurrentGame.ItemChains.GetSetIdInCurrentChainVersion).Distinct()];
    }

    private void AddTaskForSurplusItemIfDue(SavedTasksEntity entity)
    {
        int minSurplus = _config!.BoardSweepTriggerSurplus;
        // A trigger below 1 switches sweeper tasks off. The pattern also fails when _customers is
        // null, so nothing is added then.
        if (minSurplus < 1 || _customers is not { IsCustomerLeaving: false })
            return;
        if (entity.ActiveTasks.Exists(task => task.IsSweeperTask))
            return;
        if (FindSurplusItem(entity, minSurplus) is not { } item)
            return;
        LogManager.Log($"[Sweeper] TRIGGERING sweeper for Set {item.SetID} L{item.Level}");
        int configuredQuantity = _config.SweeperTaskRequestCount;
        AddTaskForSurplusItem(
            entity,
            item.SetID,
            item.Level,
            configuredQuantity >= 1 ? configuredQuantity : DefaultItemCountOfSurplusItemTask
        );
    }

    private ItemInfo? FindSurplusItem(SavedTasksEntity entity, int minSurplus)
    {
        foreach (int setId in _itemSetIdsToCheckForSurplusItems)
        {
            if (ItemChainManager.IsItemSetArchived(setId) || _taskGenerator!.ExcludedItemSetIds.Contains(setId))
                continue;
            var itemsByLevel = _board!.BoardData.FindItems(setId);
            // The last entry stands for the highest level, and levels count from 1: a list of 8
            // entries gives a top item of level 8 below.
            if (itemsByLevel is not { Count: > 0 } || itemsByLevel[^1] is not PlainBoardItem)
                continue;
            var topItem = new ItemInfo(setId, itemsByLevel.Count);
            int ownedCount = _board.PlayerSave.GetOwnedItemCount(topItem.Level, setId);
            if (ownedCount < minSurplus)
                continue;
            // Items that open tasks ask for are not surplus. With minSurplus 3 and 5 owned, 2
            // needed leaves 3 and the item qualifies; 3 needed leaves 2 and the search goes on.
            int surplus = ownedCount - CountItemsNeededByTasks(entity, topItem);
            if (surplus >= minSurplus)
                return topItem;
        }
        return null;
    }

    private static int CountItemsNeededByTasks(SavedTasksEntity entity, ItemInfo item) =>
        entity.ActiveTasks.Sum(task => task.GetRequiredItems().Count(kind => kind == item));

    private void AddTaskForSurplusItem(SavedTasksEntity entity, int itemSetId, int level, int quantity)
    {
        var task = CustomerTask.CreateShortTask([new(itemSetId, level, quantity)], coinReward: 0, adIntervalMs: 0);
        task.IsSweeperTask = true;
        task.BoardTaskType = BoardTaskType.Sweeper;
        task.TaskSource = "board_sweeper";
        task.TaskTrigger = "surplus_check";
        task.TaskId = Rng.CreateGuid().ToString();
        task.CoinReward = CalculateTaskCoins(task);
        task.XP = CalculateTaskXp(task);
        // Needs the final CoinReward, so it must come after the 0 passed at creation has been
        // replaced.
        task.SeasonPoint = TaskSeasonPoints.CalculateForCoins(task.CoinReward);
        AddActiveTask(entity, task);
        LogManager.Log($"Spawned Sweeper Task: {task.TaskNo} for Set {itemSetId} Level {level}");
    }
}

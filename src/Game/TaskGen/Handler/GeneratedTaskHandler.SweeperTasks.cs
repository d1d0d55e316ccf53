/*
 * Adds a task that takes surplus top-level items off the board. UpdateTick calls
 * AddSweeperTaskIfDue as its last step, which goes through the sets kept by
 * UpdateAvailableItemSets and stops at the first one with enough spare items. At most one sweeper
 * task is added per call, and none while another is open.
 */
namespace RibbonRoom;

// Items with the highest level cannot merge any more. If the player has too many of them, a sweeper task requires some.
public partial class GeneratedTaskHandler
{
    private const int DefaultSweeperQuantity = 2;

    private List<int> _availableItemSetIds = [];

    private void UpdateAvailableItemSets()
    {
        var bag = _levelConfig?.ItemSetBag;
        var entity = TaskState;
        if (bag == null || entity == null)
            return;
        // Several ids can lead to the same active set, so duplicates are dropped after the
        // mapping.
        var setIds = bag.Keys.Concat(entity.UnlockedItemSetIds);
        _availableItemSetIds = [.. setIds.Select(CurrentGame.ItemChains.GetActiveLinkSetID).Distinct()];
    }

    private void AddSweeperTaskIfDue(BoardTaskEntity entity)
    {
        int surplus = _config!.BoardSweepTriggerSurplus;
        // A surplus below 1 turns sweeper tasks off. A missing controller also ends the check
        // here.
        if (surplus < 1 || _boardTaskController is not { IsCustomerLeaving: false })
            return;
        if (entity.ActiveTasks.Exists(task => task.IsSweeperTask))
            return;
        foreach (int setId in _availableItemSetIds)
        {
            if (ItemChainManager.IsItemArchived(setId) || _taskContentGenerator!.ExcludedItemSetIds.Contains(setId))
                continue;
            // The set needs at least one level, and its last entry must be a plain item. The
            // number of entries then serves as the top level.
            if (_boardController!.BoardData.FindItems(setId) is not [.., BoardItemPlain] levels)
                continue;
            int topLevel = levels.Count;
            // With a surplus setting of 5 and 8 owned items, 3 are spare. Open tasks that need 3
            // still allow a sweeper task, but 4 do not.
            int spareCount = _boardController.BoardEntity.GetOwnedItemCount(topLevel, setId) - surplus;
            if (spareCount < 0 || spareCount < CountItemsNeededByTasks(entity, new(setId, topLevel)))
                continue;
            LogManager.Log($"[Sweeper] TRIGGERING sweeper for Set {setId} L{topLevel}");
            int configuredQuantity = _config.SweeperTaskRequestCount;
            AddSweeperTask(entity, setId, topLevel, configuredQuantity >= 1 ? configuredQuantity : DefaultSweeperQuantity);
            return;
        }
    }

    private static int CountItemsNeededByTasks(BoardTaskEntity entity, ItemInfo item) =>
        entity.ActiveTasks.Sum(task => task.GetRequiredItems().Count(kind => kind == item));

    private void AddSweeperTask(BoardTaskEntity entity, int setId, int level, int quantity)
    {
        var task = BoardTaskItem.CreateShortTask([new(setId, level, quantity)], coinReward: 0, interval: 0);
        task.IsSweeperTask = true;
        task.BoardTaskType = BoardTaskType.Sweeper;
        task.TaskSource = "board_sweeper";
        task.TaskTrigger = "surplus_check";
        task.TaskId = Rng.CreateId().ToString();
        // The coins are calculated from the finished task and must come before the season points,
        // which derive from them.
        task.CoinReward = CalculateTaskCoins(task);
        task.XP = CalculateTaskXp(task);
        task.SeasonPoint = TaskContentGenerator.CalculateSeasonPointsForCoins(task.CoinReward);
        AddActiveTask(entity, task);
        LogManager.Log($"Spawned Sweeper Task: {task.TaskNo} for Set {setId} Level {level}");
    }
}

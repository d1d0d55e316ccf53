namespace RibbonRoom;

// An item at the top of its chain merges no further. When such items pile up, a customer comes for some.
public partial class GeneratedTaskHandler
{
    private const int DefaultSweeperQuantity = 2;

    private List<int> _availableItemSetIds = [];

    private void UpdateAvailableItemSets()
    {
        if (_levelConfig?.ItemSetBag is { } bag && TaskState is { } entity)
            _availableItemSetIds =
            [
                .. bag.Keys.Concat(entity.UnlockedItemSetIds).Select(CurrentGame.ItemChains.GetActiveLinkSetID).Distinct(),
            ];
    }

    private void AddSweeperTaskIfDue(BoardTaskEntity entity)
    {
        int surplus = _config!.BoardSweepTriggerSurplus;
        if (
            _boardTaskController is not { IsCustomerLeaving: false }
            || surplus < 1
            || entity.ActiveTasks.Exists(task => task.IsSweeperTask)
        )
            return;
        foreach (int setId in _availableItemSetIds)
        {
            if (
                ItemChainManager.IsItemArchived(setId)
                || _taskContentGenerator!.ExcludedItemSetIds.Contains(setId)
                || _boardController!.BoardData.FindItems(setId) is not [.., BoardItemPlain] levels
            )
                continue;
            int spare = _boardController.BoardEntity.GetTotalItemCount(levels.Count, setId) - surplus;
            if (spare < 0 || spare < CountItemsNeededByTasks(entity, new(setId, levels.Count)))
                continue;
            LogManager.Log($"[Sweeper] TRIGGERING sweeper for Set {setId} L{levels.Count}");
            AddSweeperTask(
                entity,
                setId,
                levels.Count,
                _config.SweeperTaskRequestCount is >= 1 and var count ? count : DefaultSweeperQuantity
            );
            return;
        }
    }

    private static int CountItemsNeededByTasks(BoardTaskEntity entity, ItemInfo item) =>
        entity.ActiveTasks.Sum(task => task.GetRequiredItems().Count(kind => kind == item));

    private void AddSweeperTask(BoardTaskEntity entity, int setId, int level, int quantity)
    {
        var task = BoardTaskItem.CreateShortTask([new(setId, level, quantity)], 0, 0);
        (task.IsSweeperTask, task.BoardTaskType) = (true, BoardTaskType.Sweeper);
        (task.TaskSource, task.TaskTrigger, task.TaskId) = ("board_sweeper", "surplus_check", Rng.CreateId().ToString());
        (task.CoinReward, task.XP) = (CalculateTaskCoins(task), CalculateTaskXp(task));
        task.SeasonPoint = TaskContentGenerator.CalculateSeasonPointsForCoins(task.CoinReward);
        AddActiveTask(entity, task);
        LogManager.Log($"Spawned Sweeper Task: {task.TaskNo} for Set {setId} Level {level}");
    }
}

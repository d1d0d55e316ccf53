/*
 * Turns a pile of top-level items into a customer request for them. SetAvailableItemSets stores
 * which item sets to look at. CheckSweeperTasks walks that list, weighs the board's stock against
 * the configured surplus and the demand of open tasks, and has SpawnSweeperTask open a task for
 * the first set that qualifies.
 */
namespace RibbonRoom;

// An item at the top of its chain merges no further. When such items pile up, a customer comes for some.
public partial class BoardTaskHandler
{
    private const int DefaultSweeperQuantity = 2;

    private List<int> _availableItemSets = [];

    /// <summary>
    /// Distinct runs after the mapping, so two set ids with the same active id give one entry.
    /// Without a level config or an entity the former list stays.
    /// </summary>
    private void SetAvailableItemSets()
    {
        if (_levelConfig?.ItemSetBag is { } bag && Entity is { } entity)
            _availableItemSets = [.. bag.Keys.Concat(entity.UnlockedItemSetIds).Select(CurrentGame.Chains.GetActiveIDFromSetID).Distinct()];
    }

    private void CheckSweeperTasks(BoardTaskEntity entity)
    {
        // A surplus below 1 turns the check off, and an open sweeper task blocks a second one.
        int surplus = _config!.BoardSweepTriggerSurplus;
        if (_controller is not { IsSomebodyLeaving: false } || surplus < 1 || entity.ActiveTasks.Exists(task => task.IsSweeperTask))
            return;
        foreach (int setId in _availableItemSets)
        {
            if (
                ItemChainManager.IsItemArchived(setId)
                || _taskContentGenerator!.ExcludedItemSets.Contains(setId)
                || _boardController!.BoardData.GetBoardItemSetItems(setId) is not [.., BoardItemDefault] levels
            )
                continue;
            // With a surplus of 6 and 9 top items, 3 are spare: enough if open tasks ask for 3 of
            // them, too few if they ask for 4. Exactly 6 items suffice when no task wants any.
            int spare = _boardController.BoardEntity.GetTotalItemCount(levels.Count, setId) - surplus;
            if (spare < 0 || spare < CountAskedFor(entity, new(setId, levels.Count)))
                continue;
            LogManager.Log($"[Sweeper] TRIGGERING sweeper for Set {setId} L{levels.Count}");
            SpawnSweeperTask(
                entity,
                setId,
                levels.Count,
                _config.SweeperTaskRequestCount is >= 1 and var count ? count : DefaultSweeperQuantity
            );
            return;
        }
    }

    private static int CountAskedFor(BoardTaskEntity entity, ItemInfo item) =>
        entity.ActiveTasks.Sum(task => task.GetTakenItems().Count(kind => kind == item));

    private void SpawnSweeperTask(BoardTaskEntity entity, int setId, int level, int quantity)
    {
        var task = BoardTaskItem.CreateShort([new(setId, level, quantity)], 0, 0);
        (task.IsSweeperTask, task.BoardTaskType) = (true, BoardTaskType.Sweeper);
        (task.TaskSource, task.TaskTrigger, task.TaskId) = ("board_sweeper", "surplus_check", Rng.NewId().ToString());
        (task.CoinReward, task.XP) = (CalculateTaskCoin(task), CalculateTaskXp(task));
        // Season points derive from the coin reward, so this must follow its assignment.
        task.SeasonPoint = TaskContentGenerator.CalculateSeasonPointFromConfig(task.CoinReward);
        Open(entity, task);
        LogManager.Log($"Spawned Sweeper Task: {task.TaskNo} for Set {setId} Level {level}");
    }
}

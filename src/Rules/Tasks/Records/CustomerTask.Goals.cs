namespace RibbonRoom;

public partial class CustomerTask
{
    /// <summary>
    /// Added before points are rounded down, because a float can be slightly less than the intended number: 1.3 is stored as 1.29999995.
    /// </summary>
    private const float SeasonPointRoundingTolerance = 0.001f;

    public CustomerTask(TimeLimitedTaskData data, int xp, List<TaskGoal> goals, int coinReward, int gemReward, int seasonPoint)
        : this(data.TaskNumber, preCondition: false, 0, goals, seasonPoint, xp, coinReward)
    {
        BoardTaskType = BoardTaskType.TimeLimited;
        GemReward = gemReward;
    }

    public static CustomerTask CreateShortTask(List<TaskGoal> goals, int coinReward, long adIntervalMs)
    {
        int taskNo = PickUnusedNumberForShortTask(CurrentGame.Player?.BoardTask?.ActiveTasks ?? []);
        int xp = (int)((FeaturesUsedByTasks.GetXpPerCoinOfTaskType(BoardTaskType.Short) ?? 0) * coinReward);
        int seasonPoints = (int)Math.Ceiling(Math.Sqrt(coinReward));
        return new CustomerTask(taskNo, preCondition: false, levelCondition: 1, goals, seasonPoints, xp, coinReward)
        {
            BoardTaskType = BoardTaskType.Short,
            Interval = adIntervalMs,
            TaskId = $"dynamic_{taskNo}",
            TaskSource = "dynamic",
            TaskTrigger = "script",
        };
    }

    /// <summary>No open task may have the same number, because tasks are removed by number.</summary>
    public static int PickUnusedNumberForShortTask(List<CustomerTask> activeTasks)
    {
        var free = Enumerable
            .Range(StartOfTaskNumberRangeForShortTasks, EndOfTaskNumberRangeForShortTasks - StartOfTaskNumberRangeForShortTasks)
            .Except(activeTasks.Select(task => task.TaskNo))
            .ToList();
        return free.Count > 0 ? Rng.PickElement(free) : StartOfTaskNumberRangeForShortTasks;
    }

    /// <summary>
    /// Returns one goal with quantity 1 for each required item. If a newer item set has replaced the set of a goal for this player, the
    /// returned goal requires the newer set.
    /// </summary>
    public List<TaskGoal> SplitIntoSingleItemGoals()
    {
        List<TaskGoal> singleItemGoals = [];
        foreach (var goal in GetSavedGoals())
            for (int i = 0; i < goal.Quantity; i++)
                singleItemGoals.Add(new(GetCurrentlyRequiredItemSetId(goal), goal.ItemLevel, 1));
        return singleItemGoals;
    }

    /// <summary>
    /// True if the task requires this item. If a newer item set has replaced the item's set, only tasks with <see cref="KeepOldItem"/>
    /// still accept the old item.
    /// </summary>
    public bool RequiresItem(ItemEntityBase item) =>
        GetSavedGoals()
            .Exists(goal => goal.Quantity > 0 && goal.ItemLevel == item.Level && GetItemRequiredByGoal(goal) == item.ToItemInfo());

    /// <summary>True if the task requires an item of this version of an item chain.</summary>
    public bool RequiresItemOfChainVersion(ItemChainVersion itemVersion) =>
        SplitIntoSingleItemGoals().Exists(goal => itemVersion.ContainsItemSet(ItemChainManager.GetSetIdBeforeArchiving(goal.ItemSet)));

    /// <summary>Returns one entry for each required item, with the ids that the items have on the board.</summary>
    public List<ItemInfo> GetRequiredItems() => SplitIntoSingleItemGoals().ConvertAll(ItemVersionConverter.ToSavedItem);

    public bool CanBeCompleted(ISavedBoard board) => CanBeCompleted(board.Positions);

    public bool CanBeCompleted(List<BoardPositionEntity> positions) => !FindItemsMissingOnBoard(positions).Any();

    /// <summary>Returns the pair [set, level] of each goal for which the board has too few items.</summary>
    public List<int[]> FindMissingItemSetsAndLevels(PlayerSave playerSave) =>
        [.. FindItemsMissingOnBoard(playerSave.Positions).Select(kind => new[] { kind.SetID, kind.Level })];

    /// <summary>Returns the season points with the player's multiplier, rounded down.</summary>
    public int GetSeasonPointsWithMultiplier() =>
        (int)(SeasonPoint * (CurrentGame.Season?.PointMultiplier ?? 1) + SeasonPointRoundingTolerance);

    private int GetCurrentlyRequiredItemSetId(TaskGoal goal) =>
        KeepOldItem ? goal.ItemSet : CurrentGame.ItemChains.GetSetIdInCurrentChainVersion(goal.ItemSet);

    // Two goals can require the same kind of item. One item cannot satisfy both, so their quantities are added up.
    private IEnumerable<ItemInfo> FindItemsMissingOnBoard(List<BoardPositionEntity> positions)
    {
        var neededCounts = new Dictionary<ItemInfo, int>();
        foreach (var goal in GetSavedGoals())
        {
            var kind = GetItemRequiredByGoal(goal);
            int neededCount = neededCounts.GetValueOrDefault(kind) + goal.Quantity;
            neededCounts[kind] = neededCount;
            if (positions.CountAccessibleItems(kind) < neededCount)
                yield return kind;
        }
    }

    private ItemInfo GetItemRequiredByGoal(TaskGoal goal) =>
        new ItemInfo(GetCurrentlyRequiredItemSetId(goal), goal.ItemLevel).ToSavedItem();
}

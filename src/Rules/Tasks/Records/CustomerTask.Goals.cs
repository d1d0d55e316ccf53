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
        if (free.Count == 0)
            return StartOfTaskNumberRangeForShortTasks;
        return Rng.PickElement(CustomerFigureData.Load().PreferNumbersOfFreeCustomers(free, activeTasks));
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

    public bool CanBeCompleted(List<BoardPositionEntity> positions) =>
        FindItemsForGoals(positions, inventory: []).TrueForAll(goal => goal.Place == ItemPlaces.AccessibleOnBoard);

    /// <summary>Returns the kinds of items of which the board has too few.</summary>
    public List<ItemInfo> FindMissingItems(PlayerSave playerSave) =>
        [
            .. FindItemsForGoals(playerSave.Positions, inventory: [])
                .Where(goal => goal.Place == null)
                .Select(goal => goal.Goal.ToSavedItem())
                .Distinct(),
        ];

    /// <summary>
    /// Returns for each required item whether the player has it on the board, in the inventory or not at all (null). If two goals require
    /// the same item, the player needs two of them.
    /// </summary>
    public List<(TaskGoal Goal, ItemPlaces? Place)> FindItemsForGoals(ISavedBoard board) =>
        FindItemsForGoals(board.Positions, board.Inventory.InventoryItems);

    private List<(TaskGoal Goal, ItemPlaces? Place)> FindItemsForGoals(List<BoardPositionEntity> positions, List<ItemEntity> inventory)
    {
        var unusedItemsOnBoard = positions
            .Select(position => position.FindAccessibleItem())
            .OfType<ItemEntity>()
            .Select(item => item.ToItemInfo())
            .ToList();
        var unusedItemsInInventory = inventory.ConvertAll(item => item.ToItemInfo());
        return SplitIntoSingleItemGoals().ConvertAll(goal => (goal, UseItem(goal.ToSavedItem())));

        ItemPlaces? UseItem(ItemInfo item)
        {
            if (unusedItemsOnBoard.Remove(item))
                return ItemPlaces.AccessibleOnBoard;
            return unusedItemsInInventory.Remove(item) ? ItemPlaces.Inventory : null;
        }
    }

    /// <summary>Returns the season points with the player's multiplier, rounded down.</summary>
    public int GetSeasonPointsWithMultiplier() =>
        (int)(SeasonPoint * (CurrentGame.Season?.PointMultiplier ?? 1) + SeasonPointRoundingTolerance);

    private int GetCurrentlyRequiredItemSetId(TaskGoal goal) =>
        KeepOldItem ? goal.ItemSet : CurrentGame.ItemChains.GetSetIdInCurrentChainVersion(goal.ItemSet);

    private ItemInfo GetItemRequiredByGoal(TaskGoal goal) =>
        new ItemInfo(GetCurrentlyRequiredItemSetId(goal), goal.ItemLevel).ToSavedItem();
}

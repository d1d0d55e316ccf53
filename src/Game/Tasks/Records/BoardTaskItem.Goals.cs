namespace RibbonRoom;

public partial class BoardTaskItem
{
    /// <summary>11 × 1.1 is a little more than 12.1, and 10 × 1.1 must not become 12.</summary>
    private const float RoundingTolerance = 0.001f;

    public BoardTaskItem(TimeLimitedTaskData data, int xp, List<BoardTaskGoal> goals, int coinReward, int gemReward, int seasonPoint)
        : this(data.TaskNo, preCondition: false, 0, goals, seasonPoint, xp, coinReward)
    {
        BoardTaskType = BoardTaskType.TimeLimited;
        GemReward = gemReward;
    }

    public static BoardTaskItem CreateShortTask(List<BoardTaskGoal> goals, int coinReward, long interval)
    {
        int taskNo = PickFreeTaskNo(CurrentGame.Player?.BoardTask?.ActiveTasks ?? []);
        int xp = (int)((TaskServices.GetXpMultiplier(BoardTaskType.Short) ?? 0) * coinReward);
        return new BoardTaskItem(taskNo, preCondition: false, 1, goals, (int)Math.Ceiling(Math.Sqrt(coinReward)), xp, coinReward)
        {
            BoardTaskType = BoardTaskType.Short,
            Interval = interval,
            TaskId = $"dynamic_{taskNo}",
            TaskSource = "dynamic",
            TaskTrigger = "script",
        };
    }

    /// <summary>A number for a short task that no open task has: tasks are removed by number.</summary>
    public static int PickFreeTaskNo(List<BoardTaskItem> activeTasks)
    {
        var free = Enumerable
            .Range(MinShortTaskNo, MaxShortTaskNo - MinShortTaskNo)
            .Except(activeTasks.Select(task => task.TaskNo))
            .ToList();
        return free.Count > 0 ? Rng.PickItem(free) : MinShortTaskNo;
    }

    /// <summary>One goal of quantity 1 for each item asked for, in the sets that the player makes now.</summary>
    public List<BoardTaskGoal> GetSingleItemGoals()
    {
        List<BoardTaskGoal> singleItemGoals = [];
        foreach (var goal in GetSavedGoals())
            for (int i = 0; i < goal.Quantity; i++)
                singleItemGoals.Add(new(GetActiveItemSetId(goal), goal.ItemLevel, 1));
        return singleItemGoals;
    }

    /// <summary>Whether the customer takes this item. Only an order from its days takes one of a retired generation.</summary>
    public bool AcceptsItem(ItemEntityBase item) =>
        GetSavedGoals().Exists(goal => goal.Quantity > 0 && goal.ItemLevel == item.Level && GetRequiredItem(goal) == item.ToItemInfo());

    /// <summary>Whether it asks for something of just this generation of a chain.</summary>
    public bool RequiresItemFromLink(ItemLinkModel link) =>
        GetSingleItemGoals().Exists(goal => link.ContainsItemSet(ItemChainManager.GetSetIDFromArchivedID(goal.ItemSet)));

    /// <summary>One kind for each item asked for, as it lies on the board.</summary>
    public List<ItemInfo> GetRequiredItems() => GetSingleItemGoals().ConvertAll(ItemGenerations.ToSavedItemInfo);

    public bool CanBeCompleted(BoardEntity boardEntity) => !FindUnmetGoals(boardEntity.Positions).Any();

    public bool CanBeCompleted(EventEntity eventEntity) => !FindUnmetGoals(eventEntity.Positions).Any();

    /// <summary>The pair [set, level] of every goal that the board cannot meet.</summary>
    public List<int[]> FindMissingItems(BoardEntity boardEntity) =>
        [.. FindUnmetGoals(boardEntity.Positions).Select(kind => new[] { kind.SetID, kind.Level })];

    /// <summary>Whole points only. A share such as 1.1 is a little less than it says, and must not cost one.</summary>
    public int GetMultipliedSeasonPoints() => (int)(SeasonPoint * (CurrentGame.Season?.PointMultiplier ?? 1) + RoundingTolerance);

    private int GetActiveItemSetId(BoardTaskGoal goal) =>
        KeepOldItem ? goal.ItemSet : CurrentGame.ItemChains.GetActiveLinkSetID(goal.ItemSet);

    // Goals of one kind share the items on the board: an item flies to one goal only.
    private IEnumerable<ItemInfo> FindUnmetGoals(List<BoardPositionEntity> positions)
    {
        var neededCounts = new Dictionary<ItemInfo, int>();
        foreach (var goal in GetSavedGoals())
        {
            var kind = GetRequiredItem(goal);
            int neededCount = neededCounts.GetValueOrDefault(kind) + goal.Quantity;
            neededCounts[kind] = neededCount;
            if (positions.CountActiveItems(kind) < neededCount)
                yield return kind;
        }
    }

    private ItemInfo GetRequiredItem(BoardTaskGoal goal) => new ItemInfo(GetActiveItemSetId(goal), goal.ItemLevel).ToSavedItemInfo();
}

namespace RibbonRoom;

public partial class BoardTaskItem
{
    /// <summary>11 × 1.1 is a little more than 12.1, and 10 × 1.1 must not become 12.</summary>
    private const float RoundingError = 0.001f;

    public BoardTaskItem(TimeLimitedTaskData data, int xp, List<BoardTaskGoal> goals, int coinReward, int gemReward, int seasonPoint)
        : this(data.ReturnTaskNo, preCondition: false, 0, goals, seasonPoint, xp, coinReward)
    {
        BoardTaskType = BoardTaskType.TimeLimited;
        GemReward = gemReward;
    }

    public static BoardTaskItem CreateShort(List<BoardTaskGoal> goals, int coinReward, long interval)
    {
        int taskNo = DrawFreeTaskNo(CurrentGame.Player?.BoardTask?.ActiveTasks ?? []);
        int xp = (int)((TaskServices.XpMultiplier(BoardTaskType.Short) ?? 0) * coinReward);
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
    public static int DrawFreeTaskNo(List<BoardTaskItem> activeTasks)
    {
        var free = Enumerable
            .Range(MinTaskNoForShortTask, MaxTaskNoForShortTask - MinTaskNoForShortTask)
            .Except(activeTasks.Select(task => task.TaskNo))
            .ToList();
        return free.Count > 0 ? Rng.Pick(free) : MinTaskNoForShortTask;
    }

    /// <summary>One goal of quantity 1 for each item asked for, in the sets that the player makes now.</summary>
    public List<BoardTaskGoal> GetGoals() =>
        [
            .. GetGoalsRaw()
                .SelectMany(goal =>
                    Enumerable.Range(0, Math.Max(0, goal.Quantity)).Select(_ => new BoardTaskGoal(ShownSet(goal), goal.ItemLevel, 1))
                ),
        ];

    /// <summary>Whether the customer takes this item. Only an order from its days takes one of a retired generation.</summary>
    public bool Takes(ItemEntityBase item) =>
        GetGoalsRaw().Exists(goal => goal.Quantity > 0 && goal.ItemLevel == item.Level && TakenKind(goal) == item.ToItemInfo());

    /// <summary>Whether it asks for something of just this generation of a chain.</summary>
    public bool AsksFor(ItemLinkModel link) =>
        GetGoals().Exists(goal => link.ContainsItemSet(ItemChainManager.GetSetIDFromArchivedID(goal.ItemSet)));

    /// <summary>One kind for each item asked for, as it lies on the board.</summary>
    public List<ItemInfo> GetTakenItems() => GetGoals().ConvertAll(ItemGenerations.AsHeld);

    public bool ReadyToDone(BoardEntity boardEntity) => !UnmetGoals(boardEntity.Positions).Any();

    public bool ReadyToDone(EventEntity eventEntity) => !UnmetGoals(eventEntity.Positions).Any();

    /// <summary>The pair [set, level] of every goal that the board cannot meet.</summary>
    public List<int[]> FindMissingItemForReadyToDone(BoardEntity boardEntity) =>
        [.. UnmetGoals(boardEntity.Positions).Select(kind => new[] { kind.SetID, kind.Level })];

    /// <summary>Whole points only. A share such as 1.1 is a little less than it says, and must not cost one.</summary>
    public int GetSeasonPoint() => (int)(SeasonPoint * (CurrentGame.Season?.PointMultiplier ?? 1) + RoundingError);

    private int ShownSet(BoardTaskGoal goal) => KeepOldItem ? goal.ItemSet : CurrentGame.Chains.GetActiveIDFromSetID(goal.ItemSet);

    // Goals of one kind share the items on the board: an item flies to one goal only.
    private IEnumerable<ItemInfo> UnmetGoals(List<BoardPositionEntity> positions)
    {
        var wanted = new Dictionary<ItemInfo, int>();
        foreach (var goal in GetGoalsRaw())
        {
            var kind = TakenKind(goal);
            int needed = wanted[kind] = wanted.GetValueOrDefault(kind) + goal.Quantity;
            if (positions.CountActive(kind) < needed)
                yield return kind;
        }
    }

    private ItemInfo TakenKind(BoardTaskGoal goal) => new ItemInfo(ShownSet(goal), goal.ItemLevel).AsHeld();
}

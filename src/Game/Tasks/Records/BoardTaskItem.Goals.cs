namespace VevazAzovaz.Tasks;

public partial class BoardTaskItem
{
    public BoardTaskItem(TimeLimitedTaskData data, int xp, List<BoardTaskGoal> goals, int coinReward, int gemReward, int seasonPoint)
        : this(data.ReturnTaskNo, false, 0, goals, seasonPoint, xp, coinReward)
    {
        BoardTaskType = BoardTaskType.TimeLimited;
        GemReward = gemReward;
    }

    public static BoardTaskItem GetDynamicBoardTaskItem(List<BoardTaskGoal> goals, int coinReward, long interval)
    {
        int taskNo = DrawFreeTaskNo(MasterController.Instance?.BoardEntity?.BoardTask?.ActiveTasks ?? []);
        int xp = (int)((TaskServices.XpMultiplier(BoardTaskType.Dynamic) ?? 0) * coinReward);
        return new BoardTaskItem(taskNo, false, 1, goals, (int)Math.Ceiling(Math.Sqrt(coinReward)), xp, coinReward)
        {
            BoardTaskType = BoardTaskType.Dynamic,
            Interval = interval,
            TaskId = $"dynamic_{taskNo}",
            TaskSource = "dynamic",
            TaskTrigger = "script",
        };
    }

    /// <summary>A number for a dynamic or sweeper task that no open task has: tasks are removed by number.</summary>
    public static int DrawFreeTaskNo(List<BoardTaskItem> activeTasks)
    {
        var free = Enumerable
            .Range(MinTaskNoForDynamicTask, MaxTaskNoForDynamicTask - MinTaskNoForDynamicTask)
            .Except(activeTasks.Select(task => task.TaskNo))
            .ToList();
        return free.Count > 0 ? Rng.Pick(free) : MinTaskNoForDynamicTask;
    }

    /// <summary>One goal of quantity 1 for each item asked for, in the sets that the player makes now.</summary>
    public List<BoardTaskGoal> GetGoals() =>
        [
            .. GetGoalsRaw()
                .SelectMany(goal =>
                    Enumerable.Range(0, Math.Max(0, goal.Quantity)).Select(_ => new BoardTaskGoal(ShownSet(goal), goal.ItemLevel, 1))
                ),
        ];

    public bool ReadyToDone(BoardEntity boardEntity) => !UnmetGoals(boardEntity.Positions, KeepOldItem).Any();

    public bool ReadyToDone(EventEntity eventEntity) => !UnmetGoals(eventEntity.Positions, false).Any();

    /// <summary>The pair [set, level] of every goal that the board cannot meet.</summary>
    public List<int[]> FindMissingItemForReadyToDone(BoardEntity boardEntity) =>
        [
            .. UnmetGoals(boardEntity.Positions, BoardTaskType == BoardTaskType.TimeLimited)
                .Select(goal => new[] { BoardSet(goal, KeepOldItem), goal.ItemLevel }),
        ];

    public string GetFirebaseString() =>
        string.Join(
            "_",
            GetGoals().Select((goal, index) => $"item{index + 1}_{Live.Chains.GetActiveIDFromSetID(goal.ItemSet)}_{goal.ItemLevel}")
        );

    public int GetSeasonPoint() => (int)(SeasonPoint * (MasterController.Instance?.ActiveSeason?.GetPointMultiplier() ?? 1));

    internal int ShownSet(BoardTaskGoal goal) => KeepOldItem ? goal.ItemSet : Live.Chains.GetActiveIDFromSetID(goal.ItemSet);

    private static int BoardSet(BoardTaskGoal goal, bool useCurrentID) =>
        useCurrentID ? Live.Chains.GetCurrentIDFromSetID(goal.ItemSet) : Live.Chains.GetActiveIDFromSetID(goal.ItemSet);

    // Goals of one kind share the items on the board: an item flies to one goal only.
    private IEnumerable<BoardTaskGoal> UnmetGoals(List<BoardPositionEntity> positions, bool useCurrentID)
    {
        var wanted = new Dictionary<(int, int), int>();
        foreach (var goal in GetGoalsRaw())
        {
            int set = BoardSet(goal, useCurrentID);
            int needed = wanted[(set, goal.ItemLevel)] = wanted.GetValueOrDefault((set, goal.ItemLevel)) + goal.Quantity;
            int held = positions.Count(position =>
                position is { Cell.IsLocked: false, Item: { } item }
                && item.SetID == set
                && item.Level == goal.ItemLevel
                && !item.IsInactiveItem()
            );
            if (held < needed)
                yield return goal;
        }
    }
}

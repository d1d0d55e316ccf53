namespace RibbonRoom;

/// <summary>A task in which a customer asks for items.</summary>
public partial class CustomerTask
{
    public const int StartOfTaskNumberRangeForShortTasks = 1000000;
    public const int EndOfTaskNumberRangeForShortTasks = 1000100;
    public const int SharedTaskNumberOfSpecialTasks = 1;

    public int TaskNo;

    /// <summary>True if no further designed task opens until this one is completed.</summary>
    public bool PreCondition;
    public int LevelCondition;

    [JsonProperty]
    [RequiredContent("the task asks for no items")]
    internal List<TaskGoal>? Goals;
    public BoardTaskType BoardTaskType;
    public TaskDifficulty Difficulty;
    public int SeasonPoint;

    /// <summary>
    /// True if the task always requires items of its original item sets. Otherwise, when a newer set replaces one of them, the task
    /// requires items of the newer set.
    /// </summary>
    public bool KeepOldItem;
    public bool IsStaticTask;
    public int IntroBatchLevel;
    public bool IsSweeperTask;
    public bool IsOrphanTask;
    public int SpecialTaskID = 1;
    public int SourceTaskNo;
    public int XP;
    public int CoinReward;
    public int GemReward;
    public long Interval;
    public List<LevelUpItemReward>? ItemRewards;
    public EventPointsOfTask? FeatureExtraTaskInfo;
    public List<ConfiguredItemReward>? ExtraItems;
    public float GemValue;
    public string? TaskSource;
    public string? TaskTrigger;
    public string? TaskId;
    public string? GemIndices;
    public int CreatedAtLevel;
    public int GeneratedAtTaskTier;
    public int GeneratedAtXpTier;
    public int GeneratedTaskTierVersion;
    public int GeneratedXpTierVersion;
    public string? GeneratedConfigKey;

    public CustomerTask() { }

    /// <summary>Creates a task from its definition.</summary>
    public CustomerTask(int taskNo, CustomerTask source, int loopLevelIncrease)
        : this(
            taskNo,
            source.PreCondition,
            source.LevelCondition + loopLevelIncrease,
            source.Goals,
            source.SeasonPoint,
            source.XP,
            source.CoinReward
        )
    {
        SourceTaskNo = source.TaskNo;
        ItemRewards = source.ItemRewards;
    }

    public CustomerTask(int taskNo, bool preCondition, int levelCondition, List<TaskGoal>? goals, int seasonPoint, int xp, int coinReward)
    {
        TaskNo = taskNo;
        PreCondition = preCondition;
        LevelCondition = levelCondition;
        Goals = goals;
        SeasonPoint = seasonPoint;
        XP = xp;
        CoinReward = coinReward;
    }

    public CustomerTask(SpecialTaskData data)
    {
        TaskNo = SharedTaskNumberOfSpecialTasks;
        BoardTaskType = BoardTaskType.Special;
        SpecialTaskID = data.ID;
        Goals = data.BoardTaskGoals;
    }

    /// <summary>
    /// True if the task takes one of the limited places on the strip, as designed and generated tasks do. Other tasks are additional.
    /// </summary>
    internal bool CountsTowardsTaskLimit => BoardTaskType is BoardTaskType.Default or BoardTaskType.GemIndex;

    /// <summary>True if a generated task fills a task slot. Tasks that introduce new items or use up surplus items need no slot.</summary>
    internal bool UsesGeneratedTaskSlot => BoardTaskType == BoardTaskType.GemIndex && !IsStaticTask && !IsSweeperTask;

    internal string TaskTypeNameForAnalytics => BoardTaskType == BoardTaskType.Short ? "Dynamic" : $"{BoardTaskType}";

    internal bool RequiresOnlyOwnedItems => BoardTaskType is BoardTaskType.Short or BoardTaskType.Sweeper;

    /// <summary>
    /// True if the task can grant points for the season and for events, and fills the safe. Special tasks and the tasks of event boards
    /// have only their own rewards.
    /// </summary>
    public bool CanGrantFeaturePoints(bool isOnEventBoard) => !isOnEventBoard && BoardTaskType != BoardTaskType.Special;

    public List<TaskGoal> GetSavedGoals() => Goals ??= [];

    public void SetGoals(List<TaskGoal> goals) => Goals = goals;

    public bool HasEventPoints() => FeatureExtraTaskInfo is { ExtraTaskInfoItems.Count: > 0 };

    public bool HasEventPoints(int featureId) => FeatureExtraTaskInfo?.TryFindEntryOfFeature(featureId, out _) ?? false;

    /// <summary>
    /// True if both are the same task. Special tasks have the same number as the first designed task, so the number alone is not enough.
    /// </summary>
    public bool IsSameTaskAs(CustomerTask other) =>
        TaskNo == other.TaskNo && (BoardTaskType == BoardTaskType.Special) == (other.BoardTaskType == BoardTaskType.Special);
}

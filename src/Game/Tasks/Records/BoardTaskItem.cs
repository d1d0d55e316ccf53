namespace RibbonRoom;

/// <summary>A customer's order: a definition in the designed list, or the saved instance on the strip.</summary>
public partial class BoardTaskItem
{
    public const int MinShortTaskNo = 1000000;
    public const int MaxShortTaskNo = 1000100;
    public const int SpecialTaskNo = 1;

    public int TaskNo;

    /// <summary>While a task with this flag is open, no further designed task comes.</summary>
    public bool PreCondition;
    public int LevelCondition;

    [JsonProperty]
    [RequiredContent("it asks for nothing")]
    internal List<BoardTaskGoal>? Goals;
    public BoardTaskType BoardTaskType;
    public BoardTaskDifficultyType Difficulty;
    public int SeasonPoint;

    /// <summary>The goals keep their sets instead of following the item chain to its active link.</summary>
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
    public List<RegularReward>? ItemRewards;
    public FeatureExtraTaskInfo? FeatureExtraTaskInfo;
    public List<GameItemReward>? ExtraItems;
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

    public BoardTaskItem() { }

    /// <summary>An instance of a designed task.</summary>
    public BoardTaskItem(int taskNo, BoardTaskItem source, int loopLevelIncrease)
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

    public BoardTaskItem(
        int taskNo,
        bool preCondition,
        int levelCondition,
        List<BoardTaskGoal>? goals,
        int seasonPoint,
        int xp,
        int coinReward
    )
    {
        TaskNo = taskNo;
        PreCondition = preCondition;
        LevelCondition = levelCondition;
        Goals = goals;
        SeasonPoint = seasonPoint;
        XP = xp;
        CoinReward = coinReward;
    }

    public BoardTaskItem(SpecialTaskData data)
    {
        TaskNo = SpecialTaskNo;
        BoardTaskType = BoardTaskType.Special;
        SpecialTaskID = data.ID;
        Goals = data.BoardTaskGoals;
    }

    /// <summary>Designed and generated tasks take one of the strip's limited places; the other kinds come on top.</summary>
    internal bool UsesStripPlace => BoardTaskType is BoardTaskType.Default or BoardTaskType.GemIndex;

    /// <summary>A generated task in one of the slots; those that introduce or sweep up items come on top.</summary>
    internal bool UsesTaskSlot => BoardTaskType == BoardTaskType.GemIndex && !IsStaticTask && !IsSweeperTask;

    /// <summary>Its type, as reports and the log name it.</summary>
    internal string ReportedTypeName => BoardTaskType == BoardTaskType.Short ? "Dynamic" : $"{BoardTaskType}";

    /// <summary>One that asks for what lies about already.</summary>
    internal bool RequiresExistingItems => BoardTaskType is BoardTaskType.Short or BoardTaskType.Sweeper;

    public List<BoardTaskGoal> GetSavedGoals() => Goals ??= [];

    public void SetGoals(List<BoardTaskGoal> goals) => Goals = goals;

    public bool HasEventPoints() => FeatureExtraTaskInfo is { ExtraTaskInfoItems.Count: > 0 };

    public bool HasEventPoints(int featureId) => FeatureExtraTaskInfo?.TryGetFeatureInfo(featureId, out _) ?? false;

    /// <summary>A story task shares its number with the first designed task, so the number alone does not tell two tasks apart.</summary>
    public bool IsSameTask(BoardTaskItem other) =>
        TaskNo == other.TaskNo && (BoardTaskType == BoardTaskType.Special) == (other.BoardTaskType == BoardTaskType.Special);
}

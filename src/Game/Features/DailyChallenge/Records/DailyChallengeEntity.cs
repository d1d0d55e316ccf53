namespace RibbonRoom;

/// <summary>The last days and weeks of the daily challenge. A clock that was wrong for a while comes back to them.</summary>
public class DailyChallengeEntity
{
    private const int MaxSavedPeriods = 8;

    public List<DailyChallengeDayEntity> DailyChallengeDayEntityList = [];
    public List<DailyChallengeWeekEntity> DailyChallengeWeekEntityList = [];

    /// <summary>The configuration may move the hour at which days begin.</summary>
    public static bool IsSamePeriod(long savedStart, long start, long length) => Math.Abs(savedStart - start) < length / 2;

    /// <summary>The present one stands first, where earlier versions look for it.</summary>
    internal static void MoveToFront<T>(List<T> records, T record)
    {
        records.Remove(record);
        records.Insert(0, record);
        if (records.Count > MaxSavedPeriods)
            records.RemoveAt(MaxSavedPeriods);
    }
}

/// <summary>One day of a party.</summary>
public partial class DailyChallengeDayEntity
{
    public int ConceptID;
    public long StartUnix;
    public bool IsStarted;

    /// <summary>The party has packed up. If its day is not over, a wrong clock did it, and she goes on where she was.</summary>
    public bool IsFinishedCompletely;
    public bool IsPopupShown;
    public bool IsPopupRequestSend;
    public bool IsBigRewardClaimed;
    public List<DailyChallengeTaskEntity> TaskEntityList = [];

    /// <summary>The party as she last had it, until its day is over.</summary>
    public DailyChallengeDayConfig? Plan;

    /// <summary>The shares of the big reward that have been reported.</summary>
    public List<int> SendPercentages = [];

    public DailyChallengeTaskEntity? FindTask(int taskID) => TaskEntityList.Find(task => task.TaskID == taskID);

    /// <summary>Takes over what the configuration has changed since the day began. What is claimed stays as it is.</summary>
    public void ApplyConfigChanges(DailyChallengeDayConfig config)
    {
        foreach (var task in config.GetAllTasks())
        {
            var savedTask = FindTask(task.TaskID);
            if (savedTask == null)
                TaskEntityList.Add(new(task));
            else
                savedTask.ApplyConfigChanges(task);
        }
    }
}

/// <summary>One task of a day.</summary>
public class DailyChallengeTaskEntity
{
    public int TaskID;
    public DailyChallengeTaskType TaskType;
    public bool IsExtraTask;
    public DailyChallengeTaskState TaskState;

    /// <summary>Runs on past the goal, and also while the task is still locked.</summary>
    public int Progress;

    /// <summary>What the player last saw, from where the popup goes on.</summary>
    public DailyChallengeTaskState LastTaskState;
    public int LastProgress;
    public List<int> SendPercentages = [];

    public DailyChallengeTaskEntity() { }

    public DailyChallengeTaskEntity(DailyChallengeTaskConfig config)
    {
        TaskID = config.TaskID;
        TaskType = config.DailyChallengeTaskType;
        IsExtraTask = config.IsExtraTask;
        TaskState = config.IsExtraTask ? DailyChallengeTaskState.Locked : DailyChallengeTaskState.Default;
        LastTaskState = TaskState;
    }

    /// <summary>Restarts an unclaimed task whose type has changed.</summary>
    public void ApplyConfigChanges(DailyChallengeTaskConfig config)
    {
        IsExtraTask = config.IsExtraTask;
        if (TaskState == DailyChallengeTaskState.Claimed || TaskType == config.DailyChallengeTaskType)
            return;
        TaskType = config.DailyChallengeTaskType;
        Progress = 0;
        LastProgress = 0;
    }

    public void MarkProgressSeen()
    {
        if (LastProgress == Progress && LastTaskState == TaskState)
            return;
        LastProgress = Progress;
        LastTaskState = TaskState;
        EventBusRaiser.SaveBoard();
    }
}

/// <summary>Where a task stands, in the order in which the popup lists them. The numbers are saved.</summary>
public enum DailyChallengeTaskState
{
    ReadyToClaim,
    Default,
    Locked,
    Claimed,
}

/// <summary>One week of a track.</summary>
public class DailyChallengeWeekEntity
{
    public int WeekID;
    public long StartUnix;
    public bool IsStarted;
    public bool IsFinishedCompletely;
    public bool IsTutorialTriggered;
    public int Progress;

    /// <summary>What the week gives, until it is over.</summary>
    public List<DailyChallengeRewardData>? Rewards;

    /// <summary>What the popup has counted up to.</summary>
    public int LastSeenProgress;

    /// <summary>The next prize, counted from 1.</summary>
    public int Step = 1;

    /// <summary>The shares of each prize that have been reported.</summary>
    public SerializableDictionary<int, List<int>> SendPercentages = [];
}

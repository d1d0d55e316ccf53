namespace RibbonRoom;

/// <summary>
/// The saved data of the latest days and weeks. A day or week that a wrong clock has ended continues when the clock is corrected.
/// </summary>
public class DailyChallengeEntity
{
    private const int MaxSavedDaysOrWeeks = 8;

    public List<DailyChallengeDayEntity> DailyChallengeDayEntityList = [];
    public List<DailyChallengeWeekEntity> DailyChallengeWeekEntityList = [];

    /// <summary>
    /// True if two start times belong to the same day or week. They may differ by some hours, because the config can change the hour at
    /// which days start.
    /// </summary>
    public static bool IsSameDayOrWeek(long savedStartMs, long startMs, long periodMs) => Math.Abs(savedStartMs - startMs) < periodMs / 2;

    /// <summary>Moves the current day or week to the front, where earlier versions of the game expect it.</summary>
    internal static void MoveCurrentDayOrWeekToFront<T>(List<T> savedPeriods, T currentPeriod)
    {
        savedPeriods.Remove(currentPeriod);
        savedPeriods.Insert(0, currentPeriod);
        if (savedPeriods.Count > MaxSavedDaysOrWeeks)
            savedPeriods.RemoveAt(MaxSavedDaysOrWeeks);
    }
}

public partial class DailyChallengeDayEntity
{
    public int ConceptID;

    [SavedTime(SavedTimeKind.Date)]
    public long StartUnix;
    public bool IsStarted;

    /// <summary>True if the challenge has ended and its items were removed.</summary>
    public bool IsFinishedCompletely;
    public bool IsPopupShown;
    public bool IsPopupRequestSend;
    public bool IsBigRewardClaimed;
    public List<DailyChallengeTaskEntity> TaskEntityList = [];

    /// <summary>The config of the current challenge. Null in the saved data of earlier days.</summary>
    public DailyChallengeDayConfig? Plan;

    /// <summary>The percentages of the big reward's progress that were already reported.</summary>
    public List<int> SendPercentages = [];

    public DailyChallengeTaskEntity? FindTask(int taskID) => TaskEntityList.Find(task => task.TaskID == taskID);

    /// <summary>Applies changes of the config since the day started. Claimed tasks stay as they are.</summary>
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

public class DailyChallengeTaskEntity
{
    public int TaskID;
    public DailyChallengeTaskType TaskType;
    public bool IsExtraTask;
    public DailyChallengeTaskState TaskState;

    /// <summary>The points for this task, which also increase beyond the goal and while the task is locked.</summary>
    public int Progress;

    /// <summary>The state that the player last saw. The popup animates the changes since then.</summary>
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

    public void MarkStateSeen() => LastTaskState = TaskState;

    public void MarkProgressSeen()
    {
        if (LastProgress == Progress && LastTaskState == TaskState)
            return;
        LastProgress = Progress;
        LastTaskState = TaskState;
        EventRaiser.RequestPlayerDataSave();
    }
}

/// <summary>The states of a task, in the order of the popup's list. The numbers are saved.</summary>
public enum DailyChallengeTaskState
{
    ReadyToClaim,
    Default,
    Locked,
    Claimed,
}

public class DailyChallengeWeekEntity
{
    public int WeekID;

    [SavedTime(SavedTimeKind.Date)]
    public long StartUnix;
    public bool IsStarted;
    public bool IsFinishedCompletely;
    public bool IsTutorialTriggered;
    public int Progress;

    /// <summary>The rewards of the week. Null after the week is over.</summary>
    public List<DailyChallengeRewardData>? Rewards;

    /// <summary>The points that the popup has already shown.</summary>
    public int LastSeenProgress;

    /// <summary>The number of the next reward of the week, counted from 1.</summary>
    public int Step = 1;

    /// <summary>The reported percentages of progress, by the id of the reward.</summary>
    public InsertionOrderDictionary<int, List<int>> SendPercentages = [];
}

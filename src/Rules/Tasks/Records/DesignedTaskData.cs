namespace RibbonRoom;

/// <summary>
/// The list of designed tasks. When the player has completed the last task, the tasks at the end of the list repeat in a loop, with new
/// task numbers.
/// </summary>
public partial class DesignedTaskData
{
    public List<CustomerTask> TaskList = [];

    /// <summary>The number of tasks in the loop.</summary>
    public int Mod;

    /// <summary>The number of the first task in the loop.</summary>
    public int StartIndex;

    private int DesignedTaskCount => TaskList?.Count ?? 0;

    public bool IsRepetitionOfEarlierTask(int taskNo) => taskNo > DesignedTaskCount && Mod > 0;

    public int GetTaskNumberInTaskList(int taskNo) =>
        IsRepetitionOfEarlierTask(taskNo) ? StartIndex + (taskNo - DesignedTaskCount - 1) % Mod : taskNo;

    public CustomerTask? GetTaskDefinition(int taskNo)
    {
        int number = GetTaskNumberInTaskList(taskNo);
        if (number >= 1 && number <= DesignedTaskCount && TaskList[number - 1].TaskNo == number)
            return TaskList[number - 1];
        return TaskList?.Find(task => task.TaskNo == number);
    }

    /// <summary>Returns the repetition of the loop to which the next task belongs, or 0 if the loop has not started yet.</summary>
    public int GetTaskListRepetitionNumberOfNextTask(int completedTaskNumber) =>
        Mod > 0 && completedTaskNumber >= DesignedTaskCount ? (completedTaskNumber - DesignedTaskCount) / Mod + 1 : 0;

    /// <summary>Returns the number of the task that is created from this definition in the given repetition of the loop.</summary>
    public int GetTaskNumberInTaskListRepetition(int originalTaskNumber, int repetitionNumber) =>
        repetitionNumber == 0
            ? originalTaskNumber
            : DesignedTaskCount + Mod * (repetitionNumber - 1) + originalTaskNumber - (StartIndex - 1);

    public int GetIncreaseOfRequiredPlayerLevel(int repetitionNumber)
    {
        int lastLoopedTaskNo = StartIndex + Mod - 1;
        if (repetitionNumber == 0 || StartIndex < 1 || lastLoopedTaskNo > DesignedTaskCount)
            return 0;
        if (CurrentGame.Balance.BoardTasksConfig is not { LoopLevelConditionActive: true })
            return 0;
        int firstLevel = TaskList[StartIndex - 1].LevelCondition;
        int lastLevel = TaskList[lastLoopedTaskNo - 1].LevelCondition;
        return repetitionNumber * (lastLevel - firstLevel + 1);
    }

    /// <summary>Returns the task after which the player's total XP from tasks is closest to the given total.</summary>
    public (int TaskNo, int CumulativeXP) FindTaskClosestToTotalXp(int targetTotalXP)
    {
        int taskNo = 1,
            totalXpBeforeTask = 0,
            tasksInARowWithoutXp = 0;
        // The last designed tasks repeat forever. If they grant no XP, the given total is never reached, so the search ends.
        while (GetTaskDefinition(taskNo) is { } task && tasksInARowWithoutXp < DesignedTaskCount)
        {
            int totalXpAfterTask = totalXpBeforeTask + task.XP;
            if (totalXpAfterTask >= targetTotalXP)
            {
                bool isPreviousTaskCloser = targetTotalXP - totalXpBeforeTask <= totalXpAfterTask - targetTotalXP;
                return totalXpBeforeTask > 0 && isPreviousTaskCloser ? (taskNo - 1, totalXpBeforeTask) : (taskNo, totalXpAfterTask);
            }
            tasksInARowWithoutXp = task.XP > 0 ? 0 : tasksInARowWithoutXp + 1;
            totalXpBeforeTask = totalXpAfterTask;
            taskNo++;
        }
        return (taskNo, totalXpBeforeTask);
    }
}

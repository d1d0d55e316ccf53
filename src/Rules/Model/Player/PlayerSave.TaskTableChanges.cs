namespace RibbonRoom;

public partial class PlayerSave
{
    /// <summary>Saves a fingerprint of the XP values in the task table. Returns true if the values have changed.</summary>
    public bool SaveTaskXPValuesIfChanged(BoardTasksConfig? config)
    {
        if (config?.BoardTaskData is not { } data)
            return false;
        string fingerprint =
            $"{config.LoopLevelConditionActive}{data.Mod}{data.StartIndex}"
            + string.Concat(data.TaskList.Select(task => $"{task.LevelCondition}{task.PreCondition}{task.XP}"));
        if (fingerprint == LastBoardTaskXPConfig)
            return false;
        LastBoardTaskXPConfig = fingerprint;
        LogManager.Log("LastBoardTaskXPConfig changed");
        return true;
    }

    /// <summary>
    /// Removes all leftover tasks, and the active ones except special tasks and those with a time limit. Returns the numbers of the removed
    /// tasks.
    /// </summary>
    public HashSet<int> RemoveTasksExceptSpecialAndTimeLimited()
    {
        HashSet<int> numbers = [];
        foreach (var leftoverTasks in new[] { BoardTask.LeftoverActiveTasks, BoardTask.LeftoverDoubleTasks })
        {
            numbers.UnionWith(leftoverTasks?.Select(task => task.TaskNo) ?? []);
            leftoverTasks?.Clear();
        }
        numbers.UnionWith(BoardTask.ActiveTasks.Where(IsOrdinary).Select(task => task.TaskNo));
        BoardTask.ActiveTasks.RemoveAll(IsOrdinary);
        return numbers;

        static bool IsOrdinary(CustomerTask task) => task.BoardTaskType is not (BoardTaskType.Special or BoardTaskType.TimeLimited);
    }
}

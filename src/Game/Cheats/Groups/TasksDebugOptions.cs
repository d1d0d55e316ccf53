public sealed partial class DebugOptions
{
    private const string BoardTaskMenuGroup = "13-BoardTask",
        SpecialTaskMenuGroup = "30-SpecialTask",
        TimeLimitedTaskMenuGroup = "37-TimeLimitedTask";

    /// <summary>
    /// Starts at 0, which ThrowIfTaskNumberInvalid refuses, so a tester has to enter a number
    /// before pressing the buttons that use it.
    /// </summary>
    [Option(BoardTaskMenuGroup)]
    public int CompletedTaskNo { get; set; }

    [Option(SpecialTaskMenuGroup)]
    public int SpecialTaskID { get; set; }

    [Option(BoardTaskMenuGroup)]
    public void RemoveFromCompletedTasks()
    {
        ThrowIfTaskNumberInvalid();
        TaskCheats.ReopenTask(CompletedTaskNo);
    }

    [Option(BoardTaskMenuGroup)]
    public void CompleteTaskUntilTask()
    {
        // The check comes first so that a refused number leads to no calculation and no restart.
        ThrowIfTaskNumberInvalid();
        // The progress is worked out before the restart helper is called. If the calculation
        // throws, RunCheatAndRestartApp is not reached.
        var (level, nextTaskNo, totalXP, levelXP) = PlayerCheats.CalculateProgressBeforeTask(CompletedTaskNo);
        LogManager.Log($"last task completed: {nextTaskNo} level: {level}");
        RunCheatAndRestartApp(() => PlayerCheats.GoToTask(level, nextTaskNo, totalXP, levelXP));
    }

    [Option(BoardTaskMenuGroup)]
    public void SpawnDynamicTask() => TaskCheats.AddShortTask();

    [Option(BoardTaskMenuGroup)]
    public void OpenTaskDebugger() => TaskDebugPopup.Open();

    [Option(SpecialTaskMenuGroup)]
    public void ShowSpecialTaskPopup() => TaskCheats.ShowStory();

    /// <summary>
    /// Passes no ID, so the number entered in SpecialTaskID plays no part here.
    /// </summary>
    [Option(SpecialTaskMenuGroup)]
    public void ResetSpecialTaskEntity() => RunCheatAndRestartApp(() => TaskCheats.SetStory());

    /// <summary>
    /// SpecialTaskID is handed over without a check in this class; if nothing was entered, that is
    /// 0.
    /// </summary>
    [Option(SpecialTaskMenuGroup)]
    public void SetCurrentSpecialTaskID() => RunCheatAndRestartApp(() => TaskCheats.SetStory(SpecialTaskID));

    [Option(SpecialTaskMenuGroup)]
    public void FinishAllSpecialTasks() => RunCheatAndRestartApp(TaskCheats.FinishAllSpecialTasks);

    [Option(TimeLimitedTaskMenuGroup)]
    public void ActivateTimeLimitedTask() => TaskCheats.AddTimedTask();

    [Option(TimeLimitedTaskMenuGroup)]
    public void SpawnActiveTimeLimitedTaskItems() => TaskCheats.SpawnTimedTaskItems();

    [Option(TimeLimitedTaskMenuGroup)]
    public void ResetTimeLimitedTaskEntity() => RunCheatAndRestartApp(TaskCheats.ForgetTimedTask);

    [Option("64-TaskSupportChest")]
    public void LogTaskSupportChest() => TaskCheats.LogSupportChest();

    /// <summary>
    /// Task numbers count from 1, so 0 and negative numbers are refused. There is no upper limit
    /// here: a number beyond the last task passes on to the cheat.
    /// </summary>
    private void ThrowIfTaskNumberInvalid()
    {
        if (CompletedTaskNo < 1)
            throw new CheatRefusedException("completed task no invalid!");
    }
}

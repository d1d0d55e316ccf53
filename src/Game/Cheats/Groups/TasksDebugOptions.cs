// Options for tasks: written, generated, special and time-limited ones.
public sealed partial class DebugOptions
{
    private const string BoardTaskGroup = "13-BoardTask",
        SpecialTaskGroup = "30-SpecialTask",
        TimeLimitedTaskGroup = "37-TimeLimitedTask";

    [Option(BoardTaskGroup)]
    public int CompletedTaskNo { get; set; }

    [Option(SpecialTaskGroup)]
    public int SpecialTaskID { get; set; }

    [Option(BoardTaskGroup)]
    public void RemoveFromCompletedTasks()
    {
        ThrowIfTaskNumberInvalid();
        TaskCheats.ReopenTask(CompletedTaskNo);
    }

    [Option(BoardTaskGroup)]
    public void CompleteTaskUntilTask()
    {
        ThrowIfTaskNumberInvalid();
        var (level, lastTask, totalXP, levelXP) = PlayerCheats.CalculateProgressBeforeTask(CompletedTaskNo);
        LogManager.Log($"last task completed: {lastTask} level: {level}");
        RunCheatAndRestartApp(() => PlayerCheats.GoToTask(level, lastTask, totalXP, levelXP));
    }

    [Option(BoardTaskGroup)]
    public void SpawnDynamicTask() => TaskCheats.AddShortTask();

    [Option(BoardTaskGroup)]
    public void OpenTaskDebugger() => TaskDebuggerPopup.Open();

    [Option(SpecialTaskGroup)]
    public void ShowSpecialTaskPopup() => TaskCheats.ShowStory();

    [Option(SpecialTaskGroup)]
    public void ResetSpecialTaskEntity() => RunCheatAndRestartApp(() => TaskCheats.SetStory());

    [Option(SpecialTaskGroup)]
    public void SetCurrentSpecialTaskID() => RunCheatAndRestartApp(() => TaskCheats.SetStory(SpecialTaskID));

    [Option(SpecialTaskGroup)]
    public void FinishAllSpecialTasks() => RunCheatAndRestartApp(TaskCheats.FinishStory);

    [Option(TimeLimitedTaskGroup)]
    public void ActivateTimeLimitedTask() => TaskCheats.AddTimedTask();

    [Option(TimeLimitedTaskGroup)]
    public void SpawnActiveTimeLimitedTaskItems() => TaskCheats.SpawnTimedTaskItems();

    [Option(TimeLimitedTaskGroup)]
    public void ResetTimeLimitedTaskEntity() => RunCheatAndRestartApp(TaskCheats.ForgetTimedTask);

    [Option("64-TaskSupportChest")]
    public void LogTaskSupportChest() => TaskCheats.LogSupportChest();

    private void ThrowIfTaskNumberInvalid()
    {
        if (CompletedTaskNo < 1)
            throw new CheatRefusedException("completed task no invalid!");
    }
}

// The customers' tasks: written, generated, of the story and with a clock.
public sealed partial class DebugOptions
{
    private const string BoardTasks = "13-BoardTask",
        SpecialTasks = "30-SpecialTask",
        TimeLimitedTasks = "37-TimeLimitedTask";

    /// <summary>
    /// The initial 0 means that nothing has been entered, and CheckTaskNo refuses it.
    /// </summary>
    [Option(BoardTasks)]
    public int CompletedTaskNo { get; set; }

    [Option(SpecialTasks)]
    public int SpecialTaskID { get; set; }

    [Option(BoardTasks)]
    public void RemoveFromCompletedTasks()
    {
        // Throws before the cheat runs, so a refused number reopens nothing.
        CheckTaskNo();
        TaskCheats.ReopenTask(CompletedTaskNo);
    }

    [Option(BoardTasks)]
    public void CompleteTaskUntilTask()
    {
        CheckTaskNo();
        // Finds level, task and both XP amounts for the place just before the entered task. This
        // happens outside the restart helper, so an exception here leaves the game running without
        // a restart.
        var (level, lastTask, totalXP, levelXP) = PlayerCheats.FindPlaceBefore(CompletedTaskNo);
        LogManager.Log($"last task completed: {lastTask} level: {level}");
        // The lambda carries the four values found above, so GoToTask gets the same level and task
        // that were logged.
        RunWithRestart(() => PlayerCheats.GoToTask(level, lastTask, totalXP, levelXP));
    }

    [Option(BoardTasks)]
    public void SpawnDynamicTask() => TaskCheats.AddShortTask();

    [Option(BoardTasks)]
    public void OpenTaskDebugger() => TaskDebuggerPopup.Open();

    [Option(SpecialTasks)]
    public void ShowSpecialTaskPopup() => TaskCheats.ShowStory();

    /// <summary>
    /// Calls SetStory without an ID, unlike SetCurrentSpecialTaskID, which passes the entered one.
    /// </summary>
    [Option(SpecialTasks)]
    public void ResetSpecialTaskEntity() => RunWithRestart(() => TaskCheats.SetStory());

    [Option(SpecialTasks)]
    public void SetCurrentSpecialTaskID() => RunWithRestart(() => TaskCheats.SetStory(SpecialTaskID));

    [Option(SpecialTasks)]
    public void FinishAllSpecialTasks() => RunWithRestart(TaskCheats.FinishStory);

    [Option(TimeLimitedTasks)]
    public void ActivateTimeLimitedTask() => TaskCheats.AddTimedTask();

    [Option(TimeLimitedTasks)]
    public void SpawnActiveTimeLimitedTaskItems() => TaskCheats.SpawnTimedTaskItems();

    [Option(TimeLimitedTasks)]
    public void ResetTimeLimitedTaskEntity() => RunWithRestart(TaskCheats.ForgetTimedTask);

    [Option("64-TaskSupportChest")]
    public void LogTaskSupportChest() => TaskCheats.LogSupportChest();

    /// <summary>
    /// Shared by the two buttons that use CompletedTaskNo. It tests the lower bound alone: 1
    /// passes, 0 is refused.
    /// </summary>
    private void CheckTaskNo()
    {
        if (CompletedTaskNo < 1)
            throw new CheatRefusedException("completed task no invalid!");
    }
}

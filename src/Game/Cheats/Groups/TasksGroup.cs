// The customers' tasks: written, generated, of the story and with a clock.
public sealed partial class DPOptions
{
    private const string BoardTasks = "13-BoardTask",
        SpecialTasks = "30-SpecialTask",
        TimeLimitedTasks = "37-TimeLimitedTask";

    [Option(BoardTasks)]
    public int CompletedTaskNo { get; set; }

    [Option(SpecialTasks)]
    public int SpecialTaskID { get; set; }

    [Option(BoardTasks)]
    public void RemoveFromCompletedTasks()
    {
        CheckTaskNo();
        Raise(new DpDebuggerEvent.RemoveCompletedTask(CompletedTaskNo));
    }

    [Option(BoardTasks)]
    public void CompleteTaskUntilTask()
    {
        CheckTaskNo();
        var (level, lastTask, totalXP, levelXP) = PlayerCheats.FindPlaceBefore(CompletedTaskNo);
        LogManager.Log($"last task completed: {lastTask} level: {level}");
        Raise(new DpDebuggerEvent.CompleteTaskUntil(level, lastTask, totalXP, levelXP));
    }

    [Option(BoardTasks)]
    public void SpawnDynamicTask() => Raise(new DpDebuggerEvent.DPSpawnDynamicBoardTask(0));

    [Option(BoardTasks)]
    public void OpenTaskDebugger() => PopupManager.ShowTaskDebuggerPopup();

    [Option(SpecialTasks)]
    public void ShowSpecialTaskPopup() => TaskCheats.ShowStory();

    [Option(SpecialTasks)]
    public void ResetSpecialTaskEntity() => DpDebuggerController.RunWithRestart(() => TaskCheats.SetStory());

    [Option(SpecialTasks)]
    public void SetCurrentSpecialTaskID() => Raise(new DpDebuggerEvent.SetCurrentSpecialTaskID(SpecialTaskID));

    [Option(SpecialTasks)]
    public void FinishAllSpecialTasks() => Raise(new DpDebuggerEvent.FinishAllSpecialTasks());

    [Option(TimeLimitedTasks)]
    public void ActivateTimeLimitedTask() => Raise(new DpDebuggerEvent.ActivateTimeLimitedTask());

    [Option(TimeLimitedTasks)]
    public void SpawnActiveTimeLimitedTaskItems() => Raise(new DpDebuggerEvent.SpawnTimeLimitedTaskItems());

    [Option(TimeLimitedTasks)]
    public void ResetTimeLimitedTaskEntity() => DpDebuggerController.RunWithRestart(TaskCheats.ForgetTimedTask);

    [Option("64-TaskSupportChest")]
    public void LogTaskSupportChest() => TaskCheats.LogSupportChest();

    private void CheckTaskNo()
    {
        if (CompletedTaskNo < 1)
            throw new CheatRefusedException("completed task no invalid!");
    }
}

public static partial class DpDebuggerEvent
{
    public record struct RemoveCompletedTask(int TaskNo) : IEvent;

    public record struct CompleteTaskUntil(int Level, int MaxTaskUntil, int TotalXP, int LevelXP) : IEvent;

    public record struct DPSpawnDynamicBoardTask(int ID) : IEvent;

    public record struct SetCurrentSpecialTaskID(int ID) : IEvent;

    public record struct FinishAllSpecialTasks : IEvent;

    public record struct ActivateTimeLimitedTask : IEvent;

    public record struct SpawnTimeLimitedTaskItems : IEvent;
}

public sealed partial class DpDebuggerController
    : IEventReceiver<DpDebuggerEvent.RemoveCompletedTask>,
        IEventReceiver<DpDebuggerEvent.CompleteTaskUntil>,
        IEventReceiver<DpDebuggerEvent.DPSpawnDynamicBoardTask>,
        IEventReceiver<DpDebuggerEvent.SetCurrentSpecialTaskID>,
        IEventReceiver<DpDebuggerEvent.FinishAllSpecialTasks>,
        IEventReceiver<DpDebuggerEvent.ActivateTimeLimitedTask>,
        IEventReceiver<DpDebuggerEvent.SpawnTimeLimitedTaskItems>
{
    public void OnEvent(DpDebuggerEvent.RemoveCompletedTask e) => TaskCheats.ReopenTask(e.TaskNo);

    public void OnEvent(DpDebuggerEvent.CompleteTaskUntil e) =>
        RunWithRestart(() => PlayerCheats.GoToTask(e.Level, e.MaxTaskUntil, e.TotalXP, e.LevelXP));

    public void OnEvent(DpDebuggerEvent.DPSpawnDynamicBoardTask e) => TaskCheats.AddDynamicTask();

    public void OnEvent(DpDebuggerEvent.SetCurrentSpecialTaskID e) => RunWithRestart(() => TaskCheats.SetStory(e.ID));

    public void OnEvent(DpDebuggerEvent.FinishAllSpecialTasks e) => RunWithRestart(TaskCheats.FinishStory);

    public void OnEvent(DpDebuggerEvent.ActivateTimeLimitedTask e) => TaskCheats.AddTimedTask();

    public void OnEvent(DpDebuggerEvent.SpawnTimeLimitedTaskItems e) => TaskCheats.SpawnTimedTaskItems();
}

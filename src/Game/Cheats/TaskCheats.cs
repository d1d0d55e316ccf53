namespace RibbonRoom;

/// <summary>Brings customers that would otherwise take their time.</summary>
public static class TaskCheats
{
    private static readonly ItemInfo SupportChest = new(500, 1);

    private static BoardEntity Record => CurrentGame.Player ?? throw new CheatRefusedException("There is no player yet");

    private static StoryData Story => CurrentGame.MainBoard.StoryData ?? throw new CheatRefusedException("There is no story");

    /// <summary>The main board while it is on screen.</summary>
    private static BoardController MainBoard
    {
        get
        {
            if (CurrentGame.ShownBoard is { IsEventBoard: true })
                throw new CheatRefusedException("Currently, event board is active!");
            if (CurrentGame.ShownBoard is not { } board || CurrentGame.IsHomeChosen)
                throw new CheatRefusedException("Camera controller, IsMeta variable is true, meaning that board is not active!");
            return board;
        }
    }

    [Cheat("Opens a written task again that has been served")]
    public static void ReopenTask(int taskNo)
    {
        Record.BoardTask.RemoveCompletedTask(taskNo);
        EventBusRaiser.SaveBoard();
    }

    [Cheat("Brings a short task made of items on the board")]
    public static void AddShortTask()
    {
        var tasks = MainBoard.GetBoardTaskController()!;
        if (tasks.LockSpawningShortTask)
            throw new CheatRefusedException("Once a customer has been served, no such task comes until the game is started anew");
        tasks.SpawnShortTask(CurrentGame.Balance.BalanceBoardTaskConfig);
    }

    [Cheat("Brings the day's task with a clock at the next quiet moment")]
    public static void AddTimedTask()
    {
        var board = MainBoard;
        if (Record.BoardTask.HasActiveTask(BoardTaskType.TimeLimited))
            throw new CheatRefusedException("There is already 1 available time limited task that you can complete! Cant create extra one!");
        var handler = board.BoardScrollableAreaController.TimeLimitedTaskHandler
            ?? throw new CheatRefusedException("There is no time limited task controller exist in BoardTaskController!");
        handler.CreateNow();
    }

    [Cheat("Lays what the task with a clock wants among the won items")]
    public static void SpawnTimedTaskItems()
    {
        var task = Record.BoardTask.ActiveTasks.Find(task => task.BoardTaskType == BoardTaskType.TimeLimited)
            ?? throw new CheatRefusedException("There is no time limited task in board!");
        task.GetTakenItems().ForEach(BoardCheats.SpawnExactItem);
    }

    [Cheat("Forgets that today's task with a clock has been there", NeedsRestart = true)]
    public static void ForgetTimedTask()
    {
        Record.BoardTask.RemoveTask(BoardTaskType.TimeLimited);
        Record.BoardTask.TimeLimitedTaskEntity = new();
        EventBusRaiser.SaveBoard();
    }

    [Cheat("Shows how the story begins")]
    public static void ShowStory() => SpecialTaskPopup.Open(Story.GetSpecialTaskData(1)!, SpecialTaskPopupStep.Story);

    [Cheat("Puts the player before a chapter of the story, counted from 1; one behind the last ends it", NeedsRestart = true)]
    public static void SetStory(int chapter = 1)
    {
        if (chapter < 1 || chapter > Story.GetTotalSpecialTaskCount() + 1)
            throw new CheatRefusedException($"The story has {Story.GetTotalSpecialTaskCount()} chapters");
        Record.BoardTask.SpecialTaskEntity = new() { ActiveTaskID = chapter };
        Record.BoardTask.RemoveTask(BoardTaskType.Special);
        EventBusRaiser.SaveBoard();
    }

    internal static void FinishStory() => SetStory(Story.GetTotalSpecialTaskCount() + 1);

    [Cheat("Logs how the last task was generated")]
    public static void LogTaskNotebook() => LogManager.LogPanel(TaskDebugDataCollector.GetDebugSummary());

    [Cheat("Forgets how the open tasks were generated")]
    public static void ClearTaskNotebook() => TaskDebugDataCollector.ClearAll();

    [Cheat("Logs which item the helping chest would give now, and what it has reckoned before in this run")]
    public static void LogSupportChest()
    {
        if (CurrentGame.MainBoard.GetBoardItemData(SupportChest) is not BoardItemTaskSupportChest chest)
            throw new CheatRefusedException("There is no helping chest");
        if (TaskSupportChestHandler.Current is not { } handler)
            throw new CheatRefusedException("The helping chest is not in use");
        foreach (var earlier in handler.History.ToList())
            LogManager.LogPanel(earlier);
        handler.Calculate(chest);
    }
}

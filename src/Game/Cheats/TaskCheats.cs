/*
 * Opens, adds, removes and logs board tasks, so that a tester need not play up to them.
 * AddShortTask and AddTimedTask need the task strip of the main board and get it from TaskStrip,
 * which refuses the cheat on other screens. Commands that edit the save change Player.BoardTask
 * and then request a save. The story commands take their chapter count from StoryData.
 */
namespace RibbonRoom;

/// <summary>Adds tasks that the player would otherwise get later in the game.</summary>
public static class TaskCheats
{
    /// <summary>
    /// LogSupportChest looks this item up in its current chain version instead of using it
    /// directly.
    /// </summary>
    private static readonly ItemInfo TaskSupportChestItem = new(500, 1);

    private static PlayerSave Player => CurrentGame.Player ?? throw new CheatRefusedException("There is no player yet");

    private static StoryData StoryData => CurrentGame.MainBoardData.StoryData ?? throw new CheatRefusedException("There is no story");

    /// <summary>The task strip of the main board; throws if it is not on screen.</summary>
    private static TaskStripController TaskStrip
    {
        get
        {
            // Checked before the strip, so that an event board gets its own message. If no board
            // is shown, this check passes and the next one decides.
            if (CurrentGame.ShownBoard is { IsEventBoard: true })
                throw new CheatRefusedException("Currently, event board is active!");
            // A strip alone is not enough: while the home screen is selected, the board counts as
            // not on screen.
            if (CurrentGame.TaskStrip is not { } strip || CurrentGame.IsHomeScreenSelected)
                throw new CheatRefusedException("Camera controller, IsMeta variable is true, meaning that board is not active!");
            return strip;
        }
    }

    [Cheat("Opens a completed designed task again")]
    public static void ReopenTask(int taskNo)
    {
        Player.BoardTask.RemoveFromCompletedTasks(taskNo);
        EventRaiser.RequestPlayerDataSave();
    }

    [Cheat("Adds a short task that asks for items on the board")]
    public static void AddShortTask()
    {
        var tasks = TaskStrip.CustomerTaskController.ShortTasks;
        if (tasks.AreBlocked)
            throw new CheatRefusedException("Once a customer has been served, no such task comes until the game is started anew");
        tasks.AddTaskForItemsOnBoard(CurrentGame.Balance.BoardTasksConfig);
    }

    [Cheat("Starts today's timed task as soon as the game is idle")]
    public static void AddTimedTask()
    {
        // Read before the other checks, so that a board that is not on screen is refused first.
        var strip = TaskStrip;
        if (Player.BoardTask.HasActiveTaskOfType(BoardTaskType.TimeLimited))
            throw new CheatRefusedException("There is already 1 available time limited task that you can complete! Cant create extra one!");
        var handler = strip.TimeLimitedTaskHandler
            ?? throw new CheatRefusedException("There is no time limited task controller exist in BoardTaskController!");
        handler.CreateTaskForTester();
    }

    [Cheat("Adds the items for the timed task to the items above the board")]
    public static void SpawnTimedTaskItems()
    {
        // Looks in the save and not in the task strip, so this step works without the strip.
        var task = Player.BoardTask.ActiveTasks.Find(task => task.BoardTaskType == BoardTaskType.TimeLimited)
            ?? throw new CheatRefusedException("There is no time limited task in board!");
        task.GetRequiredItems().ForEach(BoardCheats.SpawnExactItem);
    }

    [Cheat("Allows another timed task today", NeedsRestart = true)]
    public static void ForgetTimedTask()
    {
        // Both parts have to go. If the active task stayed, AddTimedTask would still refuse to add
        // another, and the new entity drops what was remembered about the earlier one.
        Player.BoardTask.RemoveTask(BoardTaskType.TimeLimited);
        Player.BoardTask.TimeLimitedTaskEntity = new();
        EventRaiser.RequestPlayerDataSave();
    }

    /// <summary>
    /// Shows the first special task whatever chapter the player has reached, and changes no
    /// progress.
    /// </summary>
    [Cheat("Shows the start of the story")]
    public static void ShowStory() => SpecialTaskPopup.Open(StoryData.GetSpecialTaskData(1)!, SpecialTaskPopupPage.Story);

    [Cheat("Jumps to a special task of the story, counted from 1; a number after the last ends the story", NeedsRestart = true)]
    public static void SetStory(int chapter = 1)
    {
        // With 6 special tasks, 1 to 7 are accepted, and 7 stands for a story that has ended.
        if (chapter < 1 || chapter > StoryData.GetSpecialTaskCount() + 1)
            throw new CheatRefusedException($"The story has {StoryData.GetSpecialTaskCount()} chapters");
        // The new entity drops the rest of the special task progress. The open special task is
        // removed as well, since it belongs to the chapter the player was in before.
        Player.BoardTask.SpecialTaskEntity = new() { ActiveTaskID = chapter };
        Player.BoardTask.RemoveTask(BoardTaskType.Special);
        EventRaiser.RequestPlayerDataSave();
    }

    /// <summary>
    /// One more than the count is the highest number that SetStory accepts, so its range check
    /// passes even for a story without tasks.
    /// </summary>
    internal static void FinishAllSpecialTasks() => SetStory(StoryData.GetSpecialTaskCount() + 1);

    [Cheat("Logs how the last task was generated")]
    public static void LogTaskNotebook() => LogManager.LogDebugPanelMessage(TaskDebugReport.GetLastGenerationSummary());

    [Cheat("Deletes the log of how the open tasks were generated")]
    public static void ClearTaskNotebook() => TaskDebugRecorder.ClearRecords();

    [Cheat("Logs which item the task support chest would give now, and its earlier calculations since the start of the program")]
    public static void LogSupportChest()
    {
        // The pattern also fails on null, so a missing item and an item of another type are both
        // refused.
        if (CurrentGame.MainBoardData.GetItemInCurrentChainVersion(TaskSupportChestItem) is not TaskSupportChestBoardItem chest)
            throw new CheatRefusedException("There is no helping chest");
        if (TaskSupportChestHandler.Current is not { } handler)
            throw new CheatRefusedException("The helping chest is not in use");
        // The earlier lines are logged before the new pick, so that nothing the pick adds is taken
        // for an earlier one. The copy keeps the loop intact if the list changes while it is being
        // logged.
        foreach (var earlier in handler.LogLinesOfPickedItems.ToList())
            LogManager.LogDebugPanelMessage(earlier);
        handler.PickItemFromChest(chest);
    }
}

namespace RibbonRoom;

/// <summary>
/// Completes the tasks of a board and opens the next ones. These are designed tasks, until <see cref="GeneratedTaskHandler"/> replaces them
/// on the main board.
/// </summary>
public sealed class BoardTasks(ISavedBoard board, DesignedTaskData taskList, LevelData levelTable, BoardData boardData)
{
    private readonly DesignedTasks _designedTasks = new(board, taskList, levelTable, boardData);

    private SavedTasksEntity SavedTasks => board.Tasks;

    /// <summary>Adapts the saved tasks to the current content and config, and opens new ones if there is room.</summary>
    public void LoadTasks()
    {
        _designedTasks.UpdateActiveTasksFromDefinitions();
        _designedTasks.RemoveTasksRequiringUnknownItems();
        bool isMainBoard = board is PlayerSave;
        // After an update of the balance values, tasks are only added when the player's XP has been corrected.
        bool willTasksBePreparedAfterXpCorrection = isMainBoard && CurrentGame.IsXpCorrectionPending;
        if (willTasksBePreparedAfterXpCorrection)
            return;
        AddTasksUpToLimit();
        if (isMainBoard)
            FeaturesUsedByTasks.AddEventPoints(SavedTasks.ActiveTasks);
        FeaturesUsedByTasks.AddExtraItems(SavedTasks.ActiveTasks);
        InactiveFeatureItemReplacer.ReplaceItemsInBackground();
    }

    /// <summary>
    /// Opens the designed tasks that follow a completed one. Call this before <see cref="CompleteTask"/>, because the next tasks depend on
    /// the level that the player reaches with the rewards of this task.
    /// </summary>
    public void AddNextTasks(CustomerTask completedTask)
    {
        bool completesLevel = board.DoPointsCompleteLevel(completedTask.XP, levelTable);
        if (completesLevel)
            FindGeneratorThatCounts(completedTask)?.OnPlayerLevelCompleted(board.Level);
        AddTasksUpToLimit(completesLevel ? board.Level + 1 : board.Level, completedTask);
        if (completesLevel)
            EventBus<CustomerTaskEvents.PlayerOrEventLevelUpStarted>.Raise(new());
    }

    /// <summary>Saves a task as completed, generates the task that replaces it, and grants its rewards.</summary>
    public void CompleteTask(CustomerTask task)
    {
        SavedTasks.CompleteActiveTask(task.TaskNo, task.BoardTaskType);
        if (board is PlayerSave player && task.BoardTaskType == BoardTaskType.TimeLimited)
            player.ExpiryBackup?.RemoveCompletedTimeLimitedTask(SavedTasks.TimeLimitedTaskEntity);
        FindGeneratorThatCounts(task)?.OnTaskCompleted(task);
        board.GrantTaskRewards(task, boardData, levelTable);
    }

    /// <summary>
    /// Returns null for short, timed and sweeper tasks, which don't show how well the player does, and for the tasks of event boards.
    /// </summary>
    private GeneratedTaskHandler? FindGeneratorThatCounts(CustomerTask task) =>
        board is PlayerSave && task.CountsTowardsTaskLimit ? CurrentGame.GeneratedTasks : null;

    /// <inheritdoc cref="AddTasksUpToLimit(int, CustomerTask?)"/>
    public List<CustomerTask> AddTasksUpToLimit() => AddTasksUpToLimit(board.Level, completedTask: null);

    /// <summary>
    /// Opens designed tasks until the strip is full. If the player gets generated tasks instead, opens none, because
    /// <see cref="GeneratedTaskHandler"/> adds those.
    /// </summary>
    /// <returns>The new tasks.</returns>
    public List<CustomerTask> AddTasksUpToLimit(int newLevel, CustomerTask? completedTask)
    {
        int? levelOfDesignedTasks = board is PlayerSave player
            ? new TaskGenerationSwitch(player, taskList, levelTable).SwitchAndGetLevelOfDesignedTasks(newLevel, completedTask)
            : newLevel;
        return levelOfDesignedTasks is { } level ? _designedTasks.AddTasksForLevel(level, completedTask) : [];
    }
}

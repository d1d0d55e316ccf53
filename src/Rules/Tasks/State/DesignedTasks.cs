namespace RibbonRoom;

/// <summary>Opens the designed tasks of a board, and keeps the open tasks up to date with the content.</summary>
public sealed class DesignedTasks(ISavedBoard board, DesignedTaskData taskList, LevelData levelTable, BoardData boardData)
{
    private SavedTasksEntity SavedTasks => board.Tasks;

    /// <summary>Updates open designed and special tasks to their current definitions. If a definition no longer exists, the saved task stays.</summary>
    public void UpdateActiveTasksFromDefinitions()
    {
        var activeTasks = SavedTasks.ActiveTasks;
        foreach (var task in SavedTasks.LeftoverActiveTasks.Concat(SavedTasks.LeftoverDoubleTasks))
        {
            if (!activeTasks.Exists(task.IsSameTaskAs))
                activeTasks.Add(task);
        }
        for (int i = 0; i < activeTasks.Count; i++)
            activeTasks[i] = RecreateTaskIfDefinitionExists(activeTasks[i]);
    }

    /// <summary>
    /// Removes tasks that require an item that no longer exists, because they could never be completed. Generated tasks have no definition
    /// from which they could be updated.
    /// </summary>
    public void RemoveTasksRequiringUnknownItems()
    {
        int removedCount = SavedTasks.ActiveTasks.RemoveAll(RequiresUnknownItem);
        foreach (var batch in SavedTasks.PendingIntroBatches)
            removedCount += batch.Tasks?.RemoveAll(RequiresUnknownItem) ?? 0;
        if (removedCount > 0)
            LogManager.LogWarningAlways($"{removedCount} tasks were dropped: their items no longer exist");

        bool RequiresUnknownItem(CustomerTask task) =>
            task.BoardTaskType is BoardTaskType.GemIndex or BoardTaskType.Sweeper or BoardTaskType.Short
            && task.GetSavedGoals().Exists(goal => boardData.GetItemData(goal.ItemSet, goal.ItemLevel, skipWarning: true) == null);
    }

    /// <param name="level">The player's level, or the level in the event.</param>
    /// <param name="completedTask">A task that is still open in the save, but no longer takes a place.</param>
    public List<CustomerTask> AddTasksForLevel(int level, CustomerTask? completedTask)
    {
        var completedNumbers = SavedTasks.GetCompletedTaskNumbers();
        if (completedTask?.BoardTaskType == BoardTaskType.Default)
            completedNumbers.Add(completedTask.TaskNo);
        var openTasks = SavedTasks.GetActiveTasksExcept(completedTask);
        var newTasks = new List<CustomerTask>();
        int freePlaceCount = Math.Max(0, boardData.MaxActiveTaskCount - openTasks.Count(task => task.CountsTowardsTaskLimit));
        if (freePlaceCount == 0 || IsAboveFinalEventLevel(level))
            return newTasks;
        int lastCompletedNumber = completedNumbers.Count == 0 ? 0 : completedNumbers.Max();
        int loop = completedNumbers.Count == 0 ? 0 : taskList.GetTaskListRepetitionNumberOfNextTask(lastCompletedNumber);
        int levelIncrease = board is BoardWeekEntity ? 0 : taskList.GetIncreaseOfRequiredPlayerLevel(loop);
        var definitions = taskList.TaskList ?? [];
        var candidates = definitions
            .Select(definition => (Definition: definition, TaskNo: taskList.GetTaskNumberInTaskListRepetition(definition.TaskNo, loop)))
            .Where(candidate => candidate.TaskNo > 0 && !completedNumbers.Contains(candidate.TaskNo))
            .ToList();

        foreach (var (definition, taskNo) in candidates)
        {
            if (definition.LevelCondition + levelIncrease > level)
                continue;
            if (newTasks.Count == freePlaceCount || openTasks.Exists(task => task.PreCondition))
                break;
            bool isOpen = openTasks.Exists(task => task.TaskNo == taskNo && task.BoardTaskType != BoardTaskType.Special);
            if (!isOpen)
                Add(new CustomerTask(taskNo, definition, levelIncrease));
        }

        // If no task is open, opens the next task although the player has not reached its level yet. Without a task, the player would get
        // no XP and could never reach that level.
        if (!HasTaskInStripPlace() && candidates.Count > 0)
        {
            LogManager.LogWarning("!!!!!!!!! FillFromUpcomingTasks. This state will never happen. Active tasks empty !!!!!!!!!!!!");
            var (definition, taskNo) = candidates[0];
            Add(new CustomerTask(taskNo, definition, 0));
        }

        // If an event's task list ends before its last level is completed, opens the last tasks again. This can happen after a config
        // change.
        if (board is BoardWeekEntity && !HasTaskInStripPlace())
        {
            var reachedDefinitions = definitions.FindAll(definition => definition.LevelCondition <= level);
            foreach (var definition in reachedDefinitions.TakeLast(freePlaceCount))
                Add(new CustomerTask(lastCompletedNumber + newTasks.Count + 1, definition, 0));
        }
        return newTasks;

        bool HasTaskInStripPlace() => openTasks.Exists(task => task.CountsTowardsTaskLimit);

        void Add(CustomerTask task)
        {
            SavedTasks.ActiveTasks.Add(task);
            newTasks.Add(task);
            openTasks.Add(task);
            LogManager.Log($"ActiveTasks addition: {task.TaskNo}");
            FeaturesUsedByTasks.MarkRequiredItemsAsSeen(task);
        }
    }

    /// <summary>The player can be above the last level if a config change has shortened the level table.</summary>
    private bool IsAboveFinalEventLevel(int eventLevel) =>
        board is BoardWeekEntity boardWeek
        && (boardWeek.IsAllLevelsCompleted || eventLevel > Math.Max(boardWeek.Step, levelTable.CreateLevelsOfEventRun(boardWeek).Count));

    private CustomerTask RecreateTaskIfDefinitionExists(CustomerTask savedTask)
    {
        if (savedTask.BoardTaskType == BoardTaskType.Special)
        {
            var specialTask = boardData.StoryData?.GetSpecialTaskData(savedTask.SpecialTaskID);
            return specialTask == null ? savedTask : new CustomerTask(specialTask);
        }
        if (savedTask is { BoardTaskType: BoardTaskType.Default, IsStaticTask: false })
        {
            var definition = taskList.GetTaskDefinition(savedTask.TaskNo);
            return definition == null ? savedTask : new CustomerTask(savedTask.TaskNo, definition, loopLevelIncrease: 0);
        }
        return savedTask;
    }
}

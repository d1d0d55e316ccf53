/*
 * Keeps the open tasks in step with the designed task list, on the player's board and in events.
 * Initialize must run first, since it supplies the data that all other methods read. It refreshes
 * saved tasks, drops impossible ones and fills the free places. Later OpenNextTasks does the
 * filling whenever a task is completed, before GrantTaskRewards adds the XP. Both go through
 * FillFreeTaskPlaces, which ends in AddDesignedTasksUpToLevel where the designed list applies.
 */
namespace RibbonRoom;

public partial class BoardTaskEntity
{
    private BoardTaskData _boardTaskData = new();
    private LevelData _levelData = null!;
    private BoardData _boardData = null!;
    /// <summary>
    /// Null outside events. When it is set, it decides in the filling code that designed tasks are
    /// used and that the event's end is checked.
    /// </summary>
    private EventEntity? _eventEntity;

    [JsonIgnore]
    public LevelData LevelData => _levelData;

    public void Initialize(
        BoardTaskData boardTaskData,
        LevelData levelData,
        BoardData boardData,
        BoardEntity boardEntity,
        EventEntity? eventEntity
    )
    {
        _boardTaskData = boardTaskData;
        _levelData = levelData;
        _boardData = boardData;
        _eventEntity = eventEntity;
        // Definitions come first, then the removal of impossible tasks, so that the places those
        // held are free when the filling counts them.
        UpdateActiveTasksFromDefinitions();
        RemoveTasksWithMissingItems();
        // While the XP fix is pending, the player's level is not yet final, so neither the filling
        // nor the steps after it run here. Events are not held back by it.
        bool areTasksFilledAfterXpFix = eventEntity == null && MasterController.Instance is { IsRolloutXpFixPending: true };
        if (areTasksFilledAfterXpFix)
            return;
        if (eventEntity != null)
        {
            FillFreeTaskPlaces(boardEntity, eventEntity.Step, completedTask: null);
        }
        else
        {
            FillFreeTaskPlaces(boardEntity, boardEntity.User.Level, completedTask: null);
            TaskServices.AddEventPoints(ActiveTasks);
        }
        // Runs after the filling, so that newly opened tasks get their extra items as well.
        TaskServices.AddExtraItems(ActiveTasks);
        FeatureItemReplacer.ConvertAllRewardsAndImages();
    }

    /// <summary>
    /// A provider that is set takes precedence, even if it returns null; the shared handler is used
    /// only without one.
    /// </summary>
    public GeneratedTaskHandler? GetGeneratedTaskHandler() =>
        GeneratedTaskHandlerProvider != null ? GeneratedTaskHandlerProvider() : TaskServices.GeneratedTaskHandler;

    /// <summary>
    /// More open tasks than the limit allows, for instance 7 with a limit of 6, give 0 and not a
    /// negative number.
    /// </summary>
    public int GetFreeStripPlaceCount(List<BoardTaskItem> activeTasks) =>
        Math.Max(0, _boardData.MaxActiveTaskCount - activeTasks.Count(task => task.UsesStripPlace));

    public List<int> GetCompletableTaskNumbers(BoardEntity boardEntity) =>
        [.. ActiveTasks.Where(task => task.CanBeCompleted(boardEntity)).Select(task => task.TaskNo)];

    /// <summary>
    /// Reaching the requirement exactly is enough: 85 XP plus a task of 15 completes a level of
    /// 100. Without data for the level the answer is false.
    /// </summary>
    public bool CompletesPlayerLevel(BoardTaskItem task, BoardEntity boardEntity) =>
        _levelData.GetCurrentLevelData(boardEntity.User) is { } level && boardEntity.User.LevelXP + task.XP >= level.TotalXP;

    public bool CompletesEventLevel(BoardTaskItem task, EventEntity eventEntity) =>
        _levelData.GetCurrentLevelData(eventEntity) is { } level && eventEntity.Progress + task.XP >= level.TotalXP;

    /// <summary>
    /// Opens the tasks that follow a completed one. Called before the task is saved as completed and its rewards are granted.
    /// </summary>
    public void OpenNextTasks(BoardTaskItem completedTask, BoardEntity boardEntity, EventEntity? eventEntity)
    {
        // Must be worked out before the rewards are granted. Afterwards the task's XP would be
        // counted twice.
        bool levelsUp =
            eventEntity != null ? CompletesEventLevel(completedTask, eventEntity) : CompletesPlayerLevel(completedTask, boardEntity);
        int level = eventEntity?.Step ?? boardEntity.User.Level;
        // On a level-up the tasks are filled for the level about to be reached, so its first tasks
        // are there although the player's level has not changed yet.
        FillFreeTaskPlaces(boardEntity, levelsUp ? level + 1 : level, completedTask);
        if (levelsUp)
            EventBus<TaskEvents.LevelUpStarted>.Raise(new());
    }

    /// <summary>Grants the rewards of a task. Returns true if the player has reached a new level.</summary>
    public bool GrantTaskRewards(BoardData boardData, BoardEntity boardEntity, EventEntity? eventEntity, BoardTaskItem completedTask) =>
        eventEntity?.GrantTaskRewards(boardData, completedTask, _levelData) ?? boardEntity.User.GrantTaskRewards(completedTask);

    public List<BoardTaskItem> AddDesignedTasks(BoardEntity boardEntity, BoardTaskItem? completedTask) =>
        AddDesignedTasksUpToLevel(boardEntity.User.Level, completedTask);

    // Updates open designed and special tasks to their current definitions. If a definition no longer exists, the saved task stays.
    private void UpdateActiveTasksFromDefinitions()
    {
        // Saved leftovers join the active tasks first, so they are updated too. A task that is
        // already active is not added again.
        foreach (var task in LeftoverActiveTasks.Concat(LeftoverDoubleTasks))
        {
            if (!ActiveTasks.Exists(task.IsSameTaskAs))
                ActiveTasks.Add(task);
        }
        for (int i = 0; i < ActiveTasks.Count; i++)
            ActiveTasks[i] = CreateFromDefinition(ActiveTasks[i]) ?? ActiveTasks[i];
    }

    private BoardTaskItem? CreateFromDefinition(BoardTaskItem savedTask)
    {
        if (savedTask.BoardTaskType == BoardTaskType.Special)
        {
            var specialTask = _boardData.StoryData?.GetSpecialTaskData(savedTask.SpecialTaskID);
            return specialTask == null ? null : new BoardTaskItem(specialTask);
        }
        // Static tasks and generated ones are not looked up here; null makes the caller keep them
        // as they were saved.
        if (savedTask is { BoardTaskType: BoardTaskType.Default, IsStaticTask: false })
        {
            var definition = _boardTaskData.GetTaskDefinition(savedTask.TaskNo);
            return definition == null ? null : new BoardTaskItem(savedTask.TaskNo, definition, loopLevelIncrease: 0);
        }
        return null;
    }

    // Generated tasks have no definition. If an item that they require no longer exists, they could never be completed.
    private void RemoveTasksWithMissingItems()
    {
        int removedCount = ActiveTasks.RemoveAll(RequiresUnknownItem);
        // Tasks waiting in intro batches are checked too, or an impossible one would appear later.
        // A batch without a task list counts as zero.
        foreach (var batch in PendingIntroBatches)
            removedCount += batch.Tasks?.RemoveAll(RequiresUnknownItem) ?? 0;
        if (removedCount > 0)
            LogManager.LogWarningAlways($"{removedCount} tasks were dropped: their items no longer exist");

        // One missing item among the goals is enough to drop the task. Other types are left alone.
        bool RequiresUnknownItem(BoardTaskItem task) =>
            task.BoardTaskType is BoardTaskType.GemIndex or BoardTaskType.Sweeper or BoardTaskType.Short
            && task.GetSavedGoals().Exists(goal => _boardData.GetExactItemData(goal.ItemSet, goal.ItemLevel, skipWarning: true) == null);
    }

    /// <summary>
    /// The completed task is still in ActiveTasks while its successors are opened, and would
    /// otherwise hold its place. The result is a new list, so the caller can add to it without
    /// changing ActiveTasks.
    /// </summary>
    private List<BoardTaskItem> GetActiveTasksExcept(BoardTaskItem? completedTask) =>
        ActiveTasks.FindAll(task => completedTask == null || !task.IsSameTaskAs(completedTask));

    /// <summary>
    /// True if no more tasks open, because all levels of the event are completed. The level table may have become shorter than the player's
    /// level in the event.
    /// </summary>
    private bool IsPastLastLevel(int level)
    {
        if (_eventEntity == null)
            return false;
        // The larger number wins. With a player at level 8 and a table cut to 5 levels, level 8
        // still counts as open and level 9 is past the end.
        int lastLevel = Math.Max(_eventEntity.Step, _levelData.LevelItems.Count);
        return _eventEntity.IsAllLevelsCompleted || level > lastLevel;
    }

    private List<BoardTaskItem> AddDesignedTasksUpToLevel(int level, BoardTaskItem? completedTask)
    {
        var completedNumbers = GetCompletedTaskNumbers();
        // The task is not yet recorded as completed at this point, so its number is added here.
        // Otherwise it would be a candidate again.
        if (completedTask?.BoardTaskType == BoardTaskType.Default)
            completedNumbers.Add(completedTask.TaskNo);
        var openTasks = GetActiveTasksExcept(completedTask);
        var newTasks = new List<BoardTaskItem>();
        int freePlaceCount = GetFreeStripPlaceCount(openTasks);
        if (freePlaceCount == 0 || IsPastLastLevel(level))
            return newTasks;
        // The highest completed number decides which loop through the list the player is in; with
        // none completed it is the first loop, number 0.
        int lastCompletedNumber = completedNumbers.Count == 0 ? 0 : completedNumbers.Max();
        int loop = completedNumbers.Count == 0 ? 0 : _boardTaskData.GetLoopNumberAfterTask(lastCompletedNumber);
        int levelIncrease = _boardTaskData.GetLoopLevelOffset(loop);
        var definitions = _boardTaskData.TaskList ?? [];
        // Renumbers each definition for the current loop and leaves out those without a positive
        // number and those already completed. The order of the list is kept, so earlier tasks open
        // first.
        var candidates = definitions
            .Select(definition => (Definition: definition, TaskNo: _boardTaskData.GetTaskNoInLoop(definition.TaskNo, loop)))
            .Where(candidate => candidate.TaskNo > 0 && !completedNumbers.Contains(candidate.TaskNo))
            .ToList();

        foreach (var (definition, taskNo) in candidates)
        {
            // Skips just this task, since a later one may need a lower level. With a condition of
            // 3 and an increase of 20, the task opens at level 23.
            if (definition.LevelCondition + levelIncrease > level)
                continue;
            // An open task with PreCondition holds back all that follow. Tasks added in this loop
            // count too, because Add also puts them into openTasks.
            if (newTasks.Count == freePlaceCount || openTasks.Exists(task => task.PreCondition))
                break;
            // An open task uses up no new place. Special tasks are left out of the comparison, so
            // an equal number on one does not block a designed task.
            bool isOpen = openTasks.Exists(task => task.TaskNo == taskNo && task.BoardTaskType != BoardTaskType.Special);
            if (!isOpen)
                Add(new BoardTaskItem(taskNo, definition, levelIncrease));
        }

        // Without an open task the player gets no XP, and could never reach the level of the next task.
        if (!HasTaskInStripPlace() && candidates.Count > 0)
        {
            LogManager.LogWarning("!!!!!!!!! FillFromUpcomingTasks. This state will never happen. Active tasks empty !!!!!!!!!!!!");
            // The first candidate is taken whatever level it requires.
            var (definition, taskNo) = candidates[0];
            Add(new BoardTaskItem(taskNo, definition, 0));
        }

        // After a config change, an event's task list may end before its last level is completed. Then the last tasks open again.
        if (_eventEntity != null && !HasTaskInStripPlace())
        {
            var reachedDefinitions = definitions.FindAll(definition => definition.LevelCondition <= level);
            // Each task gets a number above the last completed one, so it does not count as done.
            // After number 40, with three free places and nothing added yet, the numbers are 41,
            // 42 and 43, as each Add lengthens newTasks.
            foreach (var definition in reachedDefinitions.TakeLast(freePlaceCount))
                Add(new BoardTaskItem(lastCompletedNumber + newTasks.Count + 1, definition, 0));
        }
        return newTasks;

        bool HasTaskInStripPlace() => openTasks.Exists(task => task.UsesStripPlace);

        // All three lists must grow together: ActiveTasks is the lasting state, newTasks is the
        // result and the count of used places, and openTasks feeds the checks for later
        // candidates.
        void Add(BoardTaskItem task)
        {
            ActiveTasks.Add(task);
            newTasks.Add(task);
            openTasks.Add(task);
            LogManager.Log($"ActiveTasks addition: {task.TaskNo}");
            TaskServices.MarkGoalsAsSeen(task);
        }
    }
}

namespace RibbonRoom;

public partial class SavedTasksEntity
{
    private DesignedTaskData _designedTasks = new();
    private LevelData _levelTable = null!;
    private BoardData _boardData = null!;
    private BoardWeekEntity? _boardWeekEntity;

    [JsonIgnore]
    public LevelData LevelTable => _levelTable;

    public void Initialize(
        DesignedTaskData designedTasks,
        LevelData levelTable,
        BoardData boardData,
        PlayerSave playerSave,
        BoardWeekEntity? boardWeekEntity
    )
    {
        _designedTasks = designedTasks;
        _levelTable = levelTable;
        _boardData = boardData;
        _boardWeekEntity = boardWeekEntity;
        UpdateActiveTasksFromDefinitions();
        RemoveTasksRequiringUnknownItems();
        bool isMainBoard = boardWeekEntity == null;
        // After an update of the balance values, tasks are only added when the player's XP has been corrected.
        bool willTasksBePreparedAfterXpCorrection = isMainBoard && CurrentGame.IsXpCorrectionPending;
        if (willTasksBePreparedAfterXpCorrection)
            return;
        int levelOnBoard = boardWeekEntity?.Step ?? playerSave.User.Level;
        AddTasksUpToLimit(playerSave, levelOnBoard, completedTask: null);
        if (isMainBoard)
            FeaturesUsedByTasks.AddEventPoints(ActiveTasks);
        FeaturesUsedByTasks.AddExtraItems(ActiveTasks);
        InactiveFeatureItemReplacer.ReplaceItemsInBackground();
    }

    public GeneratedTaskHandler? GetGeneratedTaskHandler() =>
        GeneratedTaskHandlerProvider != null ? GeneratedTaskHandlerProvider() : FeaturesUsedByTasks.GeneratedTaskHandler;

    public int CountFreePlacesForTasks(List<CustomerTask> activeTasks) =>
        Math.Max(0, _boardData.MaxActiveTaskCount - activeTasks.Count(task => task.CountsTowardsTaskLimit));

    public List<int> GetCompletableTaskNumbers(PlayerSave playerSave) =>
        [.. ActiveTasks.Where(task => task.CanBeCompleted(playerSave)).Select(task => task.TaskNo)];

    /// <summary>
    /// Opens the tasks that follow a completed one. Called before the task is saved as completed and its rewards are granted.
    /// </summary>
    public void AddNextTasks(CustomerTask completedTask, PlayerSave playerSave, BoardWeekEntity? boardWeekEntity)
    {
        bool levelsUp =
            boardWeekEntity != null
                ? DoesTaskCompleteEventLevel(completedTask, boardWeekEntity)
                : DoesTaskCompletePlayerLevel(completedTask, playerSave);
        int level = boardWeekEntity?.Step ?? playerSave.User.Level;
        AddTasksUpToLimit(playerSave, levelsUp ? level + 1 : level, completedTask);
        if (levelsUp)
            EventBus<CustomerTaskEvents.PlayerOrEventLevelUpStarted>.Raise(new());
    }

    // Updates open designed and special tasks to their current definitions. If a definition no longer exists, the saved task stays.
    private void UpdateActiveTasksFromDefinitions()
    {
        foreach (var task in LeftoverActiveTasks.Concat(LeftoverDoubleTasks))
        {
            if (!ActiveTasks.Exists(task.IsSameTaskAs))
                ActiveTasks.Add(task);
        }
        for (int i = 0; i < ActiveTasks.Count; i++)
            ActiveTasks[i] = RecreateTaskIfDefinitionExists(ActiveTasks[i]);
    }

    private CustomerTask RecreateTaskIfDefinitionExists(CustomerTask savedTask)
    {
        if (savedTask.BoardTaskType == BoardTaskType.Special)
        {
            var specialTask = _boardData.StoryData?.GetSpecialTaskData(savedTask.SpecialTaskID);
            return specialTask == null ? savedTask : new CustomerTask(specialTask);
        }
        if (savedTask is { BoardTaskType: BoardTaskType.Default, IsStaticTask: false })
        {
            var definition = _designedTasks.GetTaskDefinition(savedTask.TaskNo);
            return definition == null ? savedTask : new CustomerTask(savedTask.TaskNo, definition, loopLevelIncrease: 0);
        }
        return savedTask;
    }

    // Removes tasks that require an item that no longer exists, because they could never be completed. Generated tasks have no definition
    // from which they could be updated.
    private void RemoveTasksRequiringUnknownItems()
    {
        int removedCount = ActiveTasks.RemoveAll(RequiresUnknownItem);
        foreach (var batch in PendingIntroBatches)
            removedCount += batch.Tasks?.RemoveAll(RequiresUnknownItem) ?? 0;
        if (removedCount > 0)
            LogManager.LogWarningAlways($"{removedCount} tasks were dropped: their items no longer exist");

        bool RequiresUnknownItem(CustomerTask task) =>
            task.BoardTaskType is BoardTaskType.GemIndex or BoardTaskType.Sweeper or BoardTaskType.Short
            && task.GetSavedGoals().Exists(goal => _boardData.GetItemData(goal.ItemSet, goal.ItemLevel, skipWarning: true) == null);
    }

    /// <summary>The player can be above the last level if a config change has shortened the level table.</summary>
    private bool IsAboveFinalEventLevel(int eventLevel)
    {
        if (_boardWeekEntity == null)
            return false;
        int lastLevel = Math.Max(_boardWeekEntity.Step, _levelTable.LevelItems.Count);
        return _boardWeekEntity.IsAllLevelsCompleted || eventLevel > lastLevel;
    }

    private List<CustomerTask> AddDesignedTasksForLevel(int level, CustomerTask? completedTask)
    {
        var completedNumbers = GetCompletedTaskNumbers();
        if (completedTask?.BoardTaskType == BoardTaskType.Default)
            completedNumbers.Add(completedTask.TaskNo);
        var openTasks = GetActiveTasksExcept(completedTask);
        var newTasks = new List<CustomerTask>();
        int freePlaceCount = CountFreePlacesForTasks(openTasks);
        if (freePlaceCount == 0 || IsAboveFinalEventLevel(level))
            return newTasks;
        int lastCompletedNumber = completedNumbers.Count == 0 ? 0 : completedNumbers.Max();
        int loop = completedNumbers.Count == 0 ? 0 : _designedTasks.GetTaskListRepetitionNumberOfNextTask(lastCompletedNumber);
        int levelIncrease = _boardWeekEntity == null ? _designedTasks.GetIncreaseOfRequiredPlayerLevel(loop) : 0;
        var definitions = _designedTasks.TaskList ?? [];
        var candidates = definitions
            .Select(definition =>
                (Definition: definition, TaskNo: _designedTasks.GetTaskNumberInTaskListRepetition(definition.TaskNo, loop))
            )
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
        if (_boardWeekEntity != null && !HasTaskInStripPlace())
        {
            var reachedDefinitions = definitions.FindAll(definition => definition.LevelCondition <= level);
            foreach (var definition in reachedDefinitions.TakeLast(freePlaceCount))
                Add(new CustomerTask(lastCompletedNumber + newTasks.Count + 1, definition, 0));
        }
        return newTasks;

        bool HasTaskInStripPlace() => openTasks.Exists(task => task.CountsTowardsTaskLimit);

        void Add(CustomerTask task)
        {
            ActiveTasks.Add(task);
            newTasks.Add(task);
            openTasks.Add(task);
            LogManager.Log($"ActiveTasks addition: {task.TaskNo}");
            FeaturesUsedByTasks.MarkRequiredItemsAsSeen(task);
        }
    }
}

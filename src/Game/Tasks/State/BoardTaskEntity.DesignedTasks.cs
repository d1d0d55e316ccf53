namespace RibbonRoom;

public partial class BoardTaskEntity
{
    private BoardTaskData _boardTaskData = new();
    private LevelData _levelData = null!;
    private BoardData _boardData = null!;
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
        (_boardTaskData, _levelData, _boardData, _eventEntity) = (boardTaskData, levelData, boardData, eventEntity);
        UpdateActiveTasksFromDefinitions();
        RemoveTasksWithMissingItems();
        if (eventEntity != null)
        {
            FillFreeTaskPlaces(boardEntity, eventEntity.Step, completedTask: null);
        }
        else
        {
            if (MasterController.Instance is { IsRolloutXpFixPending: true })
                return;
            FillFreeTaskPlaces(boardEntity, boardEntity.User.Level, completedTask: null);
            TaskServices.AddEventPoints(ActiveTasks);
        }
        TaskServices.AddExtraItems(ActiveTasks);
        FeatureItemReplacer.ConvertAllRewardsAndImages();
    }

    public GeneratedTaskHandler? GetGeneratedTaskHandler() =>
        GeneratedTaskHandlerProvider != null ? GeneratedTaskHandlerProvider() : TaskServices.GeneratedTaskHandler;

    public int GetFreeStripPlaceCount(List<BoardTaskItem> activeTasks) =>
        Math.Max(0, _boardData.MaxActiveTaskCount - activeTasks.Count(task => task.UsesStripPlace));

    public List<int> GetCompletableTaskNumbers(BoardEntity boardEntity) =>
        [.. ActiveTasks.Where(task => task.CanBeCompleted(boardEntity)).Select(task => task.TaskNo)];

    public bool CompletesPlayerLevel(BoardTaskItem task, BoardEntity boardEntity) =>
        _levelData.GetCurrentLevelData(boardEntity.User) is { } level && boardEntity.User.LevelXP + task.XP >= level.TotalXP;

    public bool CompletesEventLevel(BoardTaskItem task, EventEntity eventEntity) =>
        _levelData.GetCurrentLevelData(eventEntity) is { } level && eventEntity.Progress + task.XP >= level.TotalXP;

    /// <summary>Opens the tasks that follow a completed one. Called before the task is recorded and paid.</summary>
    public void OpenNextTasks(BoardTaskItem completedTask, BoardEntity boardEntity, EventEntity? eventEntity)
    {
        bool levelsUp =
            eventEntity != null ? CompletesEventLevel(completedTask, eventEntity) : CompletesPlayerLevel(completedTask, boardEntity);
        int level = eventEntity?.Step ?? boardEntity.User.Level;
        FillFreeTaskPlaces(boardEntity, levelsUp ? level + 1 : level, completedTask);
        if (levelsUp)
            EventBus<TaskEvents.LevelUpStarted>.Raise(new());
    }

    /// <summary>Pays a task. True when that completed the level.</summary>
    public bool GrantTaskRewards(BoardData boardData, BoardEntity boardEntity, EventEntity? eventEntity, BoardTaskItem completedTask) =>
        eventEntity?.GrantTaskRewards(boardData, completedTask, _levelData) ?? boardEntity.User.GrantTaskRewards(completedTask);

    public List<BoardTaskItem> AddDesignedTasks(BoardEntity boardEntity, BoardTaskItem? completedTask) =>
        AddDesignedTasksUpToLevel(boardEntity.User.Level, completedTask);

    // Open designed and story tasks always show what is authored today; one whose definition is gone keeps what was saved.
    private void UpdateActiveTasksFromDefinitions()
    {
        foreach (var task in LeftoverActiveTasks.Concat(LeftoverDoubleTasks))
        {
            if (!ActiveTasks.Exists(task.IsSameTask))
                ActiveTasks.Add(task);
        }
        for (int i = 0; i < ActiveTasks.Count; i++)
        {
            var task = ActiveTasks[i];
            if (task.BoardTaskType == BoardTaskType.Special && _boardData.StoryData?.GetSpecialTaskData(task.SpecialTaskID) is { } chapter)
                ActiveTasks[i] = new BoardTaskItem(chapter);
            else if (
                task is { BoardTaskType: BoardTaskType.Default, IsStaticTask: false }
                && _boardTaskData.GetTaskDefinition(task.TaskNo) is { } source
            )
                ActiveTasks[i] = new BoardTaskItem(task.TaskNo, source, 0);
        }
    }

    // A generated task knows only what was saved. Once an item it asks for is gone, nobody can deliver it.
    private void RemoveTasksWithMissingItems()
    {
        int dropped = ActiveTasks.RemoveAll(AsksForLostItem);
        foreach (var batch in PendingIntroBatches)
            dropped += batch.Tasks?.RemoveAll(AsksForLostItem) ?? 0;
        if (dropped > 0)
            LogManager.LogWarningAlways($"{dropped} tasks were dropped: their items no longer exist");

        bool AsksForLostItem(BoardTaskItem task) =>
            task.BoardTaskType is BoardTaskType.GemIndex or BoardTaskType.Sweeper or BoardTaskType.Short
            && task.GetSavedGoals().Exists(goal => _boardData.GetExactItemData(goal.ItemSet, goal.ItemLevel, skipWarning: true) == null);
    }

    private List<BoardTaskItem> GetActiveTasksExcept(BoardTaskItem? completedTask) =>
        ActiveTasks.FindAll(task => completedTask == null || !task.IsSameTask(completedTask));

    /// <summary>Nobody comes once an event is won. Under other numbers its table may end before the level that she is in.</summary>
    private bool IsPastLastLevel(int level) =>
        _eventEntity is { } turn && (turn.IsAllLevelsCompleted || level > Math.Max(turn.Step, _levelData.LevelItems.Count));

    private List<BoardTaskItem> AddDesignedTasksUpToLevel(int level, BoardTaskItem? completedTask)
    {
        var completed = GetCompletedTaskNumbers();
        if (completedTask?.BoardTaskType == BoardTaskType.Default)
            completed.Add(completedTask.TaskNo);
        var working = GetActiveTasksExcept(completedTask);
        var found = new List<BoardTaskItem>();
        int freeCells = GetFreeStripPlaceCount(working);
        if (freeCells == 0 || IsPastLastLevel(level))
            return found;
        int loop = completed.Count == 0 ? 0 : _boardTaskData.GetLoopAfterTask(completed.Max());
        int increase = _boardTaskData.GetLoopLevelOffset(loop);
        var candidates = (_boardTaskData.TaskList ?? [])
            .Select(source => (Source: source, TaskNo: _boardTaskData.GetTaskNoInLoop(source.TaskNo, loop)))
            .Where(candidate => candidate.TaskNo > 0 && !completed.Contains(candidate.TaskNo));

        foreach (var (source, taskNo) in candidates.Where(candidate => candidate.Source.LevelCondition + increase <= level))
        {
            if (found.Count == freeCells || working.Exists(task => task.PreCondition))
                break;
            if (!working.Exists(task => task.TaskNo == taskNo && task.BoardTaskType != BoardTaskType.Special))
                Add(new BoardTaskItem(taskNo, source, increase));
        }

        // Without a task there is no XP, and so no way to the level that the next task waits for.
        if (!working.Exists(task => task.UsesStripPlace) && candidates.FirstOrDefault() is { Source: not null } first)
        {
            LogManager.LogWarning("!!!!!!!!! FillFromUpcomingTasks. This state will never happen. Active tasks empty !!!!!!!!!!!!");
            Add(new BoardTaskItem(first.TaskNo, first.Source, 0));
        }

        // An event's list ends, and under other numbers that may be before its last level is full: the last customers come again.
        if (_eventEntity != null && !working.Exists(task => task.UsesStripPlace))
        {
            foreach (var source in (_boardTaskData.TaskList ?? []).Where(source => source.LevelCondition <= level).TakeLast(freeCells))
                Add(new BoardTaskItem(completed.Append(0).Max() + found.Count + 1, source, 0));
        }
        return found;

        void Add(BoardTaskItem task)
        {
            ActiveTasks.Add(task);
            found.Add(task);
            working.Add(task);
            LogManager.Log($"ActiveTasks addition: {task.TaskNo}");
            TaskServices.MarkGoalsAsSeen(task);
        }
    }
}

namespace RibbonRoom;

/// <summary>
/// Fills the main board's slots with generated tasks. A slot contains a task, has a cooldown, or is free. A backup task fills a free slot
/// without a cooldown.
/// </summary>
public partial class GeneratedTaskHandler
{
    private const int DefaultMaxBackupTaskCount = 10;

    private readonly DynamicBoardTaskConfig? _config;
    private BoardTaskController? _boardTaskController;
    private BoardController? _boardController;
    private TaskGenerationLevelModel? _levelConfig;
    private TaskTierConfig? _tierConfig;
    private TaskContentGenerator? _taskContentGenerator;
    private GlickoRatingHandler? _glickoRatingHandler;

    public GeneratedTaskHandler(DynamicBoardTaskConfig? config)
    {
        _config = config;
        if (_config == null)
            return;
        EventBus<ReportEvents.BoardTaskConfigLoaded>.Raise(
            new(
                _config.IsDefault,
                _config.ControlVersion,
                _config.DynamicTaskInitialLevel,
                _config.BoardSweepTriggerSurplus,
                _config.SweeperTaskRequestCount,
                _config.EnergyGemIndex,
                _config.GlobalResetTasksVersion,
                _config.GlobalResetCountdownVersion
            )
        );
    }

    public DynamicBoardTaskConfig? Config => _config;

    public virtual int FirstLevelWithGeneratedTasks => _config?.DynamicTaskInitialLevel ?? 0;

    public virtual bool AreGeneratedTasksEnabled => _config is { Enabled: true };

    public TaskGenerationLevelModel? CurrentLevelConfig => _levelConfig;

    public TaskTierConfig? CurrentTierConfig => _tierConfig;

    public int TotalSlotCount
    {
        get
        {
            var models = _tierConfig?.TaskTypes;
            if (models == null)
                return 0;
            int total = 0;
            foreach (var model in models)
                total += model.SlotCount;
            return total;
        }
    }

    private static long CurrentTimeMs => DateUtils.GetCurrentUnixMilliseconds();

    private BoardTaskEntity? TaskState => _boardController.IsAlive() ? _boardController.BoardEntity?.BoardTask : null;

    private UserEntity User => _boardController!.BoardEntity.User;

    private int MaxBackupTaskCount => _tierConfig?.BackupTaskCount ?? DefaultMaxBackupTaskCount;

    public bool AreXpRewardSettingsActive() => TaskState is { DynamicTaskEnabled: true } or { LevelStartConfigEnabled: true };

    public GlickoRatingHandler? GetGlickoRatingHandler() => _glickoRatingHandler;

    public void OnNewDay() => CurrentGame.Player!.BoardTask.DailyShortTaskCount = 0;

    public TaskSlotModel? FindSlotModel(BoardTaskDifficultyType type)
    {
        var models = _tierConfig?.TaskTypes;
        if (models == null)
            return null;
        foreach (var model in models)
        {
            if (model.DifficultyType == type)
                return model;
        }
        return null;
    }

    private static int CountTasksInSlots(List<BoardTaskItem> tasks)
    {
        int count = 0;
        foreach (var task in tasks)
            count += task.UsesTaskSlot ? 1 : 0;
        return count;
    }

    private static int CountSlotCooldowns(BoardTaskEntity entity, BoardTaskDifficultyType difficulty) =>
        entity.SlotCooldowns.Count(cooldown => cooldown.Difficulty == difficulty);

    private void AddActiveTask(BoardTaskEntity entity, BoardTaskItem task)
    {
        entity.ActiveTasks.Add(task);
        TaskServices.MarkGoalsAsSeen(task);
        EventBusRaiser.SaveBoard();
        if (_boardTaskController.IsAlive())
            _boardTaskController.ShowNewCustomers();
    }
}

namespace RibbonRoom;

/// <summary>
/// Fills the main board's slots with generated tasks. When a task is completed, its slot stays empty for a while (a cooldown).
/// </summary>
public partial class GeneratedTaskHandler
{
    private readonly GeneratedTaskConfig? _config;
    private readonly ISkillRatingService? _skillRatingService;
    private ITaskCustomers? _customers;
    private ITaskBoard? _board;
    private TaskGenerationLevelConfig? _taskConfigOfPlayerLevel;
    private TaskTierConfig? _taskConfigOfSkillRatingTier;
    private TaskGenerator? _taskGenerator;
    private SkillRatingHandler? _skillRatingHandler;

    /// <param name="config">Null if no tasks are generated.</param>
    /// <param name="skillRatingService">Null if the player's skill is not rated.</param>
    public GeneratedTaskHandler(GeneratedTaskConfig? config, ISkillRatingService? skillRatingService = null)
    {
        _config = config;
        _skillRatingService = skillRatingService;
        if (_config == null)
            return;
        EventBus<AnalyticsEvents.GeneratedTaskConfigLoaded>.Raise(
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

    public GeneratedTaskConfig? TaskGenerationConfig => _config;

    public virtual int FirstLevelWithGeneratedTasks => _config?.DynamicTaskInitialLevel ?? 0;

    public virtual bool AreGeneratedTasksEnabled => _config is { Enabled: true };

    public TaskGenerationLevelConfig? TaskConfigOfPlayerLevel => _taskConfigOfPlayerLevel;

    public TaskTierConfig? TaskConfigOfSkillRatingTier => _taskConfigOfSkillRatingTier;

    private static long CurrentUnixMs => DateUtils.GetCurrentUnixMilliseconds();

    private SavedTasksEntity? SavedTasks => _board is { IsDestroyed: false } ? _board.PlayerSave?.BoardTask : null;

    private UserEntity User => _board!.PlayerSave.User;

    public bool UsesXpRewardSettings() => SavedTasks is { DynamicTaskEnabled: true } or { LevelStartConfigEnabled: true };

    public SkillRatingHandler? GetSkillRatingHandler() => _skillRatingHandler;

    public void OnNewDay() => CurrentGame.Player!.BoardTask.DailyShortTaskCount = 0;

    private void AddActiveTask(SavedTasksEntity entity, CustomerTask task)
    {
        entity.ActiveTasks.Add(task);
        FeaturesUsedByTasks.MarkRequiredItemsAsSeen(task);
        EventRaiser.RequestPlayerDataSave();
        if (_customers is { IsDestroyed: false })
            _customers.ShowNewCustomers();
    }
}

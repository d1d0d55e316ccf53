/*
 * Holds the configuration, the controllers and the saved state that the slot, completion and
 * sweeper code share. The constructor keeps the configuration and announces it, while the board is
 * attached later. Code that changes tasks first checks the saved entity for null, and new tasks go
 * through AddActiveTask, which saves and displays them.
 */
namespace RibbonRoom;

/// <summary>
/// Fills the main board's slots with generated tasks. When a task is completed, its slot stays empty for a while (a cooldown).
/// </summary>
public partial class GeneratedTaskHandler
{
    private readonly GeneratedTaskConfig? _config;
    private CustomerTaskController? _customerTaskController;
    private BoardController? _boardController;
    private TaskGenerationLevelConfig? _taskConfigOfPlayerLevel;
    private TaskTierConfig? _taskConfigOfSkillRatingTier;
    private TaskGenerator? _taskGenerator;
    private SkillRatingHandler? _skillRatingHandler;

    public GeneratedTaskHandler(GeneratedTaskConfig? config)
    {
        _config = config;
        // Without a configuration nothing is announced, and the properties below answer with level
        // 0 and disabled tasks.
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

    /// <summary>
    /// Null while no live board is attached, which callers use as their signal to do nothing.
    /// </summary>
    private SavedTasksEntity? SavedTasks => _boardController.IsAlive() ? _boardController.PlayerSave?.BoardTask : null;

    /// <summary>
    /// Unlike SavedTasks, this requires an attached board.
    /// </summary>
    private UserEntity User => _boardController!.PlayerSave.User;

    /// <summary>
    /// Either flag is enough. Without saved tasks neither pattern matches, and the result is false.
    /// </summary>
    public bool UsesXpRewardSettings() => SavedTasks is { DynamicTaskEnabled: true } or { LevelStartConfigEnabled: true };

    public SkillRatingHandler? GetSkillRatingHandler() => _skillRatingHandler;

    /// <summary>
    /// Goes through the current player and not the board, so it works without an attached board.
    /// </summary>
    public void OnNewDay() => CurrentGame.Player!.BoardTask.DailyShortTaskCount = 0;

    private void AddActiveTask(SavedTasksEntity entity, CustomerTask task)
    {
        entity.ActiveTasks.Add(task);
        FeaturesUsedByTasks.MarkRequiredItemsAsSeen(task);
        EventRaiser.RequestPlayerDataSave();
        // The task must already be in the list when the customers are shown. Without a live
        // controller it is still added and a save requested.
        if (_customerTaskController.IsAlive())
            _customerTaskController.ShowNewCustomers();
    }
}

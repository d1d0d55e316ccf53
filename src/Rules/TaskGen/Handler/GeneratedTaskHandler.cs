namespace RibbonRoom;

/// <summary>
/// Fills the main board's slots with generated tasks. When a task is completed, its slot stays empty for a while (a cooldown).
/// </summary>
public sealed class GeneratedTaskHandler
{
    /// <summary>The time after startup in which no cooldown ends, because the server's time is not known yet.</summary>
    private const float DelayBeforeFirstUpdateOfTaskSlotsSeconds = 2.5f;

    private readonly ISkillRatingService? _skillRatingService;
    private readonly BoardTimeTracker _boardTime = new();
    private ITaskBoard? _board;
    private MainBoardTasks? _tasks;
    private float _secondsUntilFirstUpdateOfTaskSlots;
    private bool _isAppPaused;
    private bool _wasPlayerAway;

    /// <param name="config">The config for generating tasks.</param>
    /// <param name="skillRatingService">Null if the player's skill is not rated.</param>
    public GeneratedTaskHandler(GeneratedTaskConfig config, ISkillRatingService? skillRatingService = null)
    {
        TaskGenerationConfig = config;
        _skillRatingService = skillRatingService;
        EventBus<AnalyticsEvents.GeneratedTaskConfigLoaded>.Raise(
            new(
                config.IsDefault,
                config.ControlVersion,
                config.DynamicTaskInitialLevel,
                config.BoardSweepTriggerSurplus,
                config.SweeperTaskRequestCount,
                config.EnergyGemIndex,
                config.GlobalResetTasksVersion,
                config.GlobalResetCountdownVersion
            )
        );
    }

    public GeneratedTaskConfig TaskGenerationConfig { get; }

    public int FirstLevelWithGeneratedTasks => TaskGenerationConfig.DynamicTaskInitialLevel;

    public bool AreGeneratedTasksEnabled => TaskGenerationConfig.Enabled;

    /// <summary>The configs for the player's level and skill rating. Null before the main board was shown.</summary>
    public TaskTier? Tier => _tasks?.Tier;

    private SavedTasksEntity? SavedTasks => _board is { IsDestroyed: false } ? _board.PlayerSave?.BoardTask : null;

    private UserEntity User => _board!.PlayerSave.User;

    public bool UsesXpRewardSettings() => SavedTasks?.UsesXpRewardSettings() == true;

    public SkillRatingHandler? GetSkillRatingHandler() => _tasks?.Ratings;

    /// <param name="board">Null while an event board is shown.</param>
    public void Initialize(ITaskBoard? board)
    {
        _board = null;
        if (board is not { IsDestroyed: false, PlayerSave: { } playerSave })
            return;
        var savedTasks = playerSave.BoardTask;
        var ratings = new SkillRatingHandler(TaskGenerationConfig, savedTasks, _skillRatingService);
        ratings.InitializeRatingsIfNeeded();
        _tasks = new(playerSave, board.BoardData, TaskGenerationConfig, ratings)
        {
            AreSeasonPointsProvisional = _tasks?.AreSeasonPointsProvisional == true,
        };
        _board = board;
        ScheduleFirstUpdateOfTaskSlots(savedTasks);
        _tasks.SelectTier();
        _boardTime.OnPlayerReturned(ratings, _isAppPaused);
        _tasks.RepairTasks();
        if (!savedTasks.DynamicTaskEnabled)
            UseLevelXpFromTaskConfigIfEnabled(savedTasks);
        // If the level-up popup is still open, the tasks of the new level are generated when it closes.
        if (!User.IsLevelUpPending())
            GeneratePendingTasks();
        // Until now, no cards were added for new tasks. The task strip adds the cards of all open tasks afterwards.
        _tasks.ShowNewTasksTo(board.Customers);
    }

    public void UpdateTasks(float elapsedSeconds)
    {
        if (SavedTasks is not { } savedTasks)
            return;
        _boardTime.Update(_tasks!.Ratings, _isAppPaused);
        if (!savedTasks.DynamicTaskEnabled)
            return;
        _secondsUntilFirstUpdateOfTaskSlots -= elapsedSeconds;
        if (_secondsUntilFirstUpdateOfTaskSlots > 0 || _isAppPaused)
            return;
        bool wasPlayerAway = _wasPlayerAway;
        _wasPlayerAway = false;
        _tasks.Update(wasPlayerAway);
    }

    /// <summary>
    /// Generates the next tasks after a task was completed. The completed task is already removed from the save, but its items are still on
    /// the board.
    /// </summary>
    public void OnTaskCompleted(CustomerTask task)
    {
        if (SavedTasks is not { DynamicTaskEnabled: true } savedTasks)
            return;
        LogManager.Log(
            $"[OnTaskClaimed] Task {task.TaskNo} ({task.Difficulty}, {task.TaskTypeNameForAnalytics}). Active={savedTasks.ActiveTasks.Count}, "
                + $"Cooldowns={savedTasks.SlotCooldowns.Count}, Backups={savedTasks.BackupTaskCount}"
        );
        TaskDebugRecorder.RemoveRecordOfTask(task.TaskNo);
        _tasks!.OnTaskCompleted(task);
        EventRaiser.RequestPlayerDataSave();
    }

    /// <summary>Generates the tasks that had to wait for the level-up popup, or the first generated tasks.</summary>
    public void GeneratePendingTasks()
    {
        if (SavedTasks is not { PendingLevelUpTaskGeneration: true } savedTasks)
            return;
        LogManager.Log($"[BoardTaskHandler.TriggerLevelUpTaskGeneration] DynamicTaskEnabled={savedTasks.DynamicTaskEnabled}");
        savedTasks.PendingLevelUpTaskGeneration = false;
        savedTasks.StartGeneratedTasks();
        _tasks!.SelectTier();
        EventRaiser.RequestPlayerDataSave();
    }

    public void OnPlayerLevelCompleted(int completedLevel)
    {
        if (SavedTasks is not { } savedTasks)
            return;
        var tasks = _tasks!;
        tasks.Ratings.PauseBoardTimeTracking();
        var levelStatistics = tasks.Ratings.CreatePlayerLevelStatistics(completedLevel);
        tasks.Ratings.ResetPlayerLevelStatistics();
        tasks.Ratings.SendPlayerLevelStatistics(levelStatistics, (xpRating, taskRating) =>
        {
            if (SavedTasks != null)
                _tasks!.SelectTier();
            LogManager.Log($"Ratings updated: XP={xpRating}, Task={taskRating}");
        });
        _boardTime.Restart(tasks.Ratings, _isAppPaused);
        savedTasks.SaveConfigStateAtLevelStart(AreGeneratedTasksEnabled);
    }

    public void OnNewDay() => CurrentGame.Player!.BoardTask.DailyShortTaskCount = 0;

    public void OnApplicationPause()
    {
        _boardTime.Pause(_tasks?.Ratings);
        if (SavedTasks is not { DynamicTaskEnabled: true })
            return;
        _isAppPaused = true;
        LogManager.Log("[BoardTaskHandler] Application PAUSED");
    }

    public void OnApplicationResume()
    {
        if (!_isAppPaused || SavedTasks is not { } savedTasks)
            return;
        _isAppPaused = false;
        _boardTime.OnPlayerReturned(_tasks!.Ratings, _isAppPaused);
        if (!savedTasks.DynamicTaskEnabled)
            return;
        _wasPlayerAway = true;
        LogManager.Log("[BoardTaskHandler] Application RESUMED");
        UpdateTasks(0);
    }

    public string DescribeSkillRatingsForReport()
    {
        if (SavedTasks is not { DynamicTaskEnabled: true } savedTasks)
            return "";
        var tiers = _tasks!.Ratings.Tiers;
        int xpTier = tiers.GetTier(User.Level, savedTasks.XpRating, isXpRating: true);
        int taskTier = tiers.GetTier(User.Level, savedTasks.TaskRating, isXpRating: false);
        return $"xp_{savedTasks.XpRating}_task_{savedTasks.TaskRating}_xptier_{xpTier}_tasktier_{taskTier}";
    }

    /// <summary>Returns the XP needed for the current level, or 0 if the normal level table applies.</summary>
    public int GetLevelXpRequirement() => _tasks?.GetLevelXpRequirement(SavedTasks?.GetSkillRatingForLevelXpRequirement() ?? 0) ?? 0;

    private void ScheduleFirstUpdateOfTaskSlots(SavedTasksEntity savedTasks)
    {
        _wasPlayerAway = true;
        bool hasSlots = savedTasks is { DynamicTaskEnabled: true, BackupsInitialized: true };
        _secondsUntilFirstUpdateOfTaskSlots = hasSlots ? DelayBeforeFirstUpdateOfTaskSlotsSeconds : 0;
    }

    private void UseLevelXpFromTaskConfigIfEnabled(SavedTasksEntity savedTasks)
    {
        if (User.Level < FirstLevelWithGeneratedTasks)
            savedTasks.SaveConfigStateAtLevelStart(AreGeneratedTasksEnabled);
        if (savedTasks.LevelStartConfigEnabled && savedTasks.DynamicXpFromLevel < 1)
            savedTasks.StartXPOfGeneratedTasks(User.Level);
    }
}

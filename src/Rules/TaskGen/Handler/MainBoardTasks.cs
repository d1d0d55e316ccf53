namespace RibbonRoom;

/// <summary>
/// The generated tasks of the main board. Adds new ones, and adapts the open ones to the player's level and skill rating.
/// </summary>
internal sealed class MainBoardTasks
{
    private readonly PlayerSave _playerSave;
    private readonly GeneratedTaskConfig _config;
    private readonly TaskGenerator _generator;
    private readonly OpenTaskList _openTasks;
    private readonly IntroTasks _introTasks;
    private readonly GeneratedTaskRewards _rewards;
    private readonly SurplusItemTasks _surplusItemTasks;
    private TaskSlots? _slots;

    public MainBoardTasks(PlayerSave playerSave, BoardData boardData, GeneratedTaskConfig config, SkillRatingHandler ratings)
    {
        _playerSave = playerSave;
        _config = config;
        Ratings = ratings;
        _generator = new(playerSave, boardData, config);
        _openTasks = new(SavedTasks);
        _introTasks = new(SavedTasks, config.StaticLevelConfigs ?? [], _openTasks);
        _rewards = new(SavedTasks, config, _generator.Prices);
        _surplusItemTasks = new(playerSave, boardData, config, _generator.ExcludedItemSetIds, _rewards, _openTasks);
    }

    public SkillRatingHandler Ratings { get; }

    /// <summary>Null if the config contains no tasks.</summary>
    public TaskTier? Tier { get; private set; }

    /// <inheritdoc cref="OpenTaskList.AreSeasonPointsProvisional"/>
    public bool AreSeasonPointsProvisional
    {
        get => _openTasks.AreSeasonPointsProvisional;
        init => _openTasks.AreSeasonPointsProvisional = value;
    }

    private SavedTasksEntity SavedTasks => _playerSave.BoardTask;

    private UserEntity User => _playerSave.User;

    /// <summary>Selects the configs for the player's level and skill rating, and adapts the tasks to them.</summary>
    public void SelectTier()
    {
        var levelConfig = _config.GetTaskConfigForPlayerLevel(User.Level);
        SwitchSkillRatingGroupIfChanged();
        var tierConfig = Ratings.Tiers.GetTierConfig(levelConfig);
        if (levelConfig == null || tierConfig == null)
        {
            (Tier, _slots) = (null, null);
            return;
        }
        Tier = new(levelConfig, tierConfig);
        var backupTasks = new BackupTasks(SavedTasks, tierConfig);
        _slots = new(SavedTasks, Tier, _generator, new(SavedTasks, User, tierConfig), backupTasks, _openTasks);
        if (SavedTasks.DynamicTaskEnabled)
            AdaptTasksToTier(Tier, backupTasks);
    }

    /// <summary>
    /// Removes and changes what does not fit the current content and config. Call this once, before the task strip appears.
    /// </summary>
    public void RepairTasks()
    {
        _introTasks.RemoveTasksWithArchivedItems();
        _rewards.UpdateXpIfSettingsChanged();
    }

    /// <summary>From now on, new tasks are shown at once.</summary>
    public void ShowNewTasksTo(ITaskCustomers? customers) => _openTasks.Customers = customers;

    public void Update(bool wasPlayerAway)
    {
        if (AreSeasonPointsProvisional && CurrentGame.Season != null)
        {
            _openTasks.AreSeasonPointsProvisional = false;
            _rewards.RecalculateSeasonPoints();
        }
        if (_slots == null)
            return;
        _slots.Update(wasPlayerAway);
        if (SavedTasks.PendingIntroBatches.Count > 0)
            _introTasks.AddNextTasks();
        _surplusItemTasks.AddTaskIfDue();
    }

    public void OnTaskCompleted(CustomerTask task)
    {
        if (!task.IsStaticTask && !task.IsSweeperTask)
            Ratings.AddCompletedTaskToStatistics(task.GemValue);
        _slots?.ReplaceCompletedTask(task);
        if (task.IsStaticTask)
            _introTasks.EndBatchIfCompletedTaskWasLast(task);
    }

    /// <summary>Returns the XP needed for the current level, or 0 if the normal level table applies.</summary>
    public int GetLevelXpRequirement(int xpRating)
    {
        bool isLevelInConfig = _config.Enabled && _config.FindTaskConfigOfLevel(_config.GetConfigLevel(CurrentGame.PlayerLevel)) != null;
        return isLevelInConfig && Tier != null ? _config.GetXpNeededToCompleteLevel(Tier.LevelConfig.Level, xpRating) : 0;
    }

    private void SwitchSkillRatingGroupIfChanged()
    {
        if (_config.GroupId == SavedTasks.CurrentGroupId)
            return;
        LogManager.Log($"[BoardTaskHandler] Group changed: {SavedTasks.CurrentGroupId} -> {_config.GroupId}");
        SavedTasks.SwitchSkillRatingGroup(
            _config.GroupId,
            Ratings.Tiers.DefaultSkillRatingForLevelXpRequirement,
            Ratings.Tiers.DefaultSkillRatingForTasks
        );
    }

    private void AdaptTasksToTier(TaskTier tier, BackupTasks backupTasks)
    {
        // Queues the intro tasks first, because the tasks in the slots must not require the new item sets yet.
        _introTasks.QueueBatch(_config.GetConfigLevel(User.Level));
        _surplusItemTasks.SelectLevel(tier.LevelConfig);
        var resets = new TaskResets(SavedTasks, _config, tier, _introTasks, _openTasks);
        var levelXpRollout = new LevelXpRollout(SavedTasks, User, _config, Ratings.Tiers.DefaultSkillRatingForLevelXpRequirement);
        var change = new TaskTierChange(SavedTasks, User, _config.ControlVersion, tier, backupTasks, resets, levelXpRollout);
        if (change.Apply(GetLevelXpRequirement(SavedTasks.GetSkillRatingForLevelXpRequirement())) is { } reason)
            _slots!.FillFreeSlots(reason);
    }
}

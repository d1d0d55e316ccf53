namespace RibbonRoom;

public partial class GeneratedTaskHandler
{
    /// <summary>The time after startup in which no cooldown ends, because the server's time is not known yet.</summary>
    private const float DelayBeforeFirstUpdateOfTaskSlotsSeconds = 2.5f;

    private float _secondsUntilFirstUpdateOfTaskSlots;
    private bool _isAppPaused;

    private bool _wasPlayerAway;

    /// <param name="board">Null while an event board is shown.</param>
    public void Initialize(ITaskBoard? board)
    {
        StopAddingTaskCards();
        _board = board;
        if (_config == null || _board == null || SavedTasks is not { } entity)
            return;
        _skillRatingHandler = new(_config.GlickoRatingConfig, entity, _config, _skillRatingService);
        _skillRatingHandler.InitializeRatingsIfNeeded();
        // The generator must exist before SelectTaskConfigsForPlayerLevelAndSkillRating is called, because that method may fill slots.
        _taskGenerator = new(_board.PlayerSave, _board.BoardData, _config);
        ScheduleFirstUpdateOfTaskSlots(entity);
        SelectTaskConfigsForPlayerLevelAndSkillRating();
        RemoveIntroTasksWithArchivedItems(entity);
        _lastActivityTimeMs = DateUtils.GetCurrentUnixMilliseconds();
        UpdateBoardTimeTracking();
        UpdateTaskXpIfSettingsChanged(entity);
        if (!entity.DynamicTaskEnabled)
            UseLevelXpFromTaskConfigIfEnabled(entity);
        // If the level-up popup is still open, the tasks of the new level are generated when it closes.
        bool mustTasksWaitForLevelUpPopup = User.TempLevelUpPopupInfo.Set;
        if (!mustTasksWaitForLevelUpPopup)
            GeneratePendingTasks();
        _customers = _board.Customers;
    }

    private void ScheduleFirstUpdateOfTaskSlots(SavedTasksEntity entity)
    {
        _wasPlayerAway = true;
        bool hasSlots = entity is { DynamicTaskEnabled: true, BackupsInitialized: true };
        _secondsUntilFirstUpdateOfTaskSlots = hasSlots ? DelayBeforeFirstUpdateOfTaskSlotsSeconds : 0;
    }

    // Prevents Initialize from adding a card for each task that it creates. The task strip adds the cards of all open tasks afterwards.
    private void StopAddingTaskCards() => _customers = null;

    private void UseLevelXpFromTaskConfigIfEnabled(SavedTasksEntity entity)
    {
        if (User.Level < FirstLevelWithGeneratedTasks)
            entity.LevelStartConfigEnabled = AreGeneratedTasksEnabled;
        if (entity.LevelStartConfigEnabled && entity.DynamicXpFromLevel < 1)
            entity.DynamicXpFromLevel = User.Level;
    }

    public void UpdateTasks(float elapsedSeconds)
    {
        if (SavedTasks is not { } entity)
            return;
        UpdateBoardTimeTracking();
        if (!entity.DynamicTaskEnabled)
            return;
        _secondsUntilFirstUpdateOfTaskSlots -= elapsedSeconds;
        if (_secondsUntilFirstUpdateOfTaskSlots > 0 || _isAppPaused)
            return;
        if (_isSeasonPointUpdatePending && IsSeasonActive)
            RecalculateSeasonPointsOfTasks(entity);
        long? lastCooldownEndMs = EndExpiredSlotCooldownsAndGetLatestEndMs(entity);
        bool mayHaveEndedCooldowns = lastCooldownEndMs != null || _wasPlayerAway;
        _wasPlayerAway = false;
        if (_taskConfigOfPlayerLevel == null || _taskConfigOfSkillRatingTier == null)
            return;
        UpdateBackupTasksAndCountdown(entity, lastCooldownEndMs);
        if (HasFreeTaskSlots(entity))
            FillTaskSlotsAfterCooldownOrFailure(entity, mayHaveEndedCooldowns);
        if (entity.PendingIntroBatches.Count > 0)
            AddNextIntroTasks(entity);
        AddTaskForSurplusItemIfDue(entity);
    }

    private void FillTaskSlotsAfterCooldownOrFailure(SavedTasksEntity entity, bool mayHaveEndedCooldowns)
    {
        if (mayHaveEndedCooldowns)
            FillTaskSlots(ReasonToFillTaskSlotsAfterCooldown);
        else if (!entity.PendingLevelUpTaskGeneration)
            FillTaskSlots(ReasonToFillTaskSlotsAfterFailure);
    }

    public void OnApplicationPause()
    {
        PauseBoardTimeTracking();
        if (SavedTasks is not { DynamicTaskEnabled: true })
            return;
        _isAppPaused = true;
        LogManager.Log("[BoardTaskHandler] Application PAUSED");
    }

    public void OnApplicationResume()
    {
        if (!_isAppPaused || SavedTasks is not { } entity)
            return;
        _isAppPaused = false;
        _lastActivityTimeMs = DateUtils.GetCurrentUnixMilliseconds();
        UpdateBoardTimeTracking();
        if (!entity.DynamicTaskEnabled)
            return;
        _wasPlayerAway = true;
        LogManager.Log("[BoardTaskHandler] Application RESUMED");
        UpdateTasks(0);
    }

    /// <summary>Generates the tasks that had to wait for the level-up popup, or the first generated tasks.</summary>
    public void GeneratePendingTasks()
    {
        if (SavedTasks is not { PendingLevelUpTaskGeneration: true } entity)
            return;
        LogManager.Log($"[BoardTaskHandler.TriggerLevelUpTaskGeneration] DynamicTaskEnabled={entity.DynamicTaskEnabled}");
        entity.PendingLevelUpTaskGeneration = false;
        entity.DynamicTaskEnabled = true;
        SelectTaskConfigsForPlayerLevelAndSkillRating();
        EventRaiser.RequestPlayerDataSave();
    }
}

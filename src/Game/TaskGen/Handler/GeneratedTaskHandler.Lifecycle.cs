namespace RibbonRoom;

public partial class GeneratedTaskHandler
{
    /// <summary>What has ended while the game was closed waits so long for the server's time.</summary>
    private const float FirstSlotCheckDelaySeconds = 2.5f;

    private float _secondsToFirstSlotCheck;
    private bool _isPaused;

    /// <summary>The player was away, and the slots have not been looked at since.</summary>
    private bool _hasPlayerReturned;

    public void Initialize()
    {
        // The strip shows whatever is open once this returns, so it is not told of tasks that are made meanwhile.
        _boardTaskController = null;
        _boardController = CurrentGame.ShownBoard is { IsEventBoard: false } board ? board : null;
        if (_config == null || TaskState is not { } entity)
            return;
        _glickoRatingHandler = new(_config.GlickoRatingConfig, entity, _config);
        _glickoRatingHandler.InitializeRatingsIfNeeded();
        // Before the level is looked at: that may fill slots.
        _taskContentGenerator = new(_boardController!.BoardEntity, _boardController.BoardData, _config);
        _hasPlayerReturned = true;
        bool hasSlots = entity is { DynamicTaskEnabled: true, BackupsInitialized: true };
        _secondsToFirstSlotCheck = hasSlots ? FirstSlotCheckDelaySeconds : 0;
        UpdateLevelConfig();
        RemoveArchivedIntroTasks(entity);
        _lastActivityTimeMs = DateUtils.GetCurrentLocalMilliseconds();
        UpdateBoardTimeTracking();
        ApplyNewXpSettings(entity);
        if (!entity.DynamicTaskEnabled)
        {
            if (User.Level < FirstLevelWithGeneratedTasks)
                entity.LevelStartConfigEnabled = AreGeneratedTasksEnabled;
            if (entity.LevelStartConfigEnabled && entity.DynamicXpFromLevel < 1)
                entity.DynamicXpFromLevel = User.Level;
        }
        // The level-up that these tasks waited for is over, and nothing else would ask for them.
        if (!User.TempLevelUpPopupInfo.Set)
            GeneratePendingLevelUpTasks();
        _boardTaskController = _boardController.GetBoardTaskController();
    }

    public void UpdateTick(float deltaTime)
    {
        if (TaskState is not { } entity)
            return;
        UpdateBoardTimeTracking();
        if (!entity.DynamicTaskEnabled)
            return;
        _secondsToFirstSlotCheck -= deltaTime;
        if (_secondsToFirstSlotCheck > 0 || _isPaused)
            return;
        if (_isSeasonPointUpdatePending && IsSeasonActive)
            RecalculateSeasonPoints(entity);
        long? lastCooldownEndMs = EndExpiredCooldowns(entity);
        bool areCooldownsOver = lastCooldownEndMs != null || _hasPlayerReturned;
        _hasPlayerReturned = false;
        if (_levelConfig == null || _tierConfig == null)
            return;
        UpdateBackupTasks(entity, lastCooldownEndMs);
        if (HasFreeSlots(entity) && (areCooldownsOver || !entity.PendingLevelUpTaskGeneration))
            FillSlots(areCooldownsOver ? CountdownCompleteReason : RetryReason);
        if (entity.PendingIntroBatches.Count > 0)
            AddNextIntroTasks(entity);
        AddSweeperTaskIfDue(entity);
    }

    public void OnApplicationPause()
    {
        PauseBoardTimeTracking();
        if (TaskState is not { DynamicTaskEnabled: true })
            return;
        _isPaused = true;
        LogManager.Log("[BoardTaskHandler] Application PAUSED");
    }

    public void OnApplicationResume()
    {
        if (!_isPaused || TaskState is not { } entity)
            return;
        _isPaused = false;
        _lastActivityTimeMs = DateUtils.GetCurrentLocalMilliseconds();
        UpdateBoardTimeTracking();
        if (!entity.DynamicTaskEnabled)
            return;
        _hasPlayerReturned = true;
        LogManager.Log("[BoardTaskHandler] Application RESUMED");
        UpdateTick(0);
    }

    /// <summary>Makes the tasks that were held back while the level-up was shown, or the first ones.</summary>
    public void GeneratePendingLevelUpTasks()
    {
        if (TaskState is not { PendingLevelUpTaskGeneration: true } entity)
            return;
        LogManager.Log($"[BoardTaskHandler.TriggerLevelUpTaskGeneration] DynamicTaskEnabled={entity.DynamicTaskEnabled}");
        entity.PendingLevelUpTaskGeneration = false;
        entity.DynamicTaskEnabled = true;
        UpdateLevelConfig();
        EventBusRaiser.SaveBoard();
    }
}

namespace RibbonRoom;

public partial class BoardTaskHandler
{
    /// <summary>What has ended while the game was closed waits so long for the server's time.</summary>
    private const float SecondsBeforeFirstLook = 2.5f;

    private float _secondsToFirstLook;
    private bool _isPaused;

    /// <summary>The player was away, and the slots have not been looked at since.</summary>
    private bool _isBack;

    public void Initialize()
    {
        // The strip shows whatever is open once this returns, so it is not told of tasks that are made meanwhile.
        _controller = null;
        _boardController = CurrentGame.ShownBoard is { IsEventBoard: false } board ? board : null;
        if (_config == null || Entity is not { } entity)
            return;
        _glickoRatingHandler = new(_config.GlickoRatingConfig, entity, _config);
        _glickoRatingHandler.InitializeRatingsIfNeeded();
        // Before the level is looked at: that may fill slots.
        _taskContentGenerator = new(_boardController!.BoardEntity, _boardController.BoardData, _config);
        (_isBack, _secondsToFirstLook) = (
            true,
            entity is { DynamicTaskEnabled: true, BackupsInitialized: true } ? SecondsBeforeFirstLook : 0
        );
        SetLevelConfig();
        CleanupArchivedIntroTasks(entity);
        _lastActivityTimeMs = DateUtils.CurrentLocalMillisecond();
        UpdateBoardTimeTracking();
        CheckAndApplyXpSettings(entity);
        if (!entity.DynamicTaskEnabled)
        {
            if (User.Level < DynamicTaskLevel)
                entity.LevelStartConfigEnabled = IsConfigEnabled;
            if (entity.LevelStartConfigEnabled && entity.DynamicXpFromLevel < 1)
                entity.DynamicXpFromLevel = User.Level;
        }
        // The level-up that these tasks waited for is over, and nothing else would ask for them.
        if (!User.TempLevelUpPopupInfo.Set)
            TriggerLevelUpTaskGeneration();
        _controller = _boardController.GetBoardTaskController();
    }

    public void UpdateTick(float deltaTime)
    {
        if (Entity is not { } entity)
            return;
        UpdateBoardTimeTracking();
        if (!entity.DynamicTaskEnabled || (_secondsToFirstLook -= deltaTime) > 0 || _isPaused)
            return;
        if (_seasonPointRecalcPending && HasSeasonData)
            RecalculateSeasonPointsFromConfig(entity);
        long? lastWoken = WakeSlots(entity);
        bool haveRested = lastWoken != null || _isBack;
        _isBack = false;
        if (_levelConfig == null || _tierConfig == null)
            return;
        GrowBackups(entity, lastWoken);
        if (HasFreeSlots(entity) && (haveRested || !entity.PendingLevelUpTaskGeneration))
            FillSlots(haveRested ? CountdownComplete : DeferredRecovery);
        if (entity.PendingIntroBatches.Count > 0)
            SpawnIntroTasks(entity);
        CheckSweeperTasks(entity);
    }

    public void OnApplicationPause()
    {
        PauseBoardTimeTracking();
        if (Entity is not { DynamicTaskEnabled: true })
            return;
        _isPaused = true;
        LogManager.Log("[BoardTaskHandler] Application PAUSED");
    }

    public void OnApplicationResume()
    {
        if (!_isPaused || Entity is not { } entity)
            return;
        (_lastActivityTimeMs, _isPaused) = (DateUtils.CurrentLocalMillisecond(), false);
        UpdateBoardTimeTracking();
        if (!entity.DynamicTaskEnabled)
            return;
        _isBack = true;
        LogManager.Log("[BoardTaskHandler] Application RESUMED");
        UpdateTick(0);
    }

    /// <summary>Makes the tasks that were held back while the level-up was shown, or the first ones.</summary>
    public void TriggerLevelUpTaskGeneration()
    {
        if (Entity is not { PendingLevelUpTaskGeneration: true } entity)
            return;
        LogManager.Log($"[BoardTaskHandler.TriggerLevelUpTaskGeneration] DynamicTaskEnabled={entity.DynamicTaskEnabled}");
        (entity.PendingLevelUpTaskGeneration, entity.DynamicTaskEnabled) = (false, true);
        SetLevelConfig();
        EventBusRaiser.SaveBoard();
    }
}

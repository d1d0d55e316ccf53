namespace RibbonRoom;

public partial class BoardTaskHandler
{
    private const float OfflineBackupFallbackTimeoutSeconds = 5;

    private float _offlineBackupFallbackTimer;
    private bool _isPaused;
    private bool _sessionCatchupPending;

    public void Initialize()
    {
        // The strip shows whatever is open once this returns, so it is not told of tasks that are made meanwhile.
        (_controller, _sessionCatchupPending) = (null, false);
        _boardController = Live.ShownBoard is { IsEventBoard: false } board ? board : null;
        if (_config == null || Entity is not { } entity)
            return;
        _glickoRatingHandler = new(_config.GlickoRatingConfig, entity, _config);
        _glickoRatingHandler.InitializeRatingsIfNeeded();
        // Before the level is looked at: that may start a refill.
        _taskContentGenerator = new(_boardController!.BoardEntity, _boardController.BoardData, _config);
        SetLevelConfig();
        SetAvailableItemSets();
        CleanupArchivedIntroTasks(entity);
        _lastActivityTimeMs = DateUtils.CurrentLocalMillisecond();
        UpdateBoardTimeTracking();
        CheckAndApplyXpSettings(entity);
        StartSession(entity);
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
        if (!entity.DynamicTaskEnabled)
            return;
        if (_sessionCatchupPending)
        {
            if ((_offlineBackupFallbackTimer += deltaTime) >= OfflineBackupFallbackTimeoutSeconds)
                ProcessSessionStartCatchup(entity);
            return;
        }
        if (_isPaused)
            return;
        if (_seasonPointRecalcPending && HasSeasonData)
            RecalculateSeasonPointsFromConfig(entity);
        if (ProcessSlotCooldownExpiry(entity, isTick: true) != null)
        {
            StartRefill(CountdownComplete);
            EventBusRaiser.SaveBoard();
        }
        if (_levelConfig == null || _tierConfig == null)
            return;
        UpdateBackupCountdown(entity);
        if (entity.PendingIntroBatches.Count > 0)
            SpawnIntroTasks(entity);
        CheckSweeperTasks(entity);
        if (!_isGeneratingTasks && !entity.PendingLevelUpTaskGeneration)
            CheckAndRecoverLostSlots();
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
        LogManager.Log("[BoardTaskHandler] Application RESUMED");
        CatchUp(entity, ProcessSlotCooldownExpiry(entity, isTick: false), "[Resume]");
    }

    /// <summary>Makes the tasks that were held back while the level-up was shown.</summary>
    public void TriggerLevelUpTaskGeneration()
    {
        const string Tag = "[BoardTaskHandler.TriggerLevelUpTaskGeneration]";
        if (Entity is not { } entity)
        {
            LogManager.LogWarning($"{Tag} TaskEntity is null");
            return;
        }
        if (!entity.PendingLevelUpTaskGeneration)
            return;
        LogManager.Log($"{Tag} Processing deferred task generation after level-up popup");
        entity.PendingLevelUpTaskGeneration = false;
        if (!entity.DynamicTaskEnabled)
        {
            entity.DynamicTaskEnabled = true;
            LogManager.Log($"{Tag} DynamicTaskEnabled set to true (first-enable level-up)");
        }
        SetLevelConfig();
        SetAvailableItemSets();
        if (!entity.BackupsInitialized && _levelConfig != null)
            InitializeBackups(entity, Tag);
        StartRefill("level_up_deferred");
        EventBusRaiser.SaveBoard();
    }

    public void TriggerFirstEnableTaskGeneration()
    {
        const string Tag = "[TriggerFirstEnableTaskGeneration]";
        if (Entity is not { DynamicTaskEnabled: true } entity)
        {
            LogManager.LogWarning($"{Tag} TaskEntity null or DynamicTaskEnabled=false");
            return;
        }
        LogManager.Log($"{Tag} Processing first-enable task generation (non-level-up)");
        SetLevelConfig();
        SetAvailableItemSets();
        if (!entity.BackupsInitialized && _tierConfig != null)
            InitializeBackups(entity, Tag);
        StartRefill(InitialFill);
        EventBusRaiser.SaveBoard();
    }

    private void StartSession(BoardTaskEntity entity)
    {
        const string Tag = "[BoardTaskHandler.Initialize]";
        if (!entity.DynamicTaskEnabled)
        {
            if (User.Level < DynamicTaskLevel)
                entity.LevelStartConfigEnabled = IsConfigEnabled;
            if (entity.LevelStartConfigEnabled && entity.DynamicXpFromLevel < 1)
                entity.DynamicXpFromLevel = User.Level;
        }
        else if (entity.BackupsInitialized)
        {
            (_offlineBackupFallbackTimer, _sessionCatchupPending) = (0, _levelConfig != null && _tierConfig != null);
            if (_sessionCatchupPending)
                LogManager.Log("[BoardTaskHandler] Session catchup deferred - waiting for server time");
        }
        else if (entity.PendingLevelUpTaskGeneration)
        {
            LogManager.Log($"{Tag} PendingLevelUpTaskGeneration=true - deferring backup init and task generation to after popup");
        }
        else if (_levelConfig != null)
        {
            InitializeBackups(entity, Tag);
            if (CountSlotHolders(entity.ActiveTasks) == 0 && _tierConfig?.TaskTypes != null)
            {
                LogManager.Log($"{Tag} No GemIndex tasks found after backup init - calling RefillTaskSlots");
                StartRefill(InitialFill);
            }
            EventBusRaiser.SaveBoard();
        }
    }

    private void ProcessSessionStartCatchup(BoardTaskEntity entity)
    {
        const string Tag = "[SessionStartCatchup]";
        _sessionCatchupPending = false;
        LogManager.Log($"[BoardTaskHandler] Server time timeout ({OfflineBackupFallbackTimeoutSeconds}s) - processing session catchup");
        LogManager.Log(
            $"{Tag} Starting. SlotCooldowns={entity.SlotCooldowns.Count}, BackupCount={entity.BackupTaskCount}, "
                + $"HasHadCooldown={entity.HasHadCooldownSinceLastReset}, BackupRefillEndTime={entity.BackupRefillEndTime}"
        );
        long? latestExpiry = ProcessSlotCooldownExpiry(entity, isTick: false);
        LogManager.Log($"{Tag} After cooldown expiry. SlotCooldowns={entity.SlotCooldowns.Count}, LatestSlotExpiry={latestExpiry ?? 0}");
        if (!HasRefillDurations)
            LogManager.LogWarning($"{Tag} BackupTaskCooldownSeconds is null or empty. Skipping backup processing.");
        CatchUp(entity, latestExpiry, Tag);
    }

    private void CatchUp(BoardTaskEntity entity, long? latestExpiry, string tag)
    {
        if (HasRefillDurations)
            CatchUpBackups(entity, latestExpiry, tag);
        if (!HasFreeSlots(entity))
            return;
        LogManager.Log(
            $"{tag} Refilling slots. Active={CountSlotHolders(entity.ActiveTasks)}, OnCooldown={entity.SlotCooldowns.Count}, "
                + $"Total={TotalSlots}, Backups={entity.BackupTaskCount}"
        );
        StartRefill(CountdownComplete);
    }
}

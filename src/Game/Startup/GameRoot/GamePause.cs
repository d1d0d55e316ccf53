namespace RibbonRoom;

/// <summary>Saves the game when it is paused or closed. Minimizing the window pauses the game.</summary>
public sealed class GamePause : Component, IAppListener
{
    private const int MaxMsBetweenRepeatedPauseChanges = 50,
        RequestTimeoutWhenQuittingSeconds = 2;

    private SaveStore _saveStore = null!;
    private CloudSaves _cloudSaves = null!;
    private ClockCorrection _clockCorrection = null!;
    private EnergyRefill _energyRefill = null!;
    private GameRestart _restart = null!;
    private StartupProgress _progress = null!;
    private long _lastPausedAtMs;
    private long _lastResumedAtMs;
    private bool _isPaused;

    public void Initialize(
        SaveStore saveStore,
        CloudSaves cloudSaves,
        ClockCorrection clockCorrection,
        EnergyRefill energyRefill,
        GameRestart restart,
        StartupProgress progress
    )
    {
        _saveStore = saveStore;
        _cloudSaves = cloudSaves;
        _clockCorrection = clockCorrection;
        _energyRefill = energyRefill;
        _restart = restart;
        _progress = progress;
    }

    void IAppListener.OnApplicationPause(bool paused)
    {
        OnPauseChanged(paused);
        // Saves immediately, because the next frame may come much later or never.
        if (paused)
        {
            _saveStore.SaveToDiskNow();
            _cloudSaves.UploadSaveOnPause();
        }
    }

    bool IAppListener.CanClose() => !_progress.IsMainSceneStarted || new SaveWarnings(_saveStore).TrySaveOrAskBeforeClosing();

    bool IAppListener.CanContinueAfterPlayerAbsence() => !_restart.TryPrepareRestartAfterAbsence();

    void IAppListener.OnApplicationQuit()
    {
        AdController.Instance?.GrantEarnedRewardBeforeExit();
        _saveStore.SaveToDiskNow();
        // Waits for the last requests to the servers, because they would be lost when the process ends.
        if (!_restart.IsRestarting)
            Http.WaitForResponsesOnQuit(
                RequestTimeoutWhenQuittingSeconds,
                [BackendApiConfig.GetSaveUploadEndpoint(), .. AnalyticsServerRequests.BatchEndpoints]
            );
        AnalyticsEventCollector.OnApplicationQuit();
    }

    void IAppListener.OnUpdateWhilePaused() => PlatformServices.Current.NotificationManager.ShowDueNotifications();

    public void OnPauseChanged(bool isPaused)
    {
        if (_saveStore.PlayerSave == null)
            return;
        CheckClock();
        var now = DateUtils.GetCurrentUnixMilliseconds();
        if (IsRepeatedPauseChange(isPaused, now))
            return;

        var msSincePause = _lastPausedAtMs > 0 ? now - _lastPausedAtMs : 0;
        var pauseChange = new BoardEvents.AppPauseChanged(isPaused, GameRoot.Instance.IsAdOpen, msSincePause);
        _isPaused = isPaused;
        if (isPaused)
        {
            _lastPausedAtMs = now;
            PauseGame();
        }
        else
        {
            _lastResumedAtMs = now;
            ResumeGame(_saveStore.PlayerSave);
        }

        EventBus<BoardEvents.AppPauseChanged>.Raise(pauseChange);
    }

    /// <summary>Adapts the save and the time of the last pause if the system clock was changed.</summary>
    public void CheckClock()
    {
        var clockChangeMs = _clockCorrection.CheckClockAndAdjustSave();
        if (_lastPausedAtMs > 0)
            _lastPausedAtMs += clockChangeMs;
    }

    // True if the same change was already reported a moment ago, so that it can be ignored.
    private bool IsRepeatedPauseChange(bool isPaused, long now)
    {
        var lastSameChangeAt = isPaused ? _lastPausedAtMs : _lastResumedAtMs;
        return _isPaused == isPaused && Math.Abs(now - lastSameChangeAt) <= MaxMsBetweenRepeatedPauseChanges;
    }

    private void PauseGame()
    {
        LogManager.LogAlways("RibbonRoom paused");
        // If saving is disabled, the files contain another save, which the next start must load unchanged. This includes its clock state.
        if (QueuedSaveWriter.Instance is { IsSavingDisabled: false })
            _clockCorrection.SaveClockState();
        ReminderPlanner.ScheduleReminders(usesTestDelay: false);
        PopupManager.OnApplicationPause();
        CurrentGame.GeneratedTasks?.OnApplicationPause();
    }

    private void ResumeGame(PlayerSave player)
    {
        LogManager.Log("RibbonRoom resumed");
        _energyRefill.GrantOfflineEnergy(player);
        CurrentGame.GeneratedTasks?.OnApplicationResume();
    }
}

namespace RibbonRoom;

// Saves the game when it is paused or closed. Minimizing the window pauses the game.
public sealed partial class GameRoot : IAppListener
{
    private const int MaxMsBetweenRepeatedPauseChanges = 50,
        RequestTimeoutWhenQuittingSeconds = 2;

    private long _lastPausedAtMs;
    private long _lastResumedAtMs;
    private bool _isPaused;

    public bool IsAdOpen { get; set; }

    void IAppListener.OnApplicationPause(bool paused)
    {
        OnPauseChanged(paused);
        // Saves immediately, because the next frame may come much later or never.
        if (paused)
        {
            SaveStore.SaveToDiskNow();
            CloudSaves.UploadSaveOnPause();
        }
    }

    bool IAppListener.CanClose() => !IsMainSceneStarted || _saveWarnings.TrySaveOrAskBeforeClosing();

    void IAppListener.OnApplicationQuit()
    {
        AdController.Instance?.GrantEarnedRewardBeforeExit();
        SaveStore.SaveToDiskNow();
        // Waits for the last requests to the servers, because they would be lost when the process ends.
        if (!_isRestarting)
            Http.WaitForResponsesOnQuit(
                RequestTimeoutWhenQuittingSeconds,
                [BackendApiConfig.GetSaveUploadEndpoint(), .. AnalyticsServerRequests.BatchEndpoints]
            );
        AnalyticsEventCollector.OnApplicationQuit();
    }

    void IAppListener.OnUpdateWhilePaused() => NotificationManager.Instance.ShowDueNotifications();

    public void OnPauseChanged(bool isPaused)
    {
        if (SaveStore.PlayerSave == null)
            return;
        CheckClock();
        var now = DateUtils.GetCurrentUnixMilliseconds();
        if (IsRepeatedPauseChange(isPaused, now))
            return;

        var msSincePause = _lastPausedAtMs > 0 ? now - _lastPausedAtMs : 0;
        var pauseChange = new BoardEvents.AppPauseChanged(isPaused, IsAdOpen, msSincePause);
        _isPaused = isPaused;
        if (isPaused)
        {
            _lastPausedAtMs = now;
            PauseGame();
        }
        else
        {
            _lastResumedAtMs = now;
            ResumeGame(SaveStore.PlayerSave.User);
        }

        EventBus<BoardEvents.AppPauseChanged>.Raise(pauseChange);
    }

    // True if the same change was already reported a moment ago, so that it can be ignored.
    private bool IsRepeatedPauseChange(bool isPaused, long now)
    {
        var lastSameChangeAt = isPaused ? _lastPausedAtMs : _lastResumedAtMs;
        return _isPaused == isPaused && Math.Abs(now - lastSameChangeAt) <= MaxMsBetweenRepeatedPauseChanges;
    }

    private void CheckClock()
    {
        var clockChangeMs = _clockCorrection.CheckClockAndAdjustSave();
        if (_lastPausedAtMs > 0)
            _lastPausedAtMs += clockChangeMs;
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

    private void ResumeGame(UserEntity user)
    {
        LogManager.Log("RibbonRoom resumed");
        EnergyRefill.GrantOfflineEnergy(user);
        CurrentGame.GeneratedTasks?.OnApplicationResume();
    }
}

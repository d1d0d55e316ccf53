namespace RibbonRoom;

// Minimizing the window pauses the game. Closing it pauses the game and then saves once more.
public sealed partial class MasterController : IAppListener
{
    private const int DuplicatePauseIntervalMs = 50,
        QuitRequestTimeoutSeconds = 2;

    private long _lastPausedAtMs;
    private long _lastResumedAtMs;
    private bool _isPauseReported;

    public bool IsAdOpen { get; set; }

    void IAppListener.OnApplicationPause(bool paused)
    {
        OnPauseChanged(paused);
        // Saves now, because the next frame may come much later or never.
        if (paused)
        {
            SaveToDiskNow();
            UploadSaveOnPause();
        }
    }

    void IAppListener.OnApplicationQuit()
    {
        AdController.Instance?.GrantEarnedRewardBeforeExit();
        SaveToDiskNow();
        // These requests would be lost when the process ends, so the game waits for them. If the game restarts in the same window, the
        // requests continue.
        if (!_isRestarting)
            Http.WaitForResponsesWhileClosing(
                QuitRequestTimeoutSeconds,
                [BackendApiConfig.GetSaveEndpoint(), .. AnalyticsServerRequests.BatchPaths]
            );
        AnalyticsEventCollector.OnQuit();
    }

    void IAppListener.OnApplicationStillPaused() => NotificationManager.Instance.ShowDueNotifications();

    public void OnPauseChanged(bool isPaused)
    {
        if (_boardEntity == null)
            return;
        AdjustTimesToClockChange();
        var now = DateUtils.GetCurrentUnixMilliseconds();

        var lastSameChangeAt = isPaused ? _lastPausedAtMs : _lastResumedAtMs;
        // Only a second report of the same state can be a duplicate. The end of a pause is always passed on, however soon it comes.
        var isDuplicate = _isPauseReported == isPaused && Math.Abs(now - lastSameChangeAt) <= DuplicatePauseIntervalMs;
        if (isDuplicate)
            return;

        var msSincePause = _lastPausedAtMs > 0 ? now - _lastPausedAtMs : 0;
        var pauseChange = new BoardEvents.AppPauseChanged(isPaused, IsAdOpen, msSincePause);
        _isPauseReported = isPaused;
        if (isPaused)
        {
            _lastPausedAtMs = now;
            PauseGame();
        }
        else
        {
            _lastResumedAtMs = now;
            ResumeGame(_boardEntity.User);
        }

        EventBus<BoardEvents.AppPauseChanged>.Raise(pauseChange);
    }

    private void PauseGame()
    {
        LogManager.LogAlways("RibbonRoom paused");
        // While saving is locked, the stored save is already another one.
        if (QueuedSaveWriter.Instance is { IsSavingDisabled: false })
            Store.SetString(ClockStateKey, _clockChangeDetector.ClockStateToSave);
        NotificationScheduler.ScheduleNotifications(usesTestDelay: false);
        PopupManager.OnApplicationPause();
        FeatureManager.GeneratedTaskHandler?.OnApplicationPause();
    }

    private void ResumeGame(UserEntity user)
    {
        LogManager.Log("RibbonRoom resumed");
        GrantOfflineEnergy(user);
        FeatureManager.GeneratedTaskHandler?.OnApplicationResume();
    }
}

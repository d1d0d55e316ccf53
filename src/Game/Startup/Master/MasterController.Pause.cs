namespace RibbonRoom;

// Minimising the window is a pause; closing it is a pause followed by a last save.
public sealed partial class MasterController : IAppListener
{
    private const int DuplicatePauseWindowMs = 50,
        QuitRequestTimeoutSeconds = 2;

    private long _lastPausedAtMs;
    private long _lastResumedAtMs;
    private bool _isPauseReported;

    public bool IsAdOpen { get; set; }

    void IAppListener.OnApplicationPause(bool paused)
    {
        OnPauseChanged(paused);
        // No frame may follow for a long time, or ever.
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
        // What is under way ends with the process, but goes on where another game begins in the same window.
        if (!_isRestarting)
            Http.WaitForResponses(QuitRequestTimeoutSeconds, [ApiConfig.GetSaveEndpoint(), .. EventServerRequests.BatchPaths]);
        EventCollectorService.OnQuit();
    }

    void IAppListener.OnApplicationStillPaused() => NotificationManager.Instance.ShowDueNotifications();

    public void OnPauseChanged(bool isPaused)
    {
        if (_boardEntity == null)
            return;
        CheckClock();
        var now = DateUtils.GetCurrentMilliseconds();
        var msSincePause = _lastPausedAtMs > 0 ? now - _lastPausedAtMs : 0;
        var pauseChange = new BoardEvents.AppPauseChanged(isPaused, IsAdOpen, msSincePause);

        var lastSameChangeAt = isPaused ? _lastPausedAtMs : _lastResumedAtMs;
        // Whoever was told of a pause hears of its end, however soon that comes.
        var isDuplicate = _isPauseReported == isPaused && Math.Abs(now - lastSameChangeAt) <= DuplicatePauseWindowMs;
        if (isDuplicate)
            return;
        _isPauseReported = isPaused;
        if (isPaused)
        {
            _lastPausedAtMs = now;
            Pause();
        }
        else
        {
            _lastResumedAtMs = now;
            Resume(_boardEntity.User);
        }

        EventBus<BoardEvents.AppPauseChanged>.Raise(pauseChange);
    }

    private void Pause()
    {
        LogManager.LogAlways("RibbonRoom paused");
        // Under the lock the stored record is already another one.
        if (SaveWorker.Instance is { IsLocked: false })
            Store.SetString(ClockStateKey, _clockChangeDetector.SavedState);
        NotificationScheduler.ScheduleNotifications(usesTestDelay: false);
        PopupManager.OnApplicationPause();
        MasterFeatureHandler.GeneratedTaskHandler?.OnApplicationPause();
    }

    private void Resume(UserEntity user)
    {
        LogManager.Log("RibbonRoom resumed");
        GrantOfflineEnergy(user);
        MasterFeatureHandler.GeneratedTaskHandler?.OnApplicationResume();
    }
}

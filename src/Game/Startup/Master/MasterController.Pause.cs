namespace RibbonRoom;

// Minimising the window is a pause; closing it is a pause followed by a last save.
public sealed partial class MasterController : IAppListener
{
    private const int SECOND_RESUME_DELTA = 50,
        LastAnswerSeconds = 2;

    private long _lastPauseMilliSecondTime;
    private long _lastResumeMilliSecondTime;
    private bool _isPauseTold;

    public bool IsAdsOpened { get; set; }

    void IAppListener.OnApplicationPause(bool paused)
    {
        ProcessPause(paused);
        // No frame may follow for a long time, or ever.
        if (paused)
        {
            FinishSaving();
            ShareBeforeLeaving();
        }
    }

    void IAppListener.OnApplicationQuit()
    {
        AdController.Instance?.AnswerBeforeTheEnd();
        FinishSaving();
        // What is under way ends with the process, but goes on where another game begins in the same window.
        if (!_isFollowed)
            Http.AwaitArrival(LastAnswerSeconds, [ApiConfig.SaveEndpoint(), .. EventServer.BatchPaths]);
        EventCollectorService.OnQuit();
    }

    void IAppListener.OnApplicationAway() => NotificationManager.Instance.ShowDue();

    public void ProcessPause(bool pauseStatus)
    {
        if (_boardEntity == null)
            return;
        WatchClock();
        var now = DateUtils.CurrentMillisecond();
        var elapsed = _lastPauseMilliSecondTime > 0 ? now - _lastPauseMilliSecondTime : 0;
        var notice = new BoardEvent.ApplicationPause(pauseStatus, IsAdsOpened, elapsed);

        ref var lastTime = ref pauseStatus ? ref _lastPauseMilliSecondTime : ref _lastResumeMilliSecondTime;
        // Whoever was told of a pause hears of its end, however soon that comes.
        if (_isPauseTold == pauseStatus && Math.Abs(now - lastTime) <= SECOND_RESUME_DELTA)
            return;
        (lastTime, _isPauseTold) = (now, pauseStatus);
        if (pauseStatus)
            Pause();
        else
            Resume(_boardEntity.User);

        EventBus<BoardEvent.ApplicationPause>.Raise(notice);
    }

    private void Pause()
    {
        LogManager.LogToAll("RibbonRoom paused");
        // Under the lock the stored record is already another one.
        if (SaveWorker.Instance is { IsLocked: false })
            Store.SetString(KeyClock, _clock.Memory);
        NotificationScheduler.ScheduleNotifications(immediate: false);
        PopupManager.OnApplicationPause();
        MasterFeatureHandler.BoardTaskHandler?.OnApplicationPause();
    }

    private void Resume(UserEntity user)
    {
        LogManager.Log("RibbonRoom resumed");
        ProcessOfflineEnergyGain(user);
        MasterFeatureHandler.BoardTaskHandler?.OnApplicationResume();
    }
}

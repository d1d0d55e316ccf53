namespace RibbonRoom;

// The course of a turn: its content arrives, the player starts it, it ends, and its farewell closes it for good.
public abstract partial class RecurringEventHandlerBase
{
    public string GetConfiguredContentLabel() => Config.ContentLabel;

    public void StartEvent()
    {
        RecurringEventEntity.IsStarted = true;
        EventState = EventState.Active;
        OnEventStarted();
        AddEventPointsToActiveTasks();
        ReportTaskStripIconShown();
        SaveBoard();
    }

    /// <summary>The invitation is shown: the turn begins, or else the lessons that lead into it.</summary>
    public void StartEventOrTutorial()
    {
        MarkTeaserAsShown();
        MarkStartPopupAsShown();
        if (!IsTutorialCompleted && !User.TempLevelUpPopupInfo.Set)
        {
            OnTutorialStarted();
            Lessons.StartFeatureTutorialWithoutPause(this);
            return;
        }
        // A lesson would wait for the level's chest, and the event with it.
        if (!IsTutorialCompleted)
            Lessons.MarkCompleted(MainTutorialStep);
        StartEvent();
    }

    /// <summary>The turn ends. Who took part, or was just being taught, is told so; for all others it is gone without a word.</summary>
    public void FinishEvent(FeatureEndType featureEndType)
    {
        // The last claim ends the turn, and so does the way to its farewell.
        if (!IsMonitoringEventRun && EventState == EventState.Finished)
            return;
        _wasInTutorialAtEnd = IsTutorialRunning;
        EndEventRun(featureEndType);
        if (_wasInTutorialAtEnd)
            TutorialController.Instance.CancelSequence();
        // An open popup of the event goes, and the farewell takes its place.
        EventBus<RecurringEvent.EventFinished>.Raise(new(featureEndType, this));
        if (!HasPlayerJoined)
            FinishEvent();
    }

    /// <summary>The farewell has been shown: the turn is over for good.</summary>
    public void FinishEvent()
    {
        _wasInTutorialAtEnd = false;
        OnFinishedCompletely();
        SaveBoard();
        Deactivate();
        GetMasterFeatureHandler().RequestCalendarUpdate();
    }

    /// <summary>The content is there: the event appears where it belongs in its present state.</summary>
    protected virtual void OnContentLoaded()
    {
        LogManager.LogAlways($"Recurring Event OnReceiveAddressable started {ID}");
        IsMonitoringEventRun = true;
        UpdateEventState();
        IsInitialized = true;
        if (EventState == EventState.Finished)
            EndEventRun(AreAllRewardsClaimed() ? FeatureEndType.MaxReached : FeatureEndType.TimeOut);
        OnInitialized();
        AddEventPointsToActiveTasks();
        LogManager.LogAlways($"Recurring Event OnReceiveAddressable finished {ID}");
    }

    /// <summary>A turn that the player took no part in just ends.</summary>
    protected virtual bool ShouldShowEndPopup(RecurringEventEntity savedEvent) => savedEvent.IsStarted;

    protected virtual void OnFinishedCompletely() => RecurringEventEntity.IsFinishedCompletely = true;

    private void EndEventRun(FeatureEndType featureEndType)
    {
        IsMonitoringEventRun = false;
        EventState = EventState.Finished;
        OnEventFinished(featureEndType);
        RemoveEventPointsFromActiveTasks();
    }

    private string ContentPackLabel => GetConfiguredContentLabel() is { Length: > 0 } label ? label : ContentDownloader.GetFeatureLabel(ID);

    /// <summary>The turn is yet to come, or the player too young: she may be offline when it begins for her.</summary>
    private void DownloadContentInAdvance()
    {
        var isYoung = User.Level < Config.MinimumLevelForTeaserShow;
        MasterController.Instance?.ContentDownloader.AddRequest(
            new(ID, ContentPackLabel)
            {
                ContentDownloadType = isYoung ? ContentDownloadType.Background : ContentDownloadType.SplashBackground,
                DownloadTrigger = ContentDownloader.Level2GreaterCameraRequest,
                Priority = isYoung ? ContentDownloadPriority.Unimportant : ContentDownloadPriority.RecurringEventFirst,
                ContentNeededTime = Config.TeaserStartTime,
            }
        );
    }

    private void RequestContent()
    {
        var label = ContentPackLabel;
        var downloader = MasterController.Instance.ContentDownloader;
        downloader.AddRequest(
            new(ID, label)
            {
                // Whoever has begun the event does not play without it: the board would take its items for unknown ones.
                ContentDownloadType = IsStarted ? ContentDownloadType.SplashForce : ContentDownloadType.Immediately,
                DownloadTrigger = ContentDownloader.Level2GreaterCameraRequest,
                Priority = ContentDownloadPriority.RecurringEventFirst,
                ContentNeededTime = Config.TeaserStartTime,
                OnCompleted = OnContentDownloaded,
            }
        );
        if (!downloader.IsDownloaded(label))
            Deactivate();
    }

    private void OnContentDownloaded()
    {
        var isLoaded = TryLoadContent();
        if (isLoaded)
            OnContentLoaded();
        else
            Deactivate();
    }

    /// <summary>Nobody finds the event any more. The calendar wakes it for its next turn.</summary>
    private void Deactivate() => IsMonitoringEventRun = IsInitialized = false;
}

namespace RibbonRoom;

// The course of an event run, from its teaser to its end. An event run is one occurrence of the event in the calendar.
public abstract partial class RecurringEventHandlerBase
{
    /// <summary>
    /// True if the handler checks whether the event must start or end. False after the end, and while the content is being downloaded.
    /// </summary>
    public bool IsCheckingEventTimes =>
        EventState switch
        {
            RecurringEventState.BeforeTeaser or RecurringEventState.NonEligible => true,
            RecurringEventState.Finished => false,
            _ => IsAvailable,
        };

    /// <summary>True from the teaser until the event run is closed.</summary>
    public bool IsInProgress => IsAvailable && EventState >= RecurringEventState.Teaser && !CurrentRun.IsClockSetBackToPreviousRun;

    /// <summary>
    /// False if the event was switched off in the configuration. Its handler only remains for the end popup of the last run.
    /// </summary>
    protected virtual bool CanStartNextEventRun => !Config.Disable;

    /// <summary>True if the player took part in the event run, and therefore gets an end popup.</summary>
    protected virtual bool HasPlayerTakenPart => CurrentRun.HasPlayerStarted;

    /// <summary>Loads the current event run. Called at the start of the game, and again when the times of the event have changed.</summary>
    public override void Initialize()
    {
        IsAvailable = false;
        CurrentRun.LoadSave();
        UpdateEventState();

        // If the system clock was set back, an event that has already started may seem to start in the future. Its content is still loaded,
        // because the board needs it for the event's items.
        var hasPlayerStartedRun = CurrentRun.IsScheduledRunSaved && CurrentRun.HasPlayerStarted;
        var isWaitingForTeaser = EventState == RecurringEventState.BeforeTeaser && !hasPlayerStartedRun;
        if (isWaitingForTeaser || EventState == RecurringEventState.NonEligible)
        {
            var isPlayerLevelTooLow = playerSave.User.Level < Config.MinimumLevelForTeaserShow;
            _contentLoader.DownloadInAdvance(CurrentRun.Schedule, isPlayerLevelTooLow);
        }
        else if (EventState != RecurringEventState.Finished)
            PrepareEventRun();
        else if (!CurrentRun.IsSaved || CurrentRun.SavedEvent.IsFinishedCompletely)
            DeactivateEvent();
        else if (HasPlayerTakenPart)
            PrepareEventRun();
        else
            CloseEventRun();
    }

    private void PrepareEventRun()
    {
        CurrentRun.PrepareSave();
        _contentLoader.RequestPack(CurrentRun.Schedule, CurrentRun.HasPlayerStarted, OnContentDownloaded);
    }

    private void OnContentDownloaded()
    {
        var isLoaded = _contentLoader.TryLoad(CurrentRun.Schedule);
        if (isLoaded)
            ShowEventInCurrentState();
        else
            DeactivateEvent();
    }

    private void ShowEventInCurrentState()
    {
        LogManager.LogAlways($"Recurring Event OnReceiveAddressable started {ID}");
        UpdateEventState();
        IsAvailable = true;
        if (EventState == RecurringEventState.Finished)
            ApplyEndOfEvent(Progress.AreAllStepsCompleted ? EventEndReason.MaxReached : EventEndReason.TimeOut);
        OnInitialized();
        (this as IEventWithTaskPoints)?.ShowPointsOnTasks(playerSave.BoardTask.ActiveTasks);
        LogManager.LogAlways($"Recurring Event OnReceiveAddressable finished {ID}");
    }

    public override void UpdateFeature()
    {
        if (!IsCheckingEventTimes)
            return;
        if (IsActive)
            UpdateEveryFrameWhileActive();
        switch (CurrentRun.FindDueChange())
        {
            case EventRunChange.Announced:
                Initialize();
                break;
            case EventRunChange.StateChanged:
                UpdateEventState();
                break;
            case EventRunChange.TimeOver:
                FinishEvent(EventEndReason.TimeOut);
                break;
        }
    }

    /// <summary>Starts the event again if the player has finished its previous run.</summary>
    public override void OnCalendarWeekPartEnded()
    {
        if (CanStartNextEventRun && (!IsAvailable || !CurrentRun.IsScheduledRunSaved) && !CurrentRun.Schedule.HasEnded)
            Initialize();
    }

    public override void OnTutorialFinished() => StartEvent();

    public void StartEvent()
    {
        CurrentRun.Start();
        OnEventStarted();
        (this as IEventWithTaskPoints)?.ShowPointsOnTasks(playerSave.BoardTask.ActiveTasks);
        ReportTaskStripIconShown();
        SavePlayerData();
    }

    protected void UpdateEventState() => CurrentRun.UpdateState(CurrentRun.IsScheduledRunSaved && HasPlayerTakenPart);

    /// <summary>Hides the event until its content is downloaded or its next run starts.</summary>
    private void DeactivateEvent() => IsAvailable = false;

    /// <summary>Called when the content is loaded and the event may begin.</summary>
    protected virtual void OnInitialized() { }

    /// <summary>Called when the tutorial starts, which leads into the player's first event run.</summary>
    protected internal virtual void OnTutorialStarted() { }

    /// <summary>Called when the player has started the event.</summary>
    protected virtual void OnEventStarted() { }

    /// <summary>Called in every frame on the main board, while the event is active.</summary>
    protected virtual void UpdateEveryFrameWhileActive() { }

    protected virtual void ReportTaskStripIconShown() =>
        EventRaiser.ReportScreenElementShown(new(AnalyticsEvents.ScreenElement.TaskStripIconType, Content.CodeName));
}

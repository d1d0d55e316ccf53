namespace RibbonRoom;

// Manages the course of an event run, from the start to the end popup, which closes the run.
public abstract partial class RecurringEventHandlerBase
{
    public void StartEvent()
    {
        SavedEvent.IsStarted = true;
        EventState = RecurringEventState.Active;
        OnEventStarted();
        AddEventPointsToTaskRewards();
        ReportTaskStripIconShown();
        SavePlayerData();
    }

    /// <summary>Starts the event, or its tutorial if that must come first.</summary>
    public void StartEventOrTutorial()
    {
        MarkTeaserAsShown();
        MarkStartPopupAsShown();
        if (IsTutorialCompleted)
        {
            StartEvent();
            return;
        }
        var mustTutorialWaitForLevelUpPopup = User.IsLevelUpPending();
        if (mustTutorialWaitForLevelUpPopup)
        {
            SkipTutorialAndStartEvent();
            return;
        }
        OnTutorialStarted();
        Tutorials.StartFeatureTutorialWithoutPause(this);
    }

    private void SkipTutorialAndStartEvent()
    {
        // Skips the tutorial and starts the event at once. Otherwise neither could start: the tutorial must wait until the player has
        // opened the level-up chest, and the event must wait for the tutorial.
        Tutorials.MarkStepCompleted(TutorialId);
        StartEvent();
    }

    /// <summary>
    /// Ends the event run. Only players who took part or were in the tutorial get an end popup. If the player ends the event by claiming its
    /// last reward, the claim is completed first.
    /// </summary>
    public void FinishEvent(EventEndReason endReason) => SaveChanges.RunWhenComplete(() => EndEventRun(endReason));

    private void EndEventRun(EventEndReason endReason)
    {
        // This method is called for the last claim and again for the end popup, so the second call must do nothing.
        var hasRunAlreadyEnded = !IsCheckingEventTimes && EventState == RecurringEventState.Finished;
        if (hasRunAlreadyEnded)
            return;
        _hasEndedDuringTutorial = IsTutorialRunning;
        ApplyEndOfEvent(endReason);
        if (_hasEndedDuringTutorial)
            TutorialController.Instance.CancelFeatureTutorial();
        // If a popup of the event is open, it receives this message and decides whether to close.
        EventBus<RecurringEvent.EventFinished>.Raise(new(endReason, this));
        // For players who have joined the event, the end popup closes the event run.
        if (!HasPlayerJoinedEvent)
            CloseEventRun();
    }

    /// <summary>Closes the event run for good, after its end popup or if the player gets no end popup.</summary>
    public void CloseEventRun()
    {
        _hasEndedDuringTutorial = false;
        MarkEventRunAsClosed();
        SavePlayerData();
        DeactivateEvent();
        GetFeatureManager().RequestEventScheduleUpdate();
    }

    /// <summary>Shows the event in its current state, now that its content is loaded.</summary>
    protected virtual void OnContentLoaded()
    {
        LogManager.LogAlways($"Recurring Event OnReceiveAddressable started {ID}");
        IsCheckingEventTimes = true;
        UpdateEventState();
        IsInitialized = true;
        if (EventState == RecurringEventState.Finished)
            ApplyEndOfEvent(Progress.AreAllStepsCompleted ? EventEndReason.MaxReached : EventEndReason.TimeOut);
        OnInitialized();
        AddEventPointsToTaskRewards();
        LogManager.LogAlways($"Recurring Event OnReceiveAddressable finished {ID}");
    }

    /// <summary>True if the player took part in the event run, and therefore gets an end popup.</summary>
    protected virtual bool HasPlayerTakenPart(RecurringEventEntity savedEvent) => savedEvent.IsStarted;

    protected virtual void MarkEventRunAsClosed() => SavedEvent.IsFinishedCompletely = true;

    private void ApplyEndOfEvent(EventEndReason endReason)
    {
        IsCheckingEventTimes = false;
        EventState = RecurringEventState.Finished;
        OnEventFinished(endReason);
        RemoveEventPointsFromTaskRewards();
    }

    /// <summary>Hides the event until its content is downloaded or its next run starts.</summary>
    private void DeactivateEvent() => IsCheckingEventTimes = IsInitialized = false;
}

namespace RibbonRoom;

// Determines the event's state, and whether the save belongs to the current event run. An event run is one occurrence of the event in the
// calendar.
public abstract partial class RecurringEventHandlerBase
{
    /// <summary>
    /// True if the save belongs to the event run that the calendar lists. Until that run begins, the save still contains the previous run.
    /// </summary>
    private bool IsSavedEventRunCurrent => _savedEvent?.BelongsToEventRun(ScheduledRun.StartMs) == true;

    /// <summary>True if the handler checks whether the event must start or end. False between two event runs.</summary>
    public bool IsCheckingEventTimes { get; private set; }

    public override void Initialize()
    {
        if (IsInitialized)
            return;
        if (playerSave.FeatureEntity!.TryFindRecurringEventEntity(ID, out var savedEvent))
            LoadSavedEventRun(savedEvent);
        var hasSavedEvent = savedEvent != null;
        UpdateEventState();

        // If the system clock was set back, an event that has already started may seem to start in the future. Its content is still loaded,
        // because the board needs it for the event's items.
        var hasPlayerStartedRun = IsSavedEventRunCurrent && HasEventStarted;
        var isWaitingForTeaser = EventState == RecurringEventState.BeforeTeaser && !hasPlayerStartedRun;
        if (isWaitingForTeaser || EventState == RecurringEventState.NonEligible)
        {
            IsCheckingEventTimes = true;
            _contentPack.DownloadInAdvance(ScheduledRun, isPlayerLevelTooLow: User.Level < Config.MinimumLevelForTeaserShow);
            return;
        }
        if (EventState == RecurringEventState.Finished)
            PrepareEndPopupOrDeactivate(hasSavedEvent);
        else
            PrepareEventRun(hasSavedEvent);
    }

    private void PrepareEndPopupOrDeactivate(bool hasSavedEvent)
    {
        if (!hasSavedEvent || SavedEvent.IsFinishedCompletely)
            DeactivateEvent();
        else if (HasPlayerTakenPart(SavedEvent))
            PrepareEventRun(hasSavedEvent: true);
        else
            CloseEventRun();
    }

    private void PrepareEventRun(bool hasSavedEvent)
    {
        if (!hasSavedEvent)
            SaveNewEventRun();
        if (string.IsNullOrEmpty(SavedEvent.ContentLabel))
            SavedEvent.ContentLabel = ScheduledRun.ContentLabel;
        if (EventState is RecurringEventState.EligibleOnlyTeaser or RecurringEventState.Teaser)
            UpdateSavedRewardsFromConfig();
        IsCheckingEventTimes = true;
        RequestContentPack();
    }

    /// <summary>Updates the saved steps from the config, which may change until the event run begins.</summary>
    private void UpdateSavedRewardsFromConfig()
    {
        LogManager.Log($"Recurring Event {ID} SetVeskRewards called again while in state {EventState}");
        SavedEvent.SavedActiveRewards = Config.Rewards;
    }

    public override void UpdateFeature()
    {
        if (!IsCheckingEventTimes)
            return;
        switch (EventState)
        {
            case RecurringEventState.NonEligible when User.Level >= Config.MinimumLevelForTeaserShow:
            case RecurringEventState.BeforeTeaser when MsUntilTeaser < 0:
                ReinitializeAfterEventTimesChanged();
                break;
            case RecurringEventState.EligibleOnlyTeaser
            or RecurringEventState.Teaser
            or RecurringEventState.StartTime when IsEndTimePassed():
                FinishEvent(EventEndReason.TimeOut);
                break;
            case RecurringEventState.EligibleOnlyTeaser when User.Level >= Config.MinimumLevel:
            case RecurringEventState.Teaser when IsStartTimePassed():
                UpdateEventState();
                break;
            case RecurringEventState.Active:
                UpdateEveryFrameWhileActive();
                if (IsEndTimePassed())
                    FinishEvent(EventEndReason.TimeOut);
                break;
        }
    }

    /// <summary>True from the teaser until the event run is closed.</summary>
    public bool IsInProgress =>
        IsInitialized
        && EventState >= RecurringEventState.Teaser
        && !RecurringEventStateRules.IsClockSetBackToPreviousRun(ScheduledRun, playerSave.FeatureEntity!.FindPreviousEventRun(ID));

    /// <summary>
    /// False if the event was switched off in the configuration. Its handler only remains for the end popup of the last run.
    /// </summary>
    protected virtual bool CanStartNextEventRun => !Config.Disable;

    public void OnCalendarWeekPartEnded()
    {
        if (CanStartNextEventRun && (!IsInitialized || !IsSavedEventRunCurrent) && !IsEndTimePassed())
            ReinitializeAfterEventTimesChanged();
    }

    /// <summary>Determines the state again, because the event's times have changed.</summary>
    public void ReinitializeAfterEventTimesChanged()
    {
        IsInitialized = false;
        Initialize();
    }

    /// <summary>
    /// Sets the state according to the time and the player's level. The level is ignored if the player has already joined the event.
    /// </summary>
    public void UpdateEventState() => EventState = DetermineEventState();

    private RecurringEventState DetermineEventState()
    {
        var takesPartInThisRun = IsSavedEventRunCurrent && HasPlayerTakenPart(SavedEvent);
        return RecurringEventStateRules.DetermineState(
            Config,
            ScheduledRun,
            _savedEvent,
            User.Level,
            takesPartInThisRun,
            areAllRewardsClaimed: takesPartInThisRun && Progress.AreAllStepsCompleted
        );
    }

    /// <summary>For cheats: restarts the event run.</summary>
    public void RestartEventRun()
    {
        SaveNewEventRun();
        ReinitializeAfterEventTimesChanged();
    }

    /// <summary>
    /// Announces the event again after the player has completed it, for events that can be completed several times in one run. The player
    /// must then start it again.
    /// </summary>
    public void AnnounceEventAgain()
    {
        LogManager.LogAlways($"Recurring Event CycleEvent started {ID}");
        _wasStartPopupShownThisSession = false;
        SavedEvent.IsStarted = false;
        UpdateEventState();
        IsCheckingEventTimes = true;
        var canBeAnnounced = EventState is RecurringEventState.Teaser or RecurringEventState.StartTime;
        if (canBeAnnounced)
        {
            LogManager.LogAlways($"Recurring Event  CycleEvent finished {ID}");
            CompleteInitialization();
        }
    }

    private void CompleteInitialization()
    {
        IsInitialized = true;
        UpdateFeature();
        OnInitialized();
        AddEventPointsToTaskRewards();
    }

    /// <summary>True if the teaser was shown, the event is active, or its end popup is still due.</summary>
    private bool ShouldShowHomeIcon() =>
        EventState switch
        {
            RecurringEventState.EligibleOnlyTeaser or RecurringEventState.Teaser => _savedEvent is { IsTeaserShown: true },
            RecurringEventState.StartTime or RecurringEventState.Active => true,
            RecurringEventState.Finished => _savedEvent is { IsFinishedCompletely: false },
            _ => false,
        };

    public void MarkTeaserAsShown()
    {
        SavedEvent.IsTeaserShown = true;
        SavePlayerData();
    }

    private void LoadSavedEventRun(RecurringEventEntity savedEvent)
    {
        UseSavedEvent(savedEvent);
        var hasAnotherRunBegun = !IsSavedEventRunCurrent && MsUntilTeaser < 1 && !IsEndTimePassed();
        if (hasAnotherRunBegun)
            SwitchToCurrentEventRun(savedEvent);
        // A wrong system clock or a changed configuration can end an event run too early. The run then continues with the saved progress.
        var canRunContinue = IsSavedEventRunCurrent && !IsEndTimePassed() && !Progress.AreAllStepsCompleted;
        if (canRunContinue)
            SavedEvent.IsFinishedCompletely = false;
    }

    private void SwitchToCurrentEventRun(RecurringEventEntity previousRun)
    {
        UseSavedEvent(playerSave.FeatureEntity!.SwitchToEventRunStartingAt(previousRun, ScheduledRun.StartMs) ?? previousRun);
        if (!IsSavedEventRunCurrent)
            SaveNewEventRun();
    }

    private void UseSavedEvent(RecurringEventEntity savedEvent) => (_savedEvent, _progress) = (savedEvent, new(savedEvent, Config));

    /// <summary>Starts a new event run in the save and resets everything from the previous run.</summary>
    private void SaveNewEventRun()
    {
        UseSavedEvent(playerSave.FeatureEntity!.StartNewEventRun(Config, ScheduledRun));
        _wasStartPopupShownThisSession = false;
        SavePlayerData();
        LogManager.Log($"Recurring Event new entity {ID} : remaining time to end: {MsUntilEnd}");
    }

    public long MsUntilTeaser => ScheduledRun.TeaserStartMs - DateUtils.GetCurrentUnixMilliseconds();
    public long MsUntilStart => ScheduledRun.StartMs - DateUtils.GetCurrentUnixMilliseconds();
    public long MsUntilEnd => ScheduledRun.EndMs - DateUtils.GetCurrentUnixMilliseconds();

    /// <summary>The time that the event's icons count down.</summary>
    public long MsUntilNextStartOrEnd =>
        EventState switch
        {
            // Ended events have no countdown, because the schedule already contains the next event run.
            RecurringEventState.StartTime or RecurringEventState.Active => MsUntilEnd,
            RecurringEventState.Teaser => MsUntilStart,
            RecurringEventState.EligibleOnlyTeaser => IsStartTimePassed() ? MsUntilEnd : MsUntilStart,
            _ => 0,
        };

    public bool IsStartTimePassed() => MsUntilStart < 0;

    public bool IsEndTimePassed() => MsUntilEnd < 0;
}

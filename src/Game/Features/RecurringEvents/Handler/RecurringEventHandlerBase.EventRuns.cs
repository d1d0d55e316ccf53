namespace RibbonRoom;

// Which state the event is in, and which turn the saved record belongs to.
public abstract partial class RecurringEventHandlerBase
{
    /// <summary>The saved record is of the turn that the calendar names. Until that begins, it stays what it was.</summary>
    private bool IsSavedRunCurrent => _recurringEventEntity?.IsOfEventRun(Config.StartTime) == true;

    /// <summary>It watches its turn. Between two turns it sleeps, and so it does once it has ended.</summary>
    public bool IsMonitoringEventRun { get; private set; }

    public override void Initialize()
    {
        if (IsInitialized)
            return;
        if (boardEntity.FeatureEntity!.TryFindRecurringEventEntity(ID, out var saved))
            saved = UseSavedRun(saved);
        UpdateEventState();

        // A clock that was set back takes nobody's things away: without the content the board would not know them.
        var isBeforeTeaser = EventState == EventState.BeforeTeaser && !(IsSavedRunCurrent && IsStarted);
        if (isBeforeTeaser || EventState == EventState.NonEligible)
        {
            IsMonitoringEventRun = true;
            DownloadContentInAdvance();
            return;
        }
        if (EventState == EventState.Finished)
        {
            if (saved == null || saved.IsFinishedCompletely)
            {
                Deactivate();
                return;
            }
            if (!ShouldShowEndPopup(saved))
            {
                FinishEvent();
                return;
            }
        }

        if (saved == null)
            StartNewSavedRun();
        if (string.IsNullOrEmpty(RecurringEventEntity.ContentLabel))
            RecurringEventEntity.ContentLabel = Config.ContentLabel;
        // The steps may have been changed before the turn began.
        if (EventState is EventState.EligibleOnlyTeaser or EventState.Teaser)
        {
            LogManager.Log($"Recurring Event {ID} SetVeskRewards called again while in state {EventState}");
            RecurringEventEntity.SavedActiveRewards = Config.Rewards;
        }
        IsMonitoringEventRun = true;
        RequestContent();
    }

    public override void UpdateFeature()
    {
        if (!IsMonitoringEventRun)
            return;
        switch (EventState)
        {
            case EventState.NonEligible when User.Level >= Config.MinimumLevelForTeaserShow:
            case EventState.BeforeTeaser when MsUntilTeaser < 0:
                Reinitialize();
                break;
            case EventState.EligibleOnlyTeaser or EventState.Teaser or EventState.StartTime when HasTimeRunOut():
                FinishEvent(FeatureEndType.TimeOut);
                break;
            case EventState.EligibleOnlyTeaser when User.Level >= Config.MinimumLevel:
            case EventState.Teaser when IsStartTimePassed():
                UpdateEventState();
                break;
            case EventState.Active:
                UpdateWhileActive();
                if (HasTimeRunOut() && IsActive)
                    FinishEvent(FeatureEndType.TimeOut);
                break;
        }
    }

    /// <summary>An event that is settled waits for the next turn; it may get another one in the same week.</summary>
    public bool IsInProgress => IsInitialized && EventState >= EventState.Teaser && !IsPreviousEventRunActive;

    /// <summary>The clock was set back by weeks, and the turn runs that she had left for this one.</summary>
    private bool IsPreviousEventRunActive
    {
        get
        {
            if (MsUntilTeaser <= 0)
                return false;
            var previousRun = boardEntity.FeatureEntity!.FindPreviousEventRun(ID);
            return previousRun != null
                && FeatureCalendarResolver.IsActiveForPlayer(
                    previousRun.StartUnix,
                    previousRun.EndUnix,
                    isEndPopupPending: false,
                    DateUtils.GetCurrentMilliseconds()
                );
        }
    }

    /// <summary>One that was switched off stays only for its last farewell.</summary>
    protected virtual bool CanRunAgain => !Config.Disable;

    public void OnCalendarPartEnded()
    {
        if (CanRunAgain && (!IsInitialized || !IsSavedRunCurrent) && !HasTimeRunOut())
            Reinitialize();
    }

    /// <summary>The event's times have changed: it finds its state anew.</summary>
    public void Reinitialize()
    {
        IsInitialized = false;
        Initialize();
    }

    /// <summary>The level is asked only of who has not joined.</summary>
    public void UpdateEventState() => EventState = GetStateByTimeAndLevel();

    private EventState GetStateByTimeAndLevel()
    {
        if (HasTimeRunOut())
            return EventState.Finished;
        if (MsUntilTeaser >= 1)
            return EventState.BeforeTeaser;

        var takesPartInThisRun = IsSavedRunCurrent && ShouldShowEndPopup(RecurringEventEntity);
        if (takesPartInThisRun)
        {
            if (AreAllRewardsClaimed())
                return EventState.Finished;
            return IsStarted ? EventState.Active : EventState.StartTime;
        }

        if (User.Level < Config.MinimumLevelForTeaserShow)
            return EventState.NonEligible;
        if (User.Level < Config.MinimumLevel)
            return EventState.EligibleOnlyTeaser;
        if (MsUntilStart >= 1)
            return EventState.Teaser;
        return _recurringEventEntity == null ? EventState.None : EventState.StartTime;
    }

    /// <summary>For cheats: the turn begins as if it had just come.</summary>
    public void RestartEventRun()
    {
        StartNewSavedRun();
        Reinitialize();
    }

    /// <summary>For an event with several turns in one week: the next one begins at once.</summary>
    public void StartNextCycle()
    {
        LogManager.LogAlways($"Recurring Event CycleEvent started {ID}");
        RecurringEventEntity.IsStarted = _wasStartPopupShown = false;
        UpdateEventState();
        IsMonitoringEventRun = true;
        if (EventState is not (EventState.Teaser or EventState.StartTime))
            return;
        LogManager.LogAlways($"Recurring Event  CycleEvent finished {ID}");
        IsInitialized = true;
        UpdateFeature();
        OnInitialized();
        AddEventPointsToActiveTasks();
    }

    /// <summary>One that runs has an icon, invited or not. One that is yet to come is announced first.</summary>
    private bool ShouldShowHomeIcon() =>
        EventState switch
        {
            EventState.EligibleOnlyTeaser or EventState.Teaser => _recurringEventEntity is { IsTeaserShown: true },
            EventState.StartTime or EventState.Active => true,
            EventState.Finished => _recurringEventEntity is { IsFinishedCompletely: false },
            _ => false,
        };

    public void MarkTeaserAsShown()
    {
        RecurringEventEntity.IsTeaserShown = true;
        SaveBoard();
    }

    private RecurringEventEntity UseSavedRun(RecurringEventEntity saved)
    {
        _recurringEventEntity = saved;
        var hasAnotherRunBegun = !IsSavedRunCurrent && MsUntilTeaser < 1 && !HasTimeRunOut();
        if (hasAnotherRunBegun)
        {
            var otherSavedRun = boardEntity.FeatureEntity!.SwitchEventRun(saved, Config.StartTime);
            if (otherSavedRun != null)
                _recurringEventEntity = otherSavedRun;
            if (!IsSavedRunCurrent)
                StartNewSavedRun();
        }
        // A wrong clock or a switch can end a turn too early. That is taken back, and she goes on where she was.
        if (IsSavedRunCurrent && !HasTimeRunOut() && !AreAllRewardsClaimed())
            RecurringEventEntity.IsFinishedCompletely = false;
        return RecurringEventEntity;
    }

    /// <summary>The one place where a turn begins. Nothing of the last one is left in it.</summary>
    private void StartNewSavedRun()
    {
        var features = boardEntity.FeatureEntity!;
        if (_recurringEventEntity == null)
        {
            _recurringEventEntity = new() { ID = ID };
            features.RecurringEventEntities.Add(_recurringEventEntity);
        }
        RecurringEventEntity.StartNewRun(Config);
        features.ResetExtraEntity(ID);
        _wasStartPopupShown = false;
        SaveBoard();
        LogManager.Log($"Recurring Event new entity {ID} : remaining time to end: {MsUntilEnd}");
    }
}

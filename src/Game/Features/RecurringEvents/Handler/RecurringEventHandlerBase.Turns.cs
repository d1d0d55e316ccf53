namespace VevazAzovaz.RecurringEvents;

// Which state the event is in, and which turn the saved record belongs to.
public abstract partial class RecurringEventHandlerBase
{
    private bool _oldTurnWaitsForFarewell;

    public override void Initialize()
    {
        SetState();
        if (EventState == EventState.NonEligible)
        {
            ActivateProcessing();
            FetchAhead();
            return;
        }
        if (IsInitialized)
            return;
        if (!boardEntity.FeatureEntity!.TryFindRecurringEventEntity(ID, out var saved))
            InitializeFirstTurn();
        else
            InitializeFrom(saved);
    }

    public override void Process()
    {
        if (!IsProcessing || IsNewCycleArrivedSession)
            return;
        switch (EventState)
        {
            case EventState.NonEligible when User.Level >= ModelData.MinimumLevelForTeaserShow:
            case EventState.BeforeTeaser when RemainingTimeToTeaser < 0:
                IsInitialized = false;
                Initialize();
                break;
            case EventState.EligibleOnlyTeaser or EventState.Teaser or EventState.StartTime when IsTimeOut():
                FinishEvent(FeatureEndType.TimeOut);
                break;
            case EventState.EligibleOnlyTeaser when User.Level >= ModelData.MinimumLevel:
            case EventState.Teaser when IsStartTimePassed():
                SetState();
                ArrangePopups();
                break;
            case EventState.Active:
                ActiveUpdate();
                if (IsTimeOut() && IsActive)
                    FinishEvent(FeatureEndType.TimeOut);
                break;
        }
    }

    /// <summary>An event that is settled waits for the next turn; it may get another one in the same week.</summary>
    public bool IsUnderWay => IsInitialized && EventState >= EventState.Teaser;

    public void OnCalendarPartEnded()
    {
        if (!IsInitialized && !IsTimeOut())
            Restart();
    }

    /// <summary>The event's times have changed: it finds its state anew.</summary>
    public void Restart()
    {
        // What was to be said about the old times is said anew.
        PopupManager.RemoveRecurringEventLocationPopupRequests(ID);
        IsInitialized = false;
        Initialize();
    }

    public void SetState()
    {
        var level = User.Level;
        EventState =
            IsTimeOut() ? EventState.Finished
            : RemainingTimeToTeaser >= 1 ? EventState.BeforeTeaser
            : level < ModelData.MinimumLevelForTeaserShow ? EventState.NonEligible
            : level < ModelData.MinimumLevel ? EventState.EligibleOnlyTeaser
            : RemainingTimeToStart >= 1 ? EventState.Teaser
            : _recurringEventEntity == null ? EventState.None
            : !IsStarted ? EventState.StartTime
            : IsAllRewardsClaimed() ? EventState.Finished
            : EventState.Active;
    }

    /// <summary>The old turn's farewell has closed: the one that the calendar names begins.</summary>
    public void InitializeForNewCycle()
    {
        LogManager.LogAll($"Recurring Event InitializeForNewCycle started {ID}");
        IsNewCycleArrivedSession = _oldTurnWaitsForFarewell = false;
        CreateNewCycleEntity();
        IsInitialized = false;
        Initialize();
    }

    /// <summary>For an event with several turns in one week: the next one begins at once.</summary>
    public void CycleCompleted()
    {
        LogManager.LogAll($"Recurring Event CycleEvent started {ID}");
        EventBus<RecurringEvent.EventCycle>.Raise(new(ID));
        RecurringEventEntity.IsStarted = _wasStartShown = false;
        SetState();
        ActivateProcessing();
        if (EventState is not (EventState.Teaser or EventState.StartTime))
            return;
        IsInitialized = true;
        Process();
        FinishInitialize();
        AddEventPointsToActiveTasks();
    }

    /// <summary>One that runs has an icon, invited or not. One that is yet to come is announced first.</summary>
    private bool IsEventReadyToShowIcon() =>
        EventState switch
        {
            EventState.EligibleOnlyTeaser or EventState.Teaser => _recurringEventEntity is { IsTeaserShown: true },
            EventState.StartTime or EventState.Active => true,
            EventState.Finished => _recurringEventEntity is { IsFinishedCompletely: false },
            _ => false,
        };

    public void SetTeaserShown()
    {
        RecurringEventEntity.IsTeaserShown = true;
        SaveBoard();
    }

    /// <summary>How the event's record is made. One with records of its own makes them here as well.</summary>
    protected virtual void CreateEntity()
    {
        _recurringEventEntity = new(ID, ModelData);
        boardEntity.FeatureEntity!.RecurringEventEntities.Add(_recurringEventEntity);
    }

    protected virtual void ResetEntity() => RecurringEventEntity.ResetEntity(ModelData);

    protected virtual void SetSavedEntity(RecurringEventEntity saved) => _recurringEventEntity = saved;

    protected virtual void SetCurrentRewardDataOnInitialize() => SetCurrentRewardData();

    private void InitializeFirstTurn()
    {
        if (EventState == EventState.Finished)
            Sleep();
        else if (EventState == EventState.BeforeTeaser)
        {
            ActivateProcessing();
            FetchAhead();
        }
        else
        {
            CreateEntity();
            ModelData.SetLocalSaveRewards(RecurringEventEntity);
            SetCurrentRewardDataOnInitialize();
            LoadContent();
        }
    }

    private void InitializeFrom(RecurringEventEntity saved)
    {
        SetSavedEntity(saved);
        // A clock that was wrong can have left a turn that lies ahead.
        IsNewCycleArrivedSession = !saved.IsOfTurn(ModelData.StartTime);
        if (IsNewCycleArrivedSession && !saved.IsFinishedCompletely && IsOwedFarewell(saved))
        {
            // What the player gathered is still to be settled, by the steps of that turn.
            _oldTurnWaitsForFarewell = true;
            ModelData.SetLocalSaveRewards(saved);
            SetCurrentRewardDataOnInitialize();
            LoadContent();
            return;
        }
        if (IsNewCycleArrivedSession)
            CreateNewCycleEntity();
        IsNewCycleArrivedSession = false;
        SetState();

        if (saved.IsFinishedCompletely || (EventState == EventState.Finished && !IsOwedFarewell(saved)))
        {
            Sleep();
            return;
        }
        if (string.IsNullOrEmpty(saved.AddressableLabel))
            saved.AddressableLabel = ModelData.AddressableLabel;
        // The steps may have been changed before the turn began.
        if (EventState is EventState.EligibleOnlyTeaser or EventState.BeforeTeaser or EventState.Teaser)
            saved.SetVeskRewards(ModelData);
        ModelData.SetLocalSaveRewards(saved);
        SetCurrentRewardDataOnInitialize();
        ActivateProcessing();
        // A clock that was set back takes nobody's things away: without the content the board would not know them.
        if (EventState != EventState.BeforeTeaser || IsStarted)
            LoadContent();
        else
            FetchAhead();
    }

    private void CreateNewCycleEntity()
    {
        ModelData.ResetLocalSavedRewards();
        ResetEntity();
        ModelData.SetLocalSaveRewards(RecurringEventEntity);
        _wasStartShown = false;
        SaveBoard();
        LogManager.Log($"Recurring Event new entity {ID} : remaining time to end: {RemainingTimeToEnd}");
    }
}

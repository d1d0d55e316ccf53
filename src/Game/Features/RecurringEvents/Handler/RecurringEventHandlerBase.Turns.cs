namespace RibbonRoom;

// Which state the event is in, and which turn the saved record belongs to.
public abstract partial class RecurringEventHandlerBase
{
    /// <summary>The saved record is of the turn that the calendar names. Until that begins, it stays what it was.</summary>
    private bool IsOwnTurn => _recurringEventEntity?.IsOfTurn(Config.StartTime) == true;

    /// <summary>It watches its turn. Between two turns it sleeps, and so it does once it has ended.</summary>
    public bool IsProcessing { get; private set; }

    public override void Initialize()
    {
        if (IsInitialized)
            return;
        if (boardEntity.FeatureEntity!.TryFindRecurringEventEntity(ID, out var saved))
            saved = TakeUp(saved);
        SetState();
        switch (EventState)
        {
            case EventState.NonEligible:
                IsProcessing = true;
                FetchAhead();
                return;
            // A clock that was set back takes nobody's things away: without the content the board would not know them.
            case EventState.BeforeTeaser when !(IsOwnTurn && IsStarted):
                IsProcessing = true;
                FetchAhead();
                return;
            case EventState.Finished when saved is not { IsFinishedCompletely: false }:
                Sleep();
                return;
            case EventState.Finished when !IsOwedFarewell(saved):
                FinishEvent();
                return;
        }
        if (saved == null)
            BeginRecord();
        if (string.IsNullOrEmpty(RecurringEventEntity.ContentLabel))
            RecurringEventEntity.ContentLabel = Config.ContentLabel;
        // The steps may have been changed before the turn began.
        if (EventState is EventState.EligibleOnlyTeaser or EventState.Teaser)
        {
            LogManager.Log($"Recurring Event {ID} SetVeskRewards called again while in state {EventState}");
            RecurringEventEntity.SavedActiveRewards = Config.Rewards;
        }
        IsProcessing = true;
        AskForContent();
    }

    public override void Process()
    {
        if (!IsProcessing)
            return;
        switch (EventState)
        {
            case EventState.NonEligible when User.Level >= Config.MinimumLevelForTeaserShow:
            case EventState.BeforeTeaser when RemainingTimeToTeaser < 0:
                IsInitialized = false;
                Initialize();
                break;
            case EventState.EligibleOnlyTeaser or EventState.Teaser or EventState.StartTime when IsTimeOut():
                FinishEvent(FeatureEndType.TimeOut);
                break;
            case EventState.EligibleOnlyTeaser when User.Level >= Config.MinimumLevel:
            case EventState.Teaser when IsStartTimePassed():
                SetState();
                break;
            case EventState.Active:
                ActiveUpdate();
                if (IsTimeOut() && IsActive)
                    FinishEvent(FeatureEndType.TimeOut);
                break;
        }
    }

    /// <summary>An event that is settled waits for the next turn; it may get another one in the same week.</summary>
    public bool IsUnderWay => IsInitialized && EventState >= EventState.Teaser && !IsLeftTurnBack;

    /// <summary>The clock was set back by weeks, and the turn runs that she had left for this one.</summary>
    private bool IsLeftTurnBack =>
        RemainingTimeToTeaser > 0
        && boardEntity.FeatureEntity!.FindLeftTurn(ID) is { } left
        && FeatureCalendarResolver.IsHers(left.StartUnix, left.EndUnix, isOwing: false, DateUtils.CurrentMillisecond());

    /// <summary>One that was switched off stays only for its last farewell.</summary>
    protected virtual bool ComesAgain => !Config.Disable;

    public void OnCalendarPartEnded()
    {
        if (ComesAgain && (!IsInitialized || !IsOwnTurn) && !IsTimeOut())
            Restart();
    }

    /// <summary>The event's times have changed: it finds its state anew.</summary>
    public void Restart()
    {
        IsInitialized = false;
        Initialize();
    }

    /// <summary>The level is asked only of who has not joined.</summary>
    public void SetState()
    {
        var level = User.Level;
        EventState =
            IsTimeOut() ? EventState.Finished
            : RemainingTimeToTeaser >= 1 ? EventState.BeforeTeaser
            : IsOwnTurn && IsOwedFarewell(RecurringEventEntity)
                ? IsAllRewardsClaimed() ? EventState.Finished
                    : IsStarted ? EventState.Active
                    : EventState.StartTime
            : level < Config.MinimumLevelForTeaserShow ? EventState.NonEligible
            : level < Config.MinimumLevel ? EventState.EligibleOnlyTeaser
            : RemainingTimeToStart >= 1 ? EventState.Teaser
            : _recurringEventEntity == null ? EventState.None
            : EventState.StartTime;
    }

    /// <summary>For cheats: the turn begins as if it had just come.</summary>
    public void BeginAnew()
    {
        BeginRecord();
        Restart();
    }

    /// <summary>For an event with several turns in one week: the next one begins at once.</summary>
    public void CycleCompleted()
    {
        LogManager.LogToAll($"Recurring Event CycleEvent started {ID}");
        RecurringEventEntity.IsStarted = _wasStartShown = false;
        SetState();
        IsProcessing = true;
        if (EventState is not (EventState.Teaser or EventState.StartTime))
            return;
        LogManager.LogToAll($"Recurring Event  CycleEvent finished {ID}");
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

    private RecurringEventEntity TakeUp(RecurringEventEntity saved)
    {
        _recurringEventEntity = saved;
        if (!IsOwnTurn && RemainingTimeToTeaser < 1 && !IsTimeOut())
        {
            if (boardEntity.FeatureEntity!.ChangeTurn(saved, Config.StartTime) is { } other)
                _recurringEventEntity = saved = other;
            if (!IsOwnTurn)
                BeginRecord();
        }
        // A wrong clock or a switch can end a turn too early. That is taken back, and she goes on where she was.
        if (IsOwnTurn && !IsTimeOut() && !IsAllRewardsClaimed())
            saved.IsFinishedCompletely = false;
        return saved;
    }

    /// <summary>The one place where a turn begins. Nothing of the last one is left in it.</summary>
    private void BeginRecord()
    {
        var features = boardEntity.FeatureEntity!;
        if (_recurringEventEntity == null)
            features.RecurringEventEntities.Add(_recurringEventEntity = new() { ID = ID });
        RecurringEventEntity.Begin(Config);
        features.ForgetExtra(ID);
        _wasStartShown = false;
        SaveBoard();
        LogManager.Log($"Recurring Event new entity {ID} : remaining time to end: {RemainingTimeToEnd}");
    }
}

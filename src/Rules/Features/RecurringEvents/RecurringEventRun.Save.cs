namespace RibbonRoom;

// Loads the saved run, and starts a new one in the save.
public sealed partial class RecurringEventRun
{
    private RecurringEventEntity? _savedEvent;
    private EventStepProgress? _progress;

    /// <summary>False until the first run of the event is announced to the player.</summary>
    public bool IsSaved => _savedEvent != null;

    /// <summary>The saved run. Until the next run is announced, this is the previous one.</summary>
    public RecurringEventEntity SavedEvent => _savedEvent ?? throw new InvalidOperationException($"Event {config.ID} has no saved run");

    /// <summary>The steps of the saved run, and how far the player has come.</summary>
    public EventStepProgress Progress => _progress ?? throw new InvalidOperationException($"Event {config.ID} has no saved run");

    public bool HasPlayerStarted => _savedEvent is { IsStarted: true };

    /// <summary>True if the save belongs to the run that the calendar lists, and not to the previous one.</summary>
    public bool IsScheduledRunSaved => _savedEvent?.BelongsToEventRun(Schedule.StartMs) == true;

    /// <summary>Loads the saved run, if there is one. If another run has begun since then, the save switches to it.</summary>
    public void LoadSave()
    {
        (_savedEvent, _progress) = (null, null);
        if (!playerSave.FeatureEntity!.TryFindRecurringEventEntity(config.ID, out var savedEvent))
            return;
        SetSavedEvent(savedEvent);
        var hasAnotherRunBegun = !IsScheduledRunSaved && Schedule.MsUntilTeaser < 1 && !Schedule.HasEnded;
        if (hasAnotherRunBegun)
            SwitchToScheduledRun(savedEvent);
        // A wrong system clock or a changed configuration can end an event run too early. The run then continues with the saved progress.
        var canRunContinue = IsScheduledRunSaved && !Schedule.HasEnded && !Progress.AreAllStepsCompleted;
        if (canRunContinue)
            SavedEvent.IsFinishedCompletely = false;
    }

    /// <summary>Makes sure that the run is saved. Until the event begins, its steps may still change with the configuration.</summary>
    public void PrepareSave()
    {
        if (!IsSaved)
            StartNewSave();
        if (string.IsNullOrEmpty(SavedEvent.ContentLabel))
            SavedEvent.ContentLabel = Schedule.ContentLabel;
        if (State is not (RecurringEventState.EligibleOnlyTeaser or RecurringEventState.Teaser))
            return;
        LogManager.Log($"Recurring Event {config.ID} SetVeskRewards called again while in state {State}");
        SavedEvent.SavedActiveRewards = config.Rewards;
    }

    /// <summary>Starts a new event run in the save and resets everything from the previous run.</summary>
    public void StartNewSave()
    {
        SetSavedEvent(playerSave.FeatureEntity!.StartNewEventRun(config, Schedule));
        EventRaiser.RequestPlayerDataSave();
        LogManager.Log($"Recurring Event new entity {config.ID} : remaining time to end: {Schedule.MsUntilEnd}");
    }

    private void SwitchToScheduledRun(RecurringEventEntity previousRun)
    {
        SetSavedEvent(playerSave.FeatureEntity!.SwitchToEventRunStartingAt(previousRun, Schedule.StartMs) ?? previousRun);
        if (!IsScheduledRunSaved)
            StartNewSave();
    }

    private void SetSavedEvent(RecurringEventEntity savedEvent) =>
        (_savedEvent, _progress) = (savedEvent, new(savedEvent, config, canClaimSteps));
}

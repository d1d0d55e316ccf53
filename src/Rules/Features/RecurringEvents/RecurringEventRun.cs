namespace RibbonRoom;

/// <summary>A change of an event run that is due because time has passed or the player has reached a level.</summary>
public enum EventRunChange
{
    None,

    /// <summary>The event is announced. Until now, the save may have contained the previous run.</summary>
    Announced,
    StateChanged,
    TimeOver,
}

/// <summary>The current run of a recurring event, or the next one: its times, its state, and the player's save.</summary>
/// <param name="playerSave">The save that contains the run.</param>
/// <param name="config">The event's configuration.</param>
/// <param name="getSchedule">Returns the times of the run, which change with the calendar.</param>
/// <param name="canClaimSteps">False if the event itself completes its steps.</param>
public sealed partial class RecurringEventRun(
    PlayerSave playerSave,
    RecurringEventMainConfig config,
    Func<ScheduledRecurringEvent> getSchedule,
    bool canClaimSteps = true
)
{
    /// <summary>The times and the content of the run.</summary>
    public ScheduledRecurringEvent Schedule => getSchedule();

    public RecurringEventState State { get; private set; }

    /// <summary>The time until the next start or end that the event's icons and popups count down to.</summary>
    public long MsUntilNextStartOrEnd =>
        State switch
        {
            // Ended events have no countdown, because the schedule already contains the next event run.
            RecurringEventState.StartTime or RecurringEventState.Active => Schedule.MsUntilEnd,
            RecurringEventState.Teaser => Schedule.MsUntilStart,
            RecurringEventState.EligibleOnlyTeaser => Schedule.HasStarted ? Schedule.MsUntilEnd : Schedule.MsUntilStart,
            _ => 0,
        };

    /// <summary>True while the player takes part in the event.</summary>
    public bool HasTaskStripIcon =>
        State >= RecurringEventState.StartTime && _savedEvent is { IsStarted: true, IsFinishedCompletely: false };

    /// <summary>True if the teaser was shown, the event is active, or its end popup is still due.</summary>
    public bool HasHomeIcon =>
        State switch
        {
            RecurringEventState.EligibleOnlyTeaser or RecurringEventState.Teaser => _savedEvent is { IsTeaserShown: true },
            RecurringEventState.StartTime or RecurringEventState.Active => true,
            RecurringEventState.Finished => _savedEvent is { IsFinishedCompletely: false },
            _ => false,
        };

    /// <summary>True if the start or end of a run is ahead that concerns the player.</summary>
    public bool HasNotifications =>
        State switch
        {
            RecurringEventState.NonEligible or RecurringEventState.Finished => false,
            RecurringEventState.BeforeTeaser => _savedEvent != null,
            _ => _savedEvent is { IsFinishedCompletely: false },
        };

    /// <summary>True if the system clock was set back to a time when the previous event run was active.</summary>
    public bool IsClockSetBackToPreviousRun =>
        Schedule.MsUntilTeaser > 0
        && playerSave.FeatureEntity!.FindPreviousEventRun(config.ID) is { } previousRun
        && FeatureCalendar.IsEventRunActiveForPlayer(
            previousRun.StartUnix,
            previousRun.EndUnix,
            isEndPopupPending: false,
            DateUtils.GetCurrentUnixMilliseconds()
        );

    public EventRunChange FindDueChange() =>
        State switch
        {
            RecurringEventState.NonEligible when playerSave.User.Level >= config.MinimumLevelForTeaserShow => EventRunChange.Announced,
            RecurringEventState.BeforeTeaser when Schedule.MsUntilTeaser < 0 => EventRunChange.Announced,
            RecurringEventState.EligibleOnlyTeaser
            or RecurringEventState.Teaser
            or RecurringEventState.StartTime
            or RecurringEventState.Active when Schedule.HasEnded => EventRunChange.TimeOver,
            RecurringEventState.EligibleOnlyTeaser when playerSave.User.Level >= config.MinimumLevel => EventRunChange.StateChanged,
            RecurringEventState.Teaser when Schedule.HasStarted => EventRunChange.StateChanged,
            _ => EventRunChange.None,
        };

    /// <summary>
    /// Sets the state according to the time and the player's level. The level is ignored if the player has already joined the event run.
    /// </summary>
    /// <param name="isPlayerTakingPart">True if the player has joined the run that the calendar lists.</param>
    public void UpdateState(bool isPlayerTakingPart) => State = DetermineState(isPlayerTakingPart);

    /// <summary>Starts the event for the player, who has accepted the invitation.</summary>
    public void Start()
    {
        SavedEvent.IsStarted = true;
        State = RecurringEventState.Active;
    }

    /// <summary>Ends the run. The save stays open until the player has seen the end popup.</summary>
    public void Finish() => State = RecurringEventState.Finished;

    private RecurringEventState DetermineState(bool isPlayerTakingPart)
    {
        if (Schedule.HasEnded)
            return RecurringEventState.Finished;
        if (Schedule.MsUntilTeaser > 0)
            return RecurringEventState.BeforeTeaser;
        if (isPlayerTakingPart)
        {
            if (Progress.AreAllStepsCompleted)
                return RecurringEventState.Finished;
            return HasPlayerStarted ? RecurringEventState.Active : RecurringEventState.StartTime;
        }

        if (playerSave.User.Level < config.MinimumLevelForTeaserShow)
            return RecurringEventState.NonEligible;
        if (playerSave.User.Level < config.MinimumLevel)
            return RecurringEventState.EligibleOnlyTeaser;
        if (Schedule.MsUntilStart > 0)
            return RecurringEventState.Teaser;
        return IsSaved ? RecurringEventState.StartTime : RecurringEventState.None;
    }
}

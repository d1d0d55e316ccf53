namespace RibbonRoom;

/// <summary>The saved progress in the current run of an event.</summary>
public class RecurringEventEntity
{
    /// <summary>Start times that differ by no more than this belong to the same event run.</summary>
    private const long StartTimeToleranceMs = 1000;

    public int ID;

    /// <summary>The points for the current step. Surplus points count for the next step.</summary>
    public int Progress;

    /// <summary>The next step to claim, from 1. Higher than the number of steps if all are claimed.</summary>
    public int Step;

    /// <summary>True if the event run is closed for this player, after its end popup.</summary>
    public bool IsFinishedCompletely;
    public bool IsStarted;

    [SavedTime(SavedTimeKind.Date)]
    public long StartUnix;

    /// <summary>The end of the event run, as shown to the player.</summary>
    [SavedTime(SavedTimeKind.Date)]
    public long EndUnix;
    public bool IsTeaserShown;
    public int EventCurrency;

    /// <summary>The steps of the event run, saved because the configuration may change during the run.</summary>
    public List<RecurringEventStepData> SavedActiveRewards = [];
    public List<int> OfferShownSteps = [];

    [JsonProperty("AddressableLabel")]
    public string? ContentLabel;

    /// <summary>Resets the progress, and copies the data of the new event run.</summary>
    public void StartNewEventRun(RecurringEventMainConfig config, ScheduledRecurringEvent eventRun)
    {
        IsFinishedCompletely = false;
        IsStarted = false;
        IsTeaserShown = false;
        Progress = 0;
        Step = 1;
        EventCurrency = config.InitialEventCurrency;
        StartUnix = eventRun.StartMs;
        EndUnix = eventRun.EndMs;
        ContentLabel = eventRun.ContentLabel;
        SavedActiveRewards = config.Rewards;
        OfferShownSteps ??= [];
        OfferShownSteps.Clear();
    }

    internal bool HasPlayerSeenEventRun => IsStarted || IsTeaserShown;

    /// <summary>
    /// True if the player has not seen anything of this event run. Earlier versions created such saves right after the end of the previous
    /// run.
    /// </summary>
    internal bool IsUnseenAndUnfinished => !HasPlayerSeenEventRun && !IsFinishedCompletely;

    public bool BelongsToEventRun(long eventRunStartMs) => Math.Abs(eventRunStartMs - StartUnix) <= StartTimeToleranceMs;

    public void MarkOfferAsShownAtStep(int stepNumber)
    {
        OfferShownSteps ??= [];
        if (stepNumber >= 1 && !OfferShownSteps.Contains(stepNumber))
            OfferShownSteps.Add(stepNumber);
    }

    /// <summary>True if the event's special offer was shown at this step or a later one.</summary>
    public bool WasOfferShownAtStep(int stepNumber) => stepNumber > 0 && OfferShownSteps?.Exists(shown => shown >= stepNumber) == true;
}

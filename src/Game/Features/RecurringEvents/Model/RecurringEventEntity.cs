namespace RibbonRoom;

/// <summary>The saved progress of one event in its present turn.</summary>
public class RecurringEventEntity
{
    /// <summary>Two readings of one start may differ by this much.</summary>
    private const long SameRunToleranceMs = 1000;

    public int ID;

    /// <summary>The points towards the current step. What a claim leaves over counts for the next.</summary>
    public int Progress;

    /// <summary>The next step to claim, from 1; greater than their number once all are claimed.</summary>
    public int Step;

    /// <summary>The farewell has been shown, and the turn is over for this player.</summary>
    public bool IsFinishedCompletely;
    public bool IsStarted;

    /// <summary>The start of the turn that the record belongs to.</summary>
    public long StartUnix;

    /// <summary>When that turn ends, as the player was told.</summary>
    public long EndUnix;
    public bool IsTeaserShown;
    public int EventCurrency;

    /// <summary>The steps as they were when the turn began. The configuration may change meanwhile.</summary>
    public List<RecurringRewardData> SavedActiveRewards = [];
    public List<int> OfferShownSteps = [];

    [JsonProperty("AddressableLabel")]
    public string? ContentLabel;

    /// <summary>The turn that the configuration names begins.</summary>
    public void StartNewRun(RecurringEventConfigItem config)
    {
        IsFinishedCompletely = false;
        IsStarted = false;
        IsTeaserShown = false;
        Progress = 0;
        Step = 1;
        EventCurrency = config.InitialEventCurrency;
        StartUnix = config.StartTime;
        EndUnix = config.EndTime;
        ContentLabel = config.ContentLabel;
        SavedActiveRewards = config.Rewards;
        OfferShownSteps ??= [];
        OfferShownSteps.Clear();
    }

    /// <summary>The player knows of the turn.</summary>
    internal bool IsKnownToPlayer => IsStarted || IsTeaserShown;

    /// <summary>Earlier versions made the next turn's record as soon as the last one was over: until then she has had hers.</summary>
    internal bool IsUnannounced => !IsKnownToPlayer && !IsFinishedCompletely;

    public bool IsOfEventRun(long start) => Math.Abs(start - StartUnix) <= SameRunToleranceMs;

    public void MarkOfferAsShownAtStep(int step)
    {
        OfferShownSteps ??= [];
        if (step >= 1 && !OfferShownSteps.Contains(step))
            OfferShownSteps.Add(step);
    }

    /// <summary>An offer shown at a later step counts for every earlier one.</summary>
    public bool IsOfferShownAtStep(int step) => step > 0 && OfferShownSteps?.Exists(shown => shown >= step) == true;
}

namespace RibbonRoom;

/// <summary>For three days every coin that the player earns also carries her through sprints against four rivals.</summary>
public abstract partial class RaceHandler(BoardEntity boardEntity, RecurringEventConfigItem config, RaceBotConfig? rivals)
    : RecurringEventHandler<RaceContent>(boardEntity, config),
        ICoinCurrencyHandler
{
    /// <summary>None before the player has heard of the race.</summary>
    public Race? Race { get; private set; }

    /// <summary>As it was when the race began.</summary>
    public RaceBotConfig BotConfig => ExtraEntity.Rivals ??= rivals!;

    public RaceEntity RaceEntity => ExtraEntity.RaceEntity;

    /// <summary>The player has not seen this sprint yet.</summary>
    public bool IsSprintUnseen => ExtraEntity.FirstMainPopupOfSprint;

    private RaceExtraEntity ExtraEntity => boardEntity.FeatureEntity!.GetRaceExtraEntity(ID) ??= new();

    /// <summary>Every coin counts, wherever it comes from. What goes beyond the goal still spurs the rivals on.</summary>
    public void OnCurrencyCollected(int amount, string reason)
    {
        if (!IsActive || Race is not { IsActive: true })
            return;
        AddProgress(amount);
        ReportGainedPoints(amount, reason);
        Race.AddPlayerCoins(amount);
        UpdateIconProgress();
    }

    public void UpdateIconProgress()
    {
        if (IsActive)
            TaskStripIcon?.AnimateHitAndPoints(Progress);
    }

    /// <summary>The popup of the lessons shows the race already.</summary>
    public override void OnTutorialStarted() => StartRace(isInTutorial: true);

    protected override bool IsProgressLimitedToStep() => true;

    protected override bool CanRunAgain => base.CanRunAgain && rivals != null;

    protected override bool CanEarnPoints() => IsActive;

    protected override void OnInitialized()
    {
        Race = IsStarted ? new(this, BotConfig) : null;
        if (Race == null)
            return;
        // Asleep it is only between two sprints.
        if (IsActive && !Race.ShouldAnnounceNewSprint)
            Race.ResumeRace();
        else if (EventState == EventState.Finished)
            Race.MoveBots();
    }

    protected override void OnEventStarted()
    {
        if (Race == null)
            StartRace(isInTutorial: false);
        Race!.ResumeRace();
    }

    protected override void UpdateWhileActive()
    {
        var haveBotsMoved = Race?.MoveBots() == true;
        if (haveBotsMoved)
            SaveBoard();
    }

    protected override void OnEventFinished(FeatureEndType featureEndType) =>
        ExtraEntity.ShowLastMainPopup = IsStarted && featureEndType == FeatureEndType.TimeOut;

    protected override void OnFinishedCompletely()
    {
        base.OnFinishedCompletely();
        RaceTesterLog.ClearLog();
    }

    private void StartRace(bool isInTutorial)
    {
        boardEntity.FeatureEntity!.GetRaceExtraEntity(ID) = new() { FirstMainPopupOfSprint = !isInTutorial };
        Race = new(this, BotConfig);
    }
}

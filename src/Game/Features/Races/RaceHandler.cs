namespace RibbonRoom;

/// <summary>A race against four rivals that lasts three days. Every coin that the player earns is a point.</summary>
public abstract partial class RaceHandler(PlayerSave playerSave, RecurringEventMainConfig config, RaceBotConfig? rivals)
    : RecurringEventHandler<RaceContent>(playerSave, config),
        IPlayerActionHandler,
        IEventWithCoinsAsPoints
{
    /// <summary>Null until the player has seen the race's tutorial or started the race.</summary>
    public Race? Race { get; private set; }

    /// <summary>The settings of the rivals, as they were when the race began.</summary>
    public RaceBotConfig BotConfig => SavedRaceEvent.Rivals ??= rivals!;

    public RaceEntity SavedRace => SavedRaceEvent.RaceEntity;

    /// <summary>True until the main popup has been opened in this sprint.</summary>
    public bool IsCurrentSprintUnseen => SavedRaceEvent.FirstMainPopupOfSprint;

    private RaceEventEntity SavedRaceEvent => playerSave.FeatureEntity!.GetRaceEventEntity(ID) ??= new();

    /// <summary>Adds the player's coins to the race. Coins beyond the goal still make the rivals faster.</summary>
    public void OnCoinsCollected(int amount, string reason)
    {
        if (!IsActive || Race is not { IsActive: true })
            return;
        AddEventPoints(amount);
        ReportGainedPoints(amount, reason);
        Race.SaveCoinsEarnedByPlayer(amount);
        UpdateIconProgress();
    }

    public void UpdateIconProgress()
    {
        if (IsActive)
            TaskStripIcon?.PlayArrivalSoundAndShowPoints(Progress.PointsInCurrentStep);
    }

    /// <summary>Starts the race before the tutorial has ended, because the tutorial explains the race in its popup.</summary>
    protected internal override void OnTutorialStarted() => StartRace(isInTutorial: true);

    /// <summary>Adds points, but not more than are missing to the goal of the sprint.</summary>
    public override void AddEventPoints(int points) =>
        base.AddEventPoints(Math.Min(points, Progress.CurrentStep!.NeededPoint - Progress.PointsInCurrentStep));

    protected override bool CanStartNextEventRun => base.CanStartNextEventRun && rivals != null;

    protected override void OnInitialized()
    {
        Race = CurrentRun.HasPlayerStarted ? new(this, BotConfig) : null;
        if (Race == null)
            return;
        // Between two sprints the race is inactive until the popup has announced the next one.
        if (IsActive && !Race.ShouldShowNewSprintPopup)
            Race.ResumeRace();
        else if (EventState == RecurringEventState.Finished)
            Race.TryMoveBotsIfDue();
    }

    protected override void OnEventStarted()
    {
        if (Race == null)
            StartRace(isInTutorial: false);
        Race!.ResumeRace();
    }

    protected override void UpdateEveryFrameWhileActive()
    {
        var haveBotsMoved = Race?.TryMoveBotsIfDue() == true;
        if (haveBotsMoved)
            SavePlayerData();
    }

    protected override void OnEventFinished(EventEndReason endReason) =>
        SavedRaceEvent.ShowLastMainPopup = CurrentRun.HasPlayerStarted && endReason == EventEndReason.TimeOut;

    protected override void OnEventRunClosed() => RaceTesterLog.ClearLog();

    internal void StartRace(bool isInTutorial)
    {
        playerSave.FeatureEntity!.GetRaceEventEntity(ID) = new() { FirstMainPopupOfSprint = !isInTutorial };
        Race = new(this, BotConfig);
    }
}

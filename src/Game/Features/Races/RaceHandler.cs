namespace RibbonRoom;

/// <summary>For three days every coin that the player earns also carries her through sprints against four rivals.</summary>
public abstract partial class RaceHandler(BoardEntity boardEntity, RecurringEventConfigItem config, RaceBotConfig? rivals)
    : RecurringEventHandler<RaceContent>(boardEntity, config),
        ICoinCurrencyHandler
{
    /// <summary>None before the player has heard of the race.</summary>
    public Race? Race { get; private set; }

    /// <summary>As it was when the race began.</summary>
    public RaceBotConfig BotConfig => Extra.Rivals ??= rivals!;

    public RaceEntity RaceEntity => Extra.RaceEntity;

    /// <summary>The player has not seen this sprint yet.</summary>
    public bool FirstMainPopupOfSprint => Extra.FirstMainPopupOfSprint;

    private RaceExtraEntity Extra => boardEntity.FeatureEntity!.RaceOf(ID) ??= new();

    /// <summary>Every coin counts, wherever it comes from. What goes beyond the goal still spurs the rivals on.</summary>
    public void CollectableCollect(int amount, string trigger)
    {
        if (!IsActive || Race is not { IsActive: true })
            return;
        ChangeProgress(amount);
        SendFeatureCurrencyGetEvent(amount, trigger);
        Race.Gain(amount);
        CurrencyCollectVisualUpdate();
    }

    public void CurrencyCollectVisualUpdate()
    {
        if (IsActive)
            StripIcon?.ShowPoints(Progress);
    }

    /// <summary>The popup of the lessons shows the race already.</summary>
    public override void OnTutorialStart() => StartRace(isTaught: true);

    protected override bool LimitProgress() => true;

    protected override bool ComesAgain => base.ComesAgain && rivals != null;

    protected override bool IsChangeProgress() => IsActive;

    protected override void FinishInitialize()
    {
        Race = IsStarted ? new(this, BotConfig) : null;
        if (Race == null)
            return;
        // Asleep it is only between two sprints.
        if (IsActive && !Race.ShowNewRace)
            Race.ResumeRace();
        else if (EventState == EventState.Finished)
            Race.Update();
    }

    protected override void StartEventInner()
    {
        if (Race == null)
            StartRace(isTaught: false);
        Race!.ResumeRace();
    }

    protected override void ActiveUpdate()
    {
        if (Race?.Update() == true)
            SaveBoard();
    }

    protected override void FinishEventOnUpdateTick(FeatureEndType featureEndType) =>
        Extra.ShowLastMainPopup = IsStarted && featureEndType == FeatureEndType.TimeOut;

    protected override void FinishCompletelyInner()
    {
        base.FinishCompletelyInner();
        RaceTesterLog.Destroy();
    }

    private void StartRace(bool isTaught)
    {
        boardEntity.FeatureEntity!.RaceOf(ID) = new() { FirstMainPopupOfSprint = !isTaught };
        Race = new(this, BotConfig);
    }
}

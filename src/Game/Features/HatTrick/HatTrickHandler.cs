namespace RibbonRoom;

/// <summary>
/// The Hat Trick event. The player gets sticks for spent energy, and opens a hat with each stick. One hat of each level hides a bunny, and
/// finding it completes the level. After the last level of a round, the player gets the grand prize.
/// </summary>
public partial class HatTrickHandler(PlayerSave playerSave, RecurringEventMainConfig config, HatTrickExtraConfig extraConfig)
    : RecurringEventHandlerWithOwnCurrency<HatTrickContent>(playerSave, config, extraConfig.SpawnerList, extraConfig.ConversionData)
{
    /// <summary>Reports count each round as this many levels.</summary>
    private const int LevelsPerRoundInReports = 6;

    public HatTrickExtraConfig StickAndHatConfig => extraConfig;

    /// <summary>Not cached, because each new run of the event replaces this entity.</summary>
    public HatTrickExtraEntity SavedHatTrick => playerSave.FeatureEntity!.HatTrickExtraEntity ??= new();

    /// <summary>The grand prize of a round.</summary>
    public RecurringEventStepData? GrandPrize => SavedHatTrick.GrandReward ?? extraConfig.GrandRewardData;

    public override Sprite? GetEventCurrencySprite() => Content.StickSprite;

    /// <summary>Reported only in the first round, because the later rounds belong to the same event.</summary>
    protected override void ReportTaskStripIconShown()
    {
        if (IsFirstRoundOfAllLevels())
            base.ReportTaskStripIconShown();
    }

    public string GetRewardReasonForAnalytics() =>
        $"{Content.CodeName}_{EventLevelNumberForAnalytics}_{$"{_openedHatRewardType}".ToLowerInvariant()}";

    public override string GetProgressForAnalytics(int gainedPoints)
    {
        var opened = SavedHatTrick.PickedHats.Count;
        return string.Join(
            "_",
            Content.CodeName,
            GetEventCurrencyAmount(),
            opened,
            GetHatCountOfCurrentEventLevel() - opened,
            EventLevelNumberForAnalytics
        );
    }

    protected override void OnEventStarted() => SavedHatTrick.GrandReward ??= extraConfig.GrandRewardData;

    protected override void OnInitialized()
    {
        if (CurrentRun.HasPlayerStarted)
            OnEventStarted();
    }

    private int EventLevelNumberForAnalytics => Progress.CurrentStepNumber + LevelsPerRoundInReports * SavedHatTrick.CycleCount;
}

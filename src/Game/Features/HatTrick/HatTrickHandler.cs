namespace RibbonRoom;

/// <summary>
/// The Hat Trick event. Spent energy gives sticks, and each stick opens a hat. One bunny wins a level, and after the last level of a round
/// the player gets the grand prize.
/// </summary>
public partial class HatTrickHandler(BoardEntity boardEntity, RecurringEventConfigItem config, HatTrickExtraConfig extraConfig)
    : EnergyEventHandler<HatTrickContent>(boardEntity, config, extraConfig.SpawnerList, extraConfig.ConversionData)
{
    /// <summary>Reports number the levels of all rounds consecutively, as if each round had this many.</summary>
    private const int ReportedLevelsPerCycle = 6;

    public HatTrickExtraConfig ExtraConfig => extraConfig;

    /// <summary>Always read from the save, because each run of the event creates a new entity.</summary>
    public HatTrickExtraEntity HatTrickExtraEntity => boardEntity.FeatureEntity!.HatTrickExtraEntity ??= new();

    /// <summary>The grand prize of a round.</summary>
    public override RecurringRewardData? TopReward => HatTrickExtraEntity.GrandReward ?? extraConfig.GrandRewardData;

    public override Sprite? GetEventCurrencySprite() => Content.StickSprite;

    /// <summary>Reported only in the first round, because the later rounds belong to the same event.</summary>
    public override void ReportTaskStripIconShown()
    {
        if (IsFirstCycle())
            base.ReportTaskStripIconShown();
    }

    public override string GetStepRewardReason() => $"{Content.CodeName}_{ReportedLevel}_{$"{_lastRewardType}".ToLowerInvariant()}";

    public override string GetSmallRewardReason(int smallRewardNumber) => GetStepRewardReason();

    public override string GetReportedProgress(int gainedPoints)
    {
        var opened = HatTrickExtraEntity.PickedHats.Count;
        return string.Join("_", Content.CodeName, GetEventCurrencyAmount(), opened, GetHatCountOfCurrentLevel() - opened, ReportedLevel);
    }

    protected override void OnEventStarted() => HatTrickExtraEntity.GrandReward ??= extraConfig.GrandRewardData;

    protected override void OnInitialized()
    {
        if (IsStarted)
            OnEventStarted();
    }

    private int ReportedLevel => Step + ReportedLevelsPerCycle * HatTrickExtraEntity.CycleCount;
}

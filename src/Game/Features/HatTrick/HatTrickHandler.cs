namespace RibbonRoom;

/// <summary>Energy brings sticks, and each opens a hat. Six bunnies make a round, and the round's grand prize.</summary>
public partial class HatTrickHandler(BoardEntity boardEntity, RecurringEventConfigItem config, HatTrickExtraConfig extraConfig)
    : EnergyEventHandler<HatTrickContent>(boardEntity, config, extraConfig.SpawnerList, extraConfig.ConversionData)
{
    /// <summary>Reports count levels through all rounds as if each had so many.</summary>
    private const int ReportedLevelsPerCycle = 6;

    public HatTrickExtraConfig ExtraConfig => extraConfig;

    /// <summary>Read afresh: each turn makes a new record.</summary>
    public HatTrickExtraEntity HatTrickExtraEntity => boardEntity.FeatureEntity!.HatTrickExtraEntity ??= new();

    /// <summary>What the player plays for.</summary>
    public override RecurringRewardData? TopReward => HatTrickExtraEntity.GrandReward ?? extraConfig.GrandRewardData;

    public override Sprite? GetEventCurrencySprite() => Content.StickSprite;

    /// <summary>Every round after the first is reported with it.</summary>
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

namespace RibbonRoom;

public class AirRaceFeature() : RaceFeature<AirRaceConfigItem>(FeatureIDs.AirRace, "air_race_config")
{
    protected override RaceHandler Create(BoardEntity player, RecurringEventConfig<RaceContent> config, RaceBotConfig? rivals) =>
        new AirRaceHandler(player, config, rivals);

    protected override RaceExtraEntity? FindExtra(FeatureEntity player) => player.AirRaceExtraEntity;
}

/// <summary>The rivals of the pool have learned to fly.</summary>
public sealed class AirRaceHandler(BoardEntity boardEntity, RecurringEventConfig<RaceContent> config, RaceBotConfig? rivals)
    : RaceHandler(boardEntity, config, rivals)
{
    protected override RaceExtraEntity? SavedExtra
    {
        get => boardEntity.FeatureEntity!.AirRaceExtraEntity;
        set => boardEntity.FeatureEntity!.AirRaceExtraEntity = value;
    }
}

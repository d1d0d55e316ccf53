namespace RibbonRoom;

public class PoolRaceFeature() : RaceFeature<PoolRaceConfigItem>(FeatureIDs.PoolRace, "pool_race_config")
{
    protected override RaceHandler Create(BoardEntity player, RecurringEventConfig<RaceContent> config, RaceBotConfig? rivals) =>
        new PoolRaceHandler(player, config, rivals);

    protected override RaceExtraEntity? FindExtra(FeatureEntity player) => player.PoolRaceExtraEntity;
}

/// <summary>Rivals in bathing caps hop over bagels.</summary>
public sealed class PoolRaceHandler(BoardEntity boardEntity, RecurringEventConfig<RaceContent> config, RaceBotConfig? rivals)
    : RaceHandler(boardEntity, config, rivals)
{
    protected override RaceExtraEntity? SavedExtra
    {
        get => boardEntity.FeatureEntity!.PoolRaceExtraEntity;
        set => boardEntity.FeatureEntity!.PoolRaceExtraEntity = value;
    }
}

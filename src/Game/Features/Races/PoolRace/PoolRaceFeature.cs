using RibbonRoom.RecurringEvents.RaceEvent;

namespace RibbonRoom.RecurringEvents;

public class PoolRaceFeature() : RaceFeature<PoolRaceConfigItem>(FeatureIDs.PoolRace, "pool_race_config")
{
    protected override RaceHandler Create(BoardEntity player, RecurringEventConfig<RaceContent> config, RaceBotConfig botConfig) =>
        new PoolRaceHandler(player, config, botConfig);

    protected override RaceExtraEntity? FindExtra(FeatureEntity player) => player.PoolRaceExtraEntity;
}

/// <summary>Rivals in bathing caps hop over bagels.</summary>
public sealed class PoolRaceHandler(BoardEntity boardEntity, RecurringEventConfig<RaceContent> config, RaceBotConfig botConfig)
    : RaceHandler(boardEntity, config, botConfig)
{
    protected override RaceExtraEntity? SavedExtra
    {
        get => boardEntity.FeatureEntity!.PoolRaceExtraEntity;
        set => boardEntity.FeatureEntity!.PoolRaceExtraEntity = value;
    }
}

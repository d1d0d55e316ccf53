using VevazAzovaz.RecurringEvents.RaceEvent;

namespace VevazAzovaz.RecurringEvents;

public class PoolRaceFeature() : RaceFeature<VeskPoolRaceConfigItem>(FeatureIDs.PoolRace, "pool_race_config")
{
    protected override RaceHandler Create(BoardEntity player, RecurringEventConfig<RaceAddressable> config, VeskRaceBotConfig botConfig) =>
        new PoolRaceHandler(player, config, botConfig);

    protected override RaceExtraEntity? FindExtra(FeatureEntity player) => player.PoolRaceExtraEntity;
}

/// <summary>Rivals in bathing caps hop over bagels.</summary>
public sealed class PoolRaceHandler(BoardEntity boardEntity, RecurringEventConfig<RaceAddressable> config, VeskRaceBotConfig botConfig)
    : RaceHandler(boardEntity, config, botConfig)
{
    protected override RaceExtraEntity? SavedExtra
    {
        get => boardEntity.FeatureEntity!.PoolRaceExtraEntity;
        set => boardEntity.FeatureEntity!.PoolRaceExtraEntity = value;
    }
}

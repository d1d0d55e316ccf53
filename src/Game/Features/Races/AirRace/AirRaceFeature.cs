using VevazAzovaz.RecurringEvents.RaceEvent;

namespace VevazAzovaz.RecurringEvents;

public class AirRaceFeature() : RaceFeature<VeskAirRaceConfigItem>(FeatureIDs.AirRace, "air_race_config")
{
    protected override RaceHandler Create(BoardEntity player, RecurringEventConfig<RaceAddressable> config, VeskRaceBotConfig botConfig) =>
        new AirRaceHandler(player, config, botConfig);

    protected override RaceExtraEntity? FindExtra(FeatureEntity player) => player.AirRaceExtraEntity;
}

/// <summary>The rivals of the pool have learned to fly.</summary>
public sealed class AirRaceHandler(BoardEntity boardEntity, RecurringEventConfig<RaceAddressable> config, VeskRaceBotConfig botConfig)
    : RaceHandler(boardEntity, config, botConfig)
{
    protected override RaceExtraEntity? SavedExtra
    {
        get => boardEntity.FeatureEntity!.AirRaceExtraEntity;
        set => boardEntity.FeatureEntity!.AirRaceExtraEntity = value;
    }
}

using VevazAzovaz.RecurringEvents.RaceEvent;

namespace VevazAzovaz.RecurringEvents;

public class AirRaceFeature() : RecurringEventFeature<VeskAirRaceConfigItem>(FeatureIDs.AirRace, "air_race_config")
{
    protected override RecurringEventHandlerBase Create(
        BoardEntity player,
        VeskAirRaceConfigItem remote,
        VeskRecurringEventConfigItem mainConfig
    ) => new AirRaceHandler(player, new(mainConfig) { WaitJustStepUpdateEntityForOffer = true }, remote.BotConfig ?? new());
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

using VevazAzovaz.RecurringEvents.RaceEvent;

namespace VevazAzovaz.RecurringEvents;

public class PoolRaceFeature() : RecurringEventFeature<VeskPoolRaceConfigItem>(FeatureIDs.PoolRace, "pool_race_config")
{
    protected override RecurringEventHandlerBase Create(
        BoardEntity player,
        VeskPoolRaceConfigItem remote,
        VeskRecurringEventConfigItem mainConfig
    ) => new PoolRaceHandler(player, new(mainConfig) { WaitJustStepUpdateEntityForOffer = true }, remote.BotConfig ?? new());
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

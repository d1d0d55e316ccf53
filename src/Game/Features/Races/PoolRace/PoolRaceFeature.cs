/*
 * Plugs the pool race into the shared race code by giving RaceFeature its ID and config name and
 * creating a handler that adds no behavior to RaceHandler.
 */
namespace RibbonRoom;

public class PoolRaceFeature() : RaceFeature<PoolRaceConfig>(FeatureIDs.PoolRace, "pool_race_config")
{
    protected override RaceHandler CreateRaceHandler(PlayerSave player, RecurringEventMainConfig config, RaceBotConfig? botConfig) =>
        new PoolRaceHandler(player, config, botConfig);
}

/// <summary>The pool race: racers jump from bagel to bagel.</summary>
public class PoolRaceHandler(PlayerSave playerSave, RecurringEventMainConfig config, RaceBotConfig? rivals)
    : RaceHandler(playerSave, config, rivals);

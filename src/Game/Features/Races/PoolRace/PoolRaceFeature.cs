namespace RibbonRoom;

public class PoolRaceFeature() : RaceFeature<PoolRaceConfigItem>(FeatureIDs.PoolRace, "pool_race_config")
{
    protected override RaceHandler CreateRaceHandler(PlayerSave player, RecurringEventConfigItem config, RaceBotConfig? botConfig) =>
        new PoolRaceHandler(player, config, botConfig);
}

/// <summary>The pool race: racers jump from bagel to bagel.</summary>
public class PoolRaceHandler(PlayerSave playerSave, RecurringEventConfigItem config, RaceBotConfig? rivals)
    : RaceHandler(playerSave, config, rivals);

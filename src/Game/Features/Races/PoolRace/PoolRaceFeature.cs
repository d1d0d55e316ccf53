namespace RibbonRoom;

public class PoolRaceFeature() : RaceFeature<PoolRaceConfigItem>(FeatureIDs.PoolRace, "pool_race_config")
{
    protected override RaceHandler CreateRaceHandler(BoardEntity player, RecurringEventConfigItem config, RaceBotConfig? botConfig) =>
        new PoolRaceHandler(player, config, botConfig);
}

/// <summary>The pool race: racers jump from bagel to bagel.</summary>
public class PoolRaceHandler(BoardEntity boardEntity, RecurringEventConfigItem config, RaceBotConfig? rivals)
    : RaceHandler(boardEntity, config, rivals);

namespace RibbonRoom;

public class PoolRaceFeature() : RaceFeature<PoolRaceConfigItem>(FeatureIDs.PoolRace, "pool_race_config")
{
    protected override RaceHandler Create(BoardEntity player, RecurringEventConfigItem config, RaceBotConfig? botConfig) =>
        new PoolRaceHandler(player, config, botConfig);
}

/// <summary>Rivals in bathing caps hop over bagels.</summary>
public class PoolRaceHandler(BoardEntity boardEntity, RecurringEventConfigItem config, RaceBotConfig? rivals)
    : RaceHandler(boardEntity, config, rivals);

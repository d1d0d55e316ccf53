namespace RibbonRoom;

public class AirRaceFeature() : RaceFeature<AirRaceConfigItem>(FeatureIDs.AirRace, "air_race_config")
{
    protected override RaceHandler CreateRaceHandler(PlayerSave player, RecurringEventConfigItem config, RaceBotConfig? botConfig) =>
        new AirRaceHandler(player, config, botConfig);
}

/// <summary>The air race. It has the same rules and rivals as the pool race.</summary>
public sealed class AirRaceHandler(PlayerSave playerSave, RecurringEventConfigItem config, RaceBotConfig? rivals)
    : RaceHandler(playerSave, config, rivals);

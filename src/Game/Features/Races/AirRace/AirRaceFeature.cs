namespace RibbonRoom;

public class AirRaceFeature() : RaceFeature<AirRaceConfig>(FeatureIDs.AirRace, "air_race_config")
{
    protected override RaceHandler CreateRaceHandler(PlayerSave player, RecurringEventMainConfig config, RaceBotConfig? botConfig) =>
        new AirRaceHandler(player, config, botConfig);
}

/// <summary>The air race. It has the same rules and rivals as the pool race.</summary>
public sealed class AirRaceHandler(PlayerSave playerSave, RecurringEventMainConfig config, RaceBotConfig? rivals)
    : RaceHandler(playerSave, config, rivals);

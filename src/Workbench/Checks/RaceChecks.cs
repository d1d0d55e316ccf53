namespace Workbench;

/// <summary>Every race has its rivals, and each of its sprints three chests.</summary>
internal static class RaceChecks
{
    [ContentCheck]
    internal static IEnumerable<string> Faults() =>
        Faults<PoolRaceConfigItem>("pool_race_config").Concat(Faults<AirRaceConfigItem>("air_race_config"));

    private static IEnumerable<string> Faults<T>(string key)
        where T : RaceConfigItem => ContentCheck.InEachProfile<T>(key, race => race.FindGaps(race.MainConfig.Rewards));
}

namespace Workbench;

/// <summary>Checks that every race has opponents, and three chests in each of its sprints.</summary>
internal static class RaceChecks
{
    [ContentCheck]
    internal static IEnumerable<string> FindRaceErrors() =>
        FindRaceErrors<PoolRaceConfigItem>("pool_race_config").Concat(FindRaceErrors<AirRaceConfigItem>("air_race_config"));

    private static IEnumerable<string> FindRaceErrors<T>(string key)
        where T : RaceConfigItem => ContentCheck.FindErrorsInEachProfile<T>(key, race => race.FindConfigErrors(race.MainConfig.Rewards));
}

namespace Workbench;

/// <summary>Checks that every race has opponents, and three chests in each of its sprints.</summary>
internal static class RaceConfigChecks
{
    [ContentCheck]
    internal static IEnumerable<string> FindRaceErrors() =>
        FindRaceErrors<PoolRaceConfig>("pool_race_config").Concat(FindRaceErrors<AirRaceConfig>("air_race_config"));

    private static IEnumerable<string> FindRaceErrors<T>(string featureKey)
        where T : RaceConfig =>
        ContentCheckRunner.FindErrorsInEachConfigProfile<T>(featureKey, race => race.FindConfigErrors(race.MainConfig.Rewards));
}

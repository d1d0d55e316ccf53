namespace Workbench;

/// <summary>Every race has its rivals, and each of its sprints three chests.</summary>
internal static class RaceChecks
{
    [ContentCheck]
    internal static IEnumerable<string> Faults() =>
        Faults<VeskPoolRaceConfigItem>("pool_race_config").Concat(Faults<VeskAirRaceConfigItem>("air_race_config"));

    private static IEnumerable<string> Faults<T>(string key)
        where T : VeskRaceConfigItem =>
        ContentCheck.Configured<T>(key).SelectMany(race => race.FindGaps(race.MainConfig.Rewards)).Select(gap => $"{key}: {gap}");
}

using VevazAzovaz.RecurringEvents;

namespace Workbench;

/// <summary>Every race has its rivals, and each of its sprints three chests.</summary>
internal static class RaceChecks
{
    [ContentCheck]
    internal static IEnumerable<string> Faults() =>
        Faults(
                "Pool Race",
                ContentCheck.Configured<VeskPoolRaceConfigItem>("pool_race_config").Select(race => (race.MainConfig, race.BotConfig))
            )
            .Concat(
                Faults(
                    "Air Race",
                    ContentCheck.Configured<VeskAirRaceConfigItem>("air_race_config").Select(race => (race.MainConfig, race.BotConfig))
                )
            );

    private static IEnumerable<string> Faults(string name, IEnumerable<(VeskRecurringEventConfigItem Main, VeskRaceBotConfig? Bots)> races)
    {
        foreach (var (main, bots) in races)
        {
            if (bots is not { UpdateIntervalMs: > 0, RankedBasedValues.Length: 3, VeskRaceBotConfigItem.Count: 4 })
                yield return $"{name} needs an interval, the values of three ranks, and four rivals";
            foreach (var sprint in main.Rewards.Where(sprint => sprint.NeededPoint < 1 || sprint.SupRewards is not { Count: 2 }))
                yield return $"{name}: sprint {sprint.Id} needs a goal, and a chest for silver and one for bronze";
        }
    }
}

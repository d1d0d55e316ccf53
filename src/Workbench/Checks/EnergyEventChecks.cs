/*
 * Compares two recurring events with the content they draw on and yields one message per fault.
 * HatFaults needs a list of shelves for each configured reward and a known enum name for each hat.
 * WallFaults needs a wall for each reward and passes each wall to TileArea.FaultsOf. An empty
 * result means that nothing was found.
 */
namespace Workbench;

/// <summary>Whatever the events hide can be found, and there is a stage for each of their steps.</summary>
internal static class EnergyEventChecks
{
    [ContentCheck]
    internal static IEnumerable<string> HatFaults()
    {
        var shelves = RecurringEventContent.Load<HatTrickContent>(FeatureIDs.HatTrick, "")!.Levels;
        // More shelves than levels are accepted; only a shortage is a fault. The hats don't depend
        // on the profile, so they are checked once, after the profiles.
        return ContentCheck
            .InEachProfile<HatTrickConfigItem>("hat_trick_config", config =>
                config.MainConfig.Rewards.Count is var levels && levels > shelves.Count
                    ? [$"it has {levels} levels, and shelves for {shelves.Count}"]
                    : []
            )
            .Concat(
                from shelf in shelves.SelectMany(level => level)
                from hat in shelf.Split(' ')
                where !Enum.TryParse<HatTrickHatNames>(hat, out _)
                select $"content/events/{FeatureIDs.HatTrick}/event.json: there is no hat {hat}"
            );
    }

    [ContentCheck]
    internal static IEnumerable<string> WallFaults() => ContentCheck.InEachProfile<GuessWhoConfigItem>("guess_who_config", config =>
        {
            // Without a GuessWho section there are no walls, so any reward at all is then
            // reported.
            var walls = config.GuessWho?.BoardSteps ?? [];
            var things = RecurringEventContent.Load<GuessWhoContent>(FeatureIDs.GuessWho, "")!.Things;
            return walls
                .Index()
                .SelectMany(wall => TileArea.FaultsOf(wall.Item, things).Select(fault => $"wall {wall.Index + 1}: {fault}"))
                .Concat(walls.Length < config.MainConfig.Rewards.Count ? ["there are fewer walls than rewards"] : []);
        });
}

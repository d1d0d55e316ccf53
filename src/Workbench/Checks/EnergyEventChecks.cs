namespace Workbench;

/// <summary>Whatever the events hide can be found, and there is a stage for each of their steps.</summary>
internal static class EnergyEventChecks
{
    [ContentCheck]
    internal static IEnumerable<string> HatFaults()
    {
        var shelves = RecurringEventContent.Load<HatTrickContent>(FeatureIDs.HatTrick, "")!.Levels.Count;
        return ContentCheck.InEachProfile<HatTrickConfigItem>("hat_trick_config", config =>
            config.MainConfig.Rewards.Count is var levels && levels > shelves ? [$"it has {levels} levels, and shelves for {shelves}"] : []
        );
    }

    [ContentCheck]
    internal static IEnumerable<string> WallFaults() => ContentCheck.InEachProfile<GuessWhoConfigItem>("guess_who_config", config =>
        {
            var walls = config.GuessWho?.BoardSteps ?? [];
            var things = RecurringEventContent.Load<GuessWhoContent>(FeatureIDs.GuessWho, "")!.Things;
            return walls
                .Index()
                .SelectMany(wall => TileArea.FaultsOf(wall.Item, things).Select(fault => $"wall {wall.Index + 1}: {fault}"))
                .Concat(walls.Length < config.MainConfig.Rewards.Count ? ["there are fewer walls than rewards"] : []);
        });
}

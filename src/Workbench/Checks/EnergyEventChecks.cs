namespace Workbench;

/// <summary>Whatever the events hide can be found, and there is a stage for each of their steps.</summary>
internal static class EnergyEventChecks
{
    [ContentCheck]
    internal static IEnumerable<string> HatFaults() =>
        from config in ContentCheck.Configured<HatTrickConfigItem>("hat_trick_config")
        let levels = RecurringEventContent.Load<HatTrickContent>(FeatureIDs.HatTrick, "")!.Levels.Count
        where config.MainConfig.Rewards.Count > levels
        select $"Hat Trick has {config.MainConfig.Rewards.Count} levels, and shelves for {levels}";

    [ContentCheck]
    internal static IEnumerable<string> WallFaults() =>
        from config in ContentCheck.Configured<GuessWhoConfigItem>("guess_who_config")
        let walls = config.GuessWho?.BoardSteps ?? []
        let things = RecurringEventContent.Load<GuessWhoContent>(FeatureIDs.GuessWho, "")!.Things
        from fault in walls
            .Index()
            .SelectMany(wall => TileArea.FaultsOf(wall.Item, things).Select(fault => $"wall {wall.Index + 1}: {fault}"))
            .Concat(walls.Length < config.MainConfig.Rewards.Count ? ["there are fewer walls than rewards"] : [])
        select $"Guess Who: {fault}";
}

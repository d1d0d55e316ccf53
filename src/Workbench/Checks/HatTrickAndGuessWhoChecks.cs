namespace Workbench;

/// <summary>Whatever the events hide can be found, and there is a stage for each of their steps.</summary>
internal static class HatTrickAndGuessWhoChecks
{
    [ContentCheck]
    internal static IEnumerable<string> FindHatTrickErrors()
    {
        var shelves = RecurringEventContentReader.LoadContent<HatTrickContent>(FeatureIDs.HatTrick, "")!.Levels;
        return ContentCheck
            .FindErrorsInEachProfile<HatTrickConfigItem>("hat_trick_config", config =>
                config.MainConfig.Rewards.Count is var levels && levels > shelves.Count
                    ? [$"it has {levels} levels, and shelves for {shelves.Count}"]
                    : []
            )
            .Concat(
                from shelf in shelves.SelectMany(level => level)
                from hat in shelf.Split(' ')
                where !Enum.TryParse<HatTrickHatSkin>(hat, out _)
                select $"content/events/{FeatureIDs.HatTrick}/event.json: there is no hat {hat}"
            );
    }

    [ContentCheck]
    internal static IEnumerable<string> FindGuessWhoErrors() =>
        ContentCheck.FindErrorsInEachProfile<GuessWhoConfigItem>("guess_who_config", config =>
        {
            var walls = config.GuessWho?.BoardSteps ?? [];
            var things = RecurringEventContentReader.LoadContent<GuessWhoContent>(FeatureIDs.GuessWho, "")!.Things;
            return walls
                .Index()
                .SelectMany(wall => GuessWhoTileArea.FindErrors(wall.Item, things).Select(fault => $"wall {wall.Index + 1}: {fault}"))
                .Concat(walls.Length < config.MainConfig.Rewards.Count ? ["there are fewer walls than rewards"] : []);
        });
}

/*
 * Checks the configurations of two events against their content, and yields one message per error.
 * The number of rewards in a profile sets how much content is needed: a list of shelves per reward
 * for one event, a wall per reward for the other. Names of hats are compared with an enum, and the
 * inside of a wall is left to GuessWhoWall.
 */
namespace Workbench;

/// <summary>Checks that all hidden items can be found, and that there is a board for each step of these events.</summary>
internal static class HatTrickAndGuessWhoChecks
{
    [ContentCheck]
    internal static IEnumerable<string> FindHatTrickErrors()
    {
        var shelvesByLevel = RecurringEventContentReader.LoadContent<HatTrickContent>(FeatureIDs.HatTrick, "")!.Levels;
        var levelErrors = ContentCheckRunner.FindErrorsInEachConfigProfile<HatTrickConfig>("hat_trick_config", config =>
        {
            // Rewards stand for levels here. With 12 rewards and 10 lists of shelves the profile
            // is reported; spare shelves are fine.
            var levelCount = config.MainConfig.Rewards.Count;
            return levelCount > shelvesByLevel.Count
                ? [$"there are {levelCount} levels, but events/{FeatureIDs.HatTrick}/event.json has hats for only {shelvesByLevel.Count}"]
                : [];
        });
        // A shelf is one text with hats separated by single spaces. The case must match the enum,
        // and a double space gives an empty name, which is reported too.
        var hatErrors =
            from shelf in shelvesByLevel.SelectMany(shelves => shelves)
            from hat in shelf.Split(' ')
            where !Enum.TryParse<HatTrickHatSkin>(hat, out _)
            select $"content/events/{FeatureIDs.HatTrick}/event.json: there is no hat {hat}";
        return levelErrors.Concat(hatErrors);
    }

    [ContentCheck]
    internal static IEnumerable<string> FindGuessWhoErrors() =>
        ContentCheckRunner.FindErrorsInEachConfigProfile<GuessWhoConfig>("guess_who_config", FindGuessWhoErrors);

    private static IEnumerable<string> FindGuessWhoErrors(GuessWhoConfig config)
    {
        var walls = config.GuessWho?.BoardSteps ?? [];
        var hiddenItems = RecurringEventContentReader.LoadContent<GuessWhoContent>(FeatureIDs.GuessWho, "")!.Things;
        foreach (var (index, wall) in walls.Index())
        foreach (var error in GuessWhoWall.FindWallConfigErrors(wall, hiddenItems))
            yield return $"wall {index + 1}: {error}";
        if (walls.Length < config.MainConfig.Rewards.Count)
            yield return $"there are {config.MainConfig.Rewards.Count} rewards, but only {walls.Length} walls: each reward needs one";
    }
}

/*
 * Checks the names of the leaderboard bots for their number, their form and for repeats.
 */
namespace Workbench;

internal static class LeaderboardBotChecks
{
    private const int ExpectedBotCount = 199;

    [ContentCheck]
    private static IEnumerable<string> FindBotNameErrors()
    {
        var names = LeaderboardBots.Load().Names;
        if (names.Count != ExpectedBotCount)
            yield return $"the leaderboard must have {ExpectedBotCount} bots, not {names.Count}";
        foreach (var name in names)
        {
            // True for Moon7 and false for Moon_7; an empty name counts as one part too.
            var isOnePart = name.All(char.IsAsciiLetterOrDigit);
            if (isOnePart || NicknameValidator.FindErrorTextKey(name) != null)
                yield return $"the leaderboard bot '{name}' must be a valid nickname of two parts with '.', '_' or '-' between them";
        }
        // Case is ignored, so Moon_7 and moon_7 clash. Each group gives one message, however many
        // share the name.
        foreach (var sameNames in names.GroupBy(name => name, StringComparer.OrdinalIgnoreCase).Where(group => group.Count() > 1))
            yield return $"two leaderboard bots are called '{sameNames.Key}'";
    }
}

namespace Workbench;

/// <summary>Checks that the bots of the leaderboard have valid and different names.</summary>
internal static class LeaderboardBotChecks
{
    private const int ExpectedBotCount = 199;

    [ContentCheck]
    private static IEnumerable<string> FindBotNameErrors()
    {
        var names = LeaderboardBots.Load().Names;
        if (names.Count != ExpectedBotCount)
            yield return $"the leaderboard must have {ExpectedBotCount} bots, not {names.Count}";
        foreach (
            var name in names.Where(name => Nickname.FindErrorKey(name) != null || !name.Any(letter => !char.IsAsciiLetterOrDigit(letter)))
        )
            yield return $"the leaderboard bot '{name}' must be a valid nickname of two parts with '.', '_' or '-' between them";
        foreach (var name in names.GroupBy(name => name, StringComparer.OrdinalIgnoreCase).Where(group => group.Count() > 1))
            yield return $"two leaderboard bots are called '{name.Key}'";
    }
}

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
            yield return $"the town has {names.Count} neighbours in place of {ExpectedBotCount}";
        foreach (
            var name in names.Where(name => Nickname.FindErrorKey(name) != null || !name.Any(letter => !char.IsAsciiLetterOrDigit(letter)))
        )
            yield return $"the neighbour '{name}' has no nickname of two parts";
        foreach (var name in names.GroupBy(name => name, StringComparer.OrdinalIgnoreCase).Where(group => group.Count() > 1))
            yield return $"two neighbours are called '{name.Key}'";
    }
}

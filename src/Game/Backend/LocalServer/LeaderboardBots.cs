namespace RibbonRoom;

/// <summary>
/// The bots (simulated players) on the local server's leaderboards. Their levels rise with the age of the player's account.
/// </summary>
public sealed class LeaderboardBots(IReadOnlyList<string> names)
{
    private const int MaxBotLevelForNewAccount = 60,
        SameCountryBotInterval = 3;

    public static LeaderboardBots Load() =>
        new(Assets.ReadText("town/neighbors.txt").Split('\n', StringSplitOptions.RemoveEmptyEntries | StringSplitOptions.TrimEntries));

    public IReadOnlyList<string> Names => names;

    public bool IsBotName(string name) => names.Contains(name, StringComparer.OrdinalIgnoreCase);

    /// <summary>Returns the bots, sorted by level from high to low.</summary>
    /// <returns>The name and level of each bot, and whether it also appears on the country leaderboard.</returns>
    public IEnumerable<(string Name, int Level, bool IsSameCountry)> GetRankedBots(double accountAgeDays) =>
        names
            .Select(
                (name, place) => (Name: name, Level: GetBotLevel(place, accountAgeDays), IsSameCountry: place % SameCountryBotInterval == 1)
            )
            .OrderByDescending(bot => bot.Level);

    private int GetBotLevel(int botIndex, double accountAgeDays)
    {
        // 1 for the first bot, 0 for the last.
        var relativeRank = 1 - botIndex / (double)Math.Max(1, names.Count - 1);
        var startLevel = 1 + (int)((MaxBotLevelForNewAccount - 1) * relativeRank * relativeRank);
        var daysPerLevel = 10 + botIndex * 7 % 21;
        var completedLevels = (int)(Math.Max(0, accountAgeDays) / daysPerLevel);
        return startLevel + completedLevels;
    }
}

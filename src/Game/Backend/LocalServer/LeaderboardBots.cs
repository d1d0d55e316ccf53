namespace RibbonRoom;

/// <summary>The neighbours: who they are comes from the content, how far they are from the age of the player's account.</summary>
public sealed class LeaderboardBots(IReadOnlyList<string> names)
{
    private const int MaxStartLevel = 60,
        SameCountryBotInterval = 3;

    public static LeaderboardBots Load() =>
        new(Assets.ReadText("town/neighbours.txt").Split('\n', StringSplitOptions.RemoveEmptyEntries | StringSplitOptions.TrimEntries));

    public IReadOnlyList<string> Names => names;

    public bool IsBotName(string name) => names.Contains(name, StringComparer.OrdinalIgnoreCase);

    /// <summary>Best first.</summary>
    /// <param name="ageDays">Of the account.</param>
    /// <returns>Also whether they live in the player's street.</returns>
    public IEnumerable<(string Name, int Level, bool IsStreet)> GetRankedBots(double ageDays) =>
        names
            .Select((name, place) => (Name: name, Level: GetLevel(place, ageDays), IsStreet: place % SameCountryBotInterval == 1))
            .OrderByDescending(neighbour => neighbour.Level);

    private int GetLevel(int botIndex, double ageDays)
    {
        var lead = 1 - botIndex / (double)Math.Max(1, names.Count - 1);
        var daysALevel = 10 + botIndex * 7 % 21;
        return 1 + (int)((MaxStartLevel - 1) * lead * lead) + (int)(Math.Max(0, ageDays) / daysALevel);
    }
}

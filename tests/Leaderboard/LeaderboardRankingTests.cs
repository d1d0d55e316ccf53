using static RibbonRoom.BackendApiModels;

namespace Tests.LeaderboardTests;

/// <summary>The old server does not return the player's rank, so the game puts the player into the list.</summary>
public sealed class LeaderboardRankingTests : IDisposable
{
    private readonly HeadlessGame _game = new();

    public void Dispose() => _game.Dispose();

    [Theory]
    [InlineData(1, "me a b")]
    [InlineData(2, "a me b")]
    [InlineData(9, "a b c")] // The player's rank is behind the listed players.
    [InlineData(0, "a b c")] // The player has no rank yet.
    public void ThePlayerIsListedAtTheRankThatTheServerReports(int rank, string names)
    {
        var player = new LeaderboardEntity { corvane_id = "rosie", display_name = "me" };
        player.SetRanks(new() { rank = rank });
        player.SetWorldLeaderboard([.. "abc".Select(letter => new LeaderboardPlayer { display_name = $"{letter}" })], level: 5);
        Assert.Equal(names, string.Join(' ', player.leaderboard_items!.Select(row => row.display_name)));
    }

    [Theory]
    [InlineData("9 7 5", 8, 2, "9 8 7 5")]
    [InlineData("5 9 7", 9, 2, "9 9 7 5")] // The player comes after another one of the same level.
    [InlineData("9 7 5", 20, 1, "20 9 7 5")]
    [InlineData("9 7 5", 1, 4, "9 7 5")] // The player comes after the last row and is not listed.
    // More players of the last row's level may follow, so the player is ranked behind all 100 places.
    [InlineData("9 7 5", 5, 101, "9 7 5")]
    public void IfTheServerReportsNoRankThePlayerIsRankedByLevel(
        string levelsOfOthers,
        int ownLevel,
        int expectedRank,
        string expectedLevels
    )
    {
        // The new server always reports a rank.
        AppSettings.SettingOverridesByName["OldBackendAddress"] = "https://backend.example";
        List<LeaderboardPlayer> CreateRowsOfOthers() =>
            [
                .. levelsOfOthers
                    .Split(' ')
                    .Select((level, index) => new LeaderboardPlayer { display_name = $"Neighbor{index}", level = int.Parse(level) }),
            ];
        // Both old rows of the player must disappear.
        var oldRowOfPlayer = new LeaderboardPlayer { id = "rosie", level = 1 };
        var oldRowFromOtherDevice = new LeaderboardPlayer { id = "old rosie", display_name = "Rosie" };
        var player = new LeaderboardEntity
        {
            corvane_id = "rosie",
            display_name = "Rosie",
            leaderboard_items = [.. CreateRowsOfOthers(), oldRowOfPlayer, oldRowFromOtherDevice],
            country_leaderboard_items = CreateRowsOfOthers(),
        };
        player.UpdateRanksAndPlayerLevel(ownLevel);
        Assert.Equal(expectedRank, player.rank);
        Assert.Equal(expectedRank, player.rank_country);
        Assert.Equal(expectedLevels, string.Join(' ', player.leaderboard_items!.Select(row => row.level)));
    }
}

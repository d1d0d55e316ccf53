using static RibbonRoom.BackendApiModels;

namespace RibbonRoom;

// Computes the player's rank on the leaderboards, because the old version of the backend does not return it.
public sealed partial class LeaderboardEntity
{
    public void UpdateRanksAndPlayerLevel(int level)
    {
        // The level is always updated, because the backend may not know the player's new level yet.
        foreach (var row in GetCurrentPlayerRows())
            row.level = level;
        var usesLocalBackend = !BackendApiConfig.IsBackendConfigured;
        var doesBackendReturnRanks = use_new_leaderboard || usesLocalBackend;
        if (doesBackendReturnRanks && rank > 0)
            return;
        if (leaderboard_items is not { Count: > 1 } || country_leaderboard_items is not { Count: > 1 })
            return;
        (leaderboard_items, rank) = InsertCurrentPlayerByLevel(leaderboard_items, level);
        (country_leaderboard_items, rank_country) = InsertCurrentPlayerByLevel(country_leaderboard_items, level);
    }

    // Inserts the player's row into the leaderboard, which is sorted by level.
    private (List<LeaderboardPlayer> Rows, int Place) InsertCurrentPlayerByLevel(List<LeaderboardPlayer> leaderboard, int level)
    {
        var otherRows = leaderboard.Where(row => !IsCurrentPlayerRow(row.id) && row.display_name != display_name);
        var rows = otherRows.OrderByDescending(row => row.level).ToList();
        var maxRows = BackendApiConfig.MaxLeaderboardRows;
        var mayUnlistedPlayersHaveSameLevel = rows.Count > 0 && rows[^1].level == level;
        if (mayUnlistedPlayersHaveSameLevel)
        {
            var placeBelowFullLeaderboard = maxRows + 1;
            return ([.. rows.Take(maxRows)], placeBelowFullLeaderboard);
        }

        var rowsAhead = rows.Count(row => row.level >= level);
        var isBelowAllRows = rows.Count > 0 && rowsAhead == rows.Count;
        if (!isBelowAllRows)
            rows.Insert(rowsAhead, CreateCurrentPlayerRow(level));
        return ([.. rows.Take(maxRows)], Place: rowsAhead + 1);
    }
}

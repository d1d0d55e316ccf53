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
        var hasRankOfBackend = (use_new_leaderboard || !BackendApiConfig.IsBackendConfigured) && rank > 0;
        if (hasRankOfBackend)
            return;
        if (leaderboard_items is not { Count: > 1 } || country_leaderboard_items is not { Count: > 1 })
            return;
        (leaderboard_items, rank) = InsertCurrentPlayerByLevel(leaderboard_items, level);
        (country_leaderboard_items, rank_country) = InsertCurrentPlayerByLevel(country_leaderboard_items, level);
    }

    // Inserts the player's row into the leaderboard, which is sorted by level. A player with the same level as the last row is placed below
    // the visible rows.
    private (List<LeaderboardPlayer> Rows, int Place) InsertCurrentPlayerByLevel(List<LeaderboardPlayer> leaderboard, int level)
    {
        var otherRows = leaderboard.Where(row => !IsCurrentPlayerRow(row.id) && row.display_name != display_name);
        var rows = otherRows.OrderByDescending(row => row.level).ToList();
        var rowsAhead = rows.Count(row => row.level >= level);
        var isBelowAllRows = rows.Count > 0 && rowsAhead == rows.Count;
        if (!isBelowAllRows)
        {
            rows.Insert(rowsAhead, CreateCurrentPlayerRow(level));
            return ([.. rows.Take(BackendApiConfig.MaxLeaderboardRows)], rowsAhead + 1);
        }
        var isExactPlaceUnknown = rows[^1].level == level;
        var placeBelowRows = isExactPlaceUnknown ? BackendApiConfig.MaxLeaderboardRows + 1 : rowsAhead + 1;
        return ([.. rows.Take(BackendApiConfig.MaxLeaderboardRows)], placeBelowRows);
    }
}

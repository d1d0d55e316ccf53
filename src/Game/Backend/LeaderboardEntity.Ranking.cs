using static RibbonRoom.ApiModels;

namespace RibbonRoom;

// Computes the player's rank for the old version of the backend, which only returns the rows.
public sealed partial class LeaderboardEntity
{
    public void UpdateRanking(int level)
    {
        // The row is updated for every backend, because a backend may not know the player's new level yet.
        foreach (var row in GetOwnRows())
            row.level = level;
        var hasRankOfBackend = (use_new_leaderboard || !ApiConfig.IsBackendConfigured) && rank > 0;
        if (hasRankOfBackend)
            return;
        if (leaderboard_items is not { Count: > 1 } || country_leaderboard_items is not { Count: > 1 })
            return;
        (leaderboard_items, rank) = InsertOwnRowByLevel(leaderboard_items, level);
        (country_leaderboard_items, rank_country) = InsertOwnRowByLevel(country_leaderboard_items, level);
    }

    // Inserts the player's row by level. If the player has the same level as the last row, the exact place is unknown, so the player is
    // placed below the visible rows.
    private (List<LeaderboardItem> Rows, int Place) InsertOwnRowByLevel(List<LeaderboardItem> leaderboard, int level)
    {
        var otherRows = leaderboard.Where(row => !IsOwnRow(row.id) && row.display_name != display_name);
        var rows = otherRows.OrderByDescending(row => row.level).ToList();
        var ownIndex = rows.Count == 0 ? 0 : rows.FindIndex(row => row.level < level);
        var isListed = ownIndex >= 0;
        int place;
        if (isListed)
        {
            rows.Insert(ownIndex, CreateOwnRow(level));
            place = ownIndex + 1;
        }
        else
        {
            var equalsLastRow = rows[^1].level == level;
            place = equalsLastRow ? ApiConfig.MaxLeaderboardRows + 1 : rows.Count + 1;
        }
        return ([.. rows.Take(ApiConfig.MaxLeaderboardRows)], place);
    }
}

using static RibbonRoom.BackendApiModels;

namespace RibbonRoom;

// Puts the player's row into the leaderboards.
public sealed partial class LeaderboardEntity
{
    /// <summary>
    /// Updates the player's level on the leaderboards. Also computes the player's rank, because the old version of the backend does not
    /// return it.
    /// </summary>
    public void UpdateRanksAndPlayerLevel(int level)
    {
        // The level is always updated, because the backend may not know the player's new level yet.
        foreach (var row in GetCurrentPlayerRows())
            row.level = level;
        if (IsFromNewBackend && rank > 0)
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

    // The server inside the game, which is used if no backend is configured, works like the new version of the backend.
    private bool IsFromNewBackend => use_new_leaderboard || !BackendApiConfig.IsBackendConfigured;

    public string GetCurrentPlayerRowId() => IsFromNewBackend ? GetPublicPlayerId(corvane_id) : corvane_id;

    public bool IsCurrentPlayerRow(string id) => id != "" && id == GetCurrentPlayerRowId();

    public void SetWorldLeaderboard(List<LeaderboardPlayer> rows, int level) =>
        leaderboard_items = InsertCurrentPlayerAtRank(rows, rank, level);

    public void SetCountryLeaderboard(List<LeaderboardPlayer> rows, int level) =>
        country_leaderboard_items = InsertCurrentPlayerAtRank(rows, rank_country, level);

    private IEnumerable<LeaderboardPlayer> GetCurrentPlayerRows() =>
        (leaderboard_items ?? []).Concat(country_leaderboard_items ?? []).Where(row => IsCurrentPlayerRow(row.id));

    // The inserted row replaces the player's row from the server, which may be older.
    private List<LeaderboardPlayer> InsertCurrentPlayerAtRank(List<LeaderboardPlayer> rows, int rank, int level)
    {
        var maxRowCount = rows.Count;
        if (maxRowCount == 0 || rank <= 0)
            return rows;
        rows.RemoveAll(row => IsCurrentPlayerRow(row.id));
        var playersAhead = rank - 1;
        if (playersAhead > rows.Count)
            return rows;
        rows.Insert(playersAhead, CreateCurrentPlayerRow(level));
        return [.. rows.Take(maxRowCount)];
    }

    private LeaderboardPlayer CreateCurrentPlayerRow(int level) =>
        new()
        {
            id = GetCurrentPlayerRowId(),
            display_name = display_name,
            country_code = country_code,
            country = country,
            level = level,
        };
}

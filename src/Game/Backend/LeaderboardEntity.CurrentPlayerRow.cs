/*
 * Recognises the player's row in the two leaderboards by its id and places it at a rank that is
 * already known. Both setters hand their rows and the stored rank to InsertCurrentPlayerAtRank, so
 * rank or rank_country must be up to date before the call.
 */
using static RibbonRoom.BackendApiModels;

namespace RibbonRoom;

public sealed partial class LeaderboardEntity
{
    public string GetCurrentPlayerRowId() =>
        use_new_leaderboard || !BackendApiConfig.IsBackendConfigured ? GetPublicPlayerId(corvane_id) : corvane_id;

    /// <summary>
    /// Rows without an id never match, even while the player's own id is empty too.
    /// </summary>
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
        // Counted before the player's old row is removed, so that the final Take can restore this
        // length.
        var maxRowCount = rows.Count;
        if (maxRowCount == 0 || rank <= 0)
            return rows;
        rows.RemoveAll(row => IsCurrentPlayerRow(row.id));
        var playersAhead = rank - 1;
        // With ten rows that lack the player, rank 11 inserts at index 10 and Take cuts the row
        // off again. Rank 12 would make Insert throw.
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

using static RibbonRoom.ApiModels;

namespace RibbonRoom;

// The old generation of the backend lists players without placing them, so the game does.
public sealed partial class LeaderboardEntity
{
    public void UpdateRanking(int level)
    {
        // Also a backend that places players may not have heard of the level yet.
        foreach (var row in GetOwnRows())
            row.level = level;
        var isPlaced = (use_new_leaderboard || !ApiConfig.HasServer) && rank > 0;
        if (isPlaced || leaderboard_items is not { Count: > 1 } world || country_leaderboard_items is not { Count: > 1 } street)
            return;
        (leaderboard_items, rank) = InsertOwnRowByLevel(world, level);
        (country_leaderboard_items, rank_country) = InsertOwnRowByLevel(street, level);
    }

    // A player who equals the last row may stand anywhere below it, so she only counts as past the end.
    private (List<LeaderboardItem> Rows, int Place) InsertOwnRowByLevel(List<LeaderboardItem> board, int level)
    {
        List<LeaderboardItem> rows =
        [
            .. board.Where(row => !IsOwnRow(row.id) && row.display_name != display_name).OrderByDescending(row => row.level),
        ];
        var overtaken = rows.FindIndex(row => row.level < level);
        var place =
            rows.Count == 0 ? 1
            : overtaken >= 0 ? overtaken + 1
            : rows[^1].level == level ? ApiConfig.MaxLeaderboardRows + 1
            : rows.Count + 1;
        if (rows.Count == 0 || overtaken >= 0)
            rows.Insert(place - 1, CreateOwnRow(level));
        return ([.. rows.Take(ApiConfig.MaxLeaderboardRows)], place);
    }
}

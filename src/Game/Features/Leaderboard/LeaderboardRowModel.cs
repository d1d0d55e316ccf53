using static RibbonRoom.BackendApiModels;

namespace RibbonRoom;

/// <summary>
/// A row of the leaderboard. The last row is empty, so that the player's own row, which is pinned to the bottom, hides no other player.
/// </summary>
public sealed class LeaderboardRowModel(int rank, bool isOwnRow, LeaderboardPlayer? player) : RecyclingListRowModel
{
    /// <summary>The rank, counted from 1.</summary>
    public int Rank => rank;
    public bool IsCurrentPlayer => isOwnRow;
    public LeaderboardPlayer? RankedPlayer => player;

    public static List<RecyclingListRowModel> CreateRows(LeaderboardEntity savedLeaderboard, List<LeaderboardPlayer> rankedPlayers) =>
        [
            .. rankedPlayers.Select(
                (player, index) => new LeaderboardRowModel(index + 1, savedLeaderboard.IsCurrentPlayerRow(player.id), player)
            ),
            new LeaderboardRowModel(rankedPlayers.Count + 1, isOwnRow: false, player: null),
        ];
}

using static RibbonRoom.ApiModels;

namespace RibbonRoom;

/// <summary>A row of the leaderboard. The last row has no player: it leaves room for the player's pinned row.</summary>
public sealed class LeaderboardRowModel(int rank, bool isOwnRow, LeaderboardItem? player) : BaseRecycleScrollModel
{
    /// <summary>The rank, from 1.</summary>
    public int Rank => rank;
    public bool IsOwnRow => isOwnRow;
    public LeaderboardItem? RankedPlayer => player;

    public static List<BaseRecycleScrollModel> CreateRows(LeaderboardEntity account, List<LeaderboardItem> rankedPlayers) =>
        [
            .. rankedPlayers.Select((player, index) => new LeaderboardRowModel(index + 1, account.IsOwnRow(player.id), player)),
            new LeaderboardRowModel(rankedPlayers.Count + 1, isOwnRow: false, player: null),
        ];
}

using static RibbonRoom.ApiModels;

namespace RibbonRoom;

/// <summary>A row of the list. The last one has no player: it leaves room for the pinned row.</summary>
public sealed class LeaderboardItemModel(int order, bool isSelf, LeaderboardItem? player) : BaseRecycleScrollModel
{
    /// <summary>The place, from 1.</summary>
    public int Order => order;
    public bool IsSelf => isSelf;
    public LeaderboardItem? LeaderboardItemEntity => player;

    public static List<BaseRecycleScrollModel> Rows(LeaderboardEntity account, List<LeaderboardItem> board) =>
        [
            .. board.Select((player, index) => new LeaderboardItemModel(index + 1, account.IsMyRecord(player.id), player)),
            new LeaderboardItemModel(board.Count + 1, isSelf: false, player: null),
        ];
}

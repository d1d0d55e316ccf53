namespace RibbonRoom;

/// <summary>What became of a room whose piece was made.</summary>
/// <param name="IsLastRoom">There is no further room; this one can be played on.</param>
/// <param name="PresentRewards">What its presents have paid, for each of them.</param>
/// <param name="FurnitureExchangeReward">What the furniture that stays behind was exchanged for, if there was any.</param>
public readonly record struct FinishedRoom(
    bool IsLastRoom,
    List<(Coordinate Place, GrantedRewards Paid)> PresentRewards,
    GrantedRewards? FurnitureExchangeReward = null
);

// From room to room.
public sealed partial class MiniBoardProgressionHandler
{
    /// <summary>Notes a finer piece than any before; false for one that was made before.</summary>
    public bool TrySaveHigherFurnitureLevel(int level)
    {
        if (level <= MiniBoardProgressionExtraEntity.MaxLevelItemSeen)
            return false;
        MiniBoardProgressionExtraEntity.MaxLevelItemSeen = level;
        return true;
    }

    /// <summary>Reports how far the player has come.</summary>
    public void ReportMaxFurnitureLevel() => ReportGainedPoints(0, "max_level_item");

    /// <summary>
    /// The room has what it wanted: presents are paid, furniture is exchanged as at the event's end, currencies and crates go into the bubble and
    /// the piece on top of it, and the record is in the next room, all in one save. The view follows when the door has opened.
    /// </summary>
    public FinishedRoom CompleteRoom(ItemInfo target)
    {
        var record = MiniBoardProgressionExtraEntity;
        if (IsLastBoard)
        {
            record.IsLastBoardCompleted = true;
            SaveBoard();
            return new(IsLastRoom: true, []);
        }

        List<(Coordinate, GrantedRewards)> presents = [];
        var trigger = RewardReason;
        var isFurniture = record
            .MiniBoardAreaEntity.Positions.Select(position => position.Item)
            .OfType<MiniBoardItemEntity>()
            .ToLookup(item => item.SetID == extraConfig.MainItemSetID);
        var (left, furniture) = (
            isFurniture[false].ToList(),
            isFurniture[true].Where(IsFreeOfJellyAndBox).Select(item => item.ToItemInfo()).ToList()
        );
        furniture.Remove(target);
        var isCrate = left.ToLookup(item =>
            MiniBoardData.GetExactItemData(item.SetID, item.Level, skipWarning: true) is BoardItemPerishableSpawner
        );
        foreach (var crate in isCrate[true])
            record.AddToRewardBubbleBottom(crate.ToItemInfo(), RemoveJellyAndBox(crate));
        foreach (var item in isCrate[false].Where(item => MiniBoardData.IsCurrency(item.SetID)))
            record.AddToRewardBubbleBottom(item.ToItemInfo());
        record.AddToRewardBubble(target);
        record.MoveAllWaitingRewardsTo(target);
        record.SwitchToBoard(BoardIndex + 1);
        foreach (var item in isCrate[false])
            if (item.GameMainReward is { } present)
                presents.Add((item.BoardIndex, present.GrantReward(trigger)));
        var coins = GetExchangeReward(furniture)?.GrantReward(trigger);
        SaveBoard();
        NotifyOfWaitingRewards();
        return new(IsLastRoom: false, presents, coins);
    }

    /// <summary>What still lies in jelly or in a box belongs to the room.</summary>
    public static bool IsFreeOfJellyAndBox(MiniBoardItemEntity item) => item is { IsJelly: false, IsBoxed: false };

    /// <summary>A room that lacks cells is built anew. Its things go into the bubble, except for fixtures.</summary>
    public void RepairRoom()
    {
        var area = MiniBoardEntity.MiniBoardAreaEntity;
        if (area.Positions is not [.., { Index: var last }] || area.Positions.Count == (last.x + 1) * (last.y + 1))
            return;
        LogManager.LogWarning($"The room {BoardIndex} has {area.Positions.Count} cells and is built anew");
        foreach (var item in area.Positions.Select(position => position.Item).OfType<MiniBoardItemEntity>())
            if (MiniBoardData.GetBoardItemData(item.ToItemInfo()) is not (null or BoardItemFixture))
                MiniBoardEntity.ActiveRewards.Add(new(item.ToItemInfo(), item.GameMainReward, RemoveJellyAndBox(item)));
        area.Positions = [];
    }

    private static MiniBoardItemEntity RemoveJellyAndBox(MiniBoardItemEntity item)
    {
        (item.IsJelly, item.IsBoxed) = (false, false);
        return item;
    }
}

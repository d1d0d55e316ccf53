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
        var savedBoard = MiniBoardProgressionExtraEntity;
        if (IsLastBoard)
        {
            savedBoard.IsLastBoardCompleted = true;
            SaveBoard();
            return new(IsLastRoom: true, []);
        }

        // Names the room that is left, so it must be read before the switch.
        var rewardReason = RewardReason;
        var roomItems = savedBoard.MiniBoardAreaEntity.Positions.Select(position => position.Item).OfType<MiniBoardItemEntity>().ToList();
        var otherItems = roomItems.FindAll(item => item.SetID != extraConfig.MainItemSetID);
        var crates = otherItems.FindAll(IsCrate);
        var currenciesAndPresents = otherItems.FindAll(item => !IsCrate(item));
        var furnitureToExchange = roomItems
            .FindAll(item => item.SetID == extraConfig.MainItemSetID && IsFreeOfJellyAndBox(item))
            .ConvertAll(item => item.ToItemInfo());
        furnitureToExchange.Remove(target);

        foreach (var crate in crates)
        {
            RemoveJellyAndBox(crate);
            savedBoard.AddToRewardBubbleBottom(crate.ToItemInfo(), crate);
        }
        foreach (var currency in currenciesAndPresents.Where(item => MiniBoardData.IsCurrency(item.SetID)))
            savedBoard.AddToRewardBubbleBottom(currency.ToItemInfo());
        savedBoard.AddToRewardBubble(target);
        savedBoard.MoveAllWaitingRewardsTo(target);
        savedBoard.SwitchToBoard(BoardIndex + 1);

        List<(Coordinate, GrantedRewards)> presentRewards = [];
        foreach (var item in currenciesAndPresents)
            if (item.GameMainReward is { } present)
                presentRewards.Add((item.BoardIndex, present.GrantReward(rewardReason)));
        var exchangeReward = GetExchangeReward(furnitureToExchange)?.GrantReward(rewardReason);
        SaveBoard();
        NotifyOfWaitingRewards();
        return new(IsLastRoom: false, presentRewards, exchangeReward);
    }

    private bool IsCrate(MiniBoardItemEntity item) =>
        MiniBoardData.GetExactItemData(item.SetID, item.Level, skipWarning: true) is BoardItemPerishableSpawner;

    /// <summary>What still lies in jelly or in a box belongs to the room.</summary>
    public static bool IsFreeOfJellyAndBox(MiniBoardItemEntity item) => item is { IsJelly: false, IsBoxed: false };

    /// <summary>A room that lacks cells is built anew. Its things go into the bubble, except for fixtures.</summary>
    public void RepairRoom()
    {
        var positions = MiniBoardEntity.MiniBoardAreaEntity.Positions;
        if (positions.Count == 0)
            return;
        var lastIndex = positions[^1].Index;
        if (positions.Count == (lastIndex.x + 1) * (lastIndex.y + 1))
            return;
        LogManager.LogWarning($"The room {BoardIndex} has {positions.Count} cells and is built anew");
        foreach (var item in positions.Select(position => position.Item).OfType<MiniBoardItemEntity>())
        {
            if (MiniBoardData.GetBoardItemData(item.ToItemInfo()) is null or BoardItemFixture)
                continue;
            RemoveJellyAndBox(item);
            MiniBoardEntity.ActiveRewards.Add(new(item.ToItemInfo(), item.GameMainReward, item));
        }
        MiniBoardEntity.MiniBoardAreaEntity.Positions = [];
    }

    private static void RemoveJellyAndBox(MiniBoardItemEntity item)
    {
        item.IsJelly = false;
        item.IsBoxed = false;
    }
}

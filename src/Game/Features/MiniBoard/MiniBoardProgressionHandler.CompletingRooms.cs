namespace RibbonRoom;

/// <summary>The result of completing a room.</summary>
/// <param name="IsFinalRoom">True if there is no further room. The player can keep playing in the last one.</param>
/// <param name="RewardsOfRemainingPresents">The rewards of the presents that were left on the board, with their positions.</param>
/// <param name="CurrencyForRemainingItems">The coins for the furniture and closed crates that were left on the board, or null if there were none.</param>
public readonly record struct MiniBoardRoomResult(
    bool IsFinalRoom,
    List<(Coordinate Coordinate, GrantedRewards Rewards)> RewardsOfRemainingPresents,
    GrantedRewards? CurrencyForRemainingItems = null
);

public sealed partial class MiniBoardProgressionHandler
{
    /// <summary>
    /// Completes the room after the player has made its goal piece: grants the remaining presents, exchanges the other furniture and closed
    /// crates for coins, puts currencies, open crates and the goal piece into the reward bubble, and switches to the next room.
    /// </summary>
    private MiniBoardRoomResult CompleteRoom(ItemInfo goalItem)
    {
        var savedBoard = SavedProgress;
        if (IsFinalRoom)
        {
            savedBoard.IsLastBoardCompleted = true;
            return new(IsFinalRoom: true, []);
        }

        // Must be read before the switch to the next room, because it contains the room number.
        var reasonOfCompletedRoom = RewardReasonForAnalytics;
        var roomItems = savedBoard.MiniBoardAreaEntity.Positions.Select(position => position.Item).OfType<MiniBoardItemEntity>().ToList();
        var otherItems = roomItems.FindAll(item => !IsFurniture(item));
        var crates = otherItems.FindAll(IsCrate);
        var currencies = otherItems.FindAll(item => !IsCrate(item) && MiniBoardData.IsCurrencyItemSet(item.SetID));
        var presents = otherItems.FindAll(item => !IsCrate(item) && item.GameMainReward != null);
        var itemsToExchange = roomItems.FindAll(IsExchangedWhenRoomIsCompleted).ConvertAll(item => item.ToItemInfo());
        itemsToExchange.Remove(goalItem);

        AddRoomItemsToRewardBubble(crates, currencies, goalItem);
        savedBoard.SwitchToRoom(RoomIndex + 1);

        var presentRewards = GrantRewardsOfPresents(presents, reasonOfCompletedRoom);
        var exchangeReward = GetCurrencyForItems(itemsToExchange)?.GrantReward(reasonOfCompletedRoom);
        return new(IsFinalRoom: false, presentRewards, exchangeReward);
    }

    private static List<(Coordinate, GrantedRewards)> GrantRewardsOfPresents(List<MiniBoardItemEntity> presents, string reason) =>
        presents.ConvertAll(present => (present.BoardIndex, present.GameMainReward.GrantReward(reason)));

    private void AddRoomItemsToRewardBubble(List<MiniBoardItemEntity> crates, List<MiniBoardItemEntity> currencies, ItemInfo goalItem)
    {
        var savedBoard = SavedProgress;
        foreach (var crate in crates)
        {
            RemoveJellyAndBox(crate);
            savedBoard.AddItemToEndOfRewardBubble(crate.ToItemInfo(), crate);
        }
        foreach (var currency in currencies)
            savedBoard.AddItemToEndOfRewardBubble(currency.ToItemInfo());
        savedBoard.AddItemsToRewardBubble(goalItem);
        savedBoard.AttachWaitingMergeRewardsToItem(goalItem);
    }

    private bool IsFurniture(MiniBoardItemEntity item) => item.SetID == extraConfig.MainItemSetID;

    private bool IsCrate(MiniBoardItemEntity item) =>
        MiniBoardData.GetItemData(item.SetID, item.Level, skipWarning: true) is PerishableSpawnerBoardItem;

    /// <summary>
    /// True for furniture and closed crates that are neither in jelly nor in a box. The player gets coins for them when leaving the room.
    /// </summary>
    public bool IsExchangedWhenRoomIsCompleted(MiniBoardItemEntity item) =>
        item is { IsJelly: false, IsBoxed: false } && (IsFurniture(item) || IsClosedCrate(item));

    /// <summary>True for an item that becomes a crate when it is merged.</summary>
    private bool IsClosedCrate(MiniBoardItemEntity item) =>
        !IsCrate(item) && MiniBoardData.AllItemSetsById.GetValueOrDefault(item.SetID)?.Items.LastOrDefault() is PerishableSpawnerBoardItem;

    /// <summary>Empties a saved room with missing cells, so that it is built again. Its movable items go into the reward bubble.</summary>
    public void ResetRoomIfCellsMissing()
    {
        var positions = SavedProgress.MiniBoardAreaEntity.Positions;
        if (!IsAnyCellMissing(positions))
            return;
        LogManager.LogWarning($"The room {RoomIndex} has {positions.Count} cells and is built anew");
        foreach (var item in positions.Select(position => position.Item).OfType<MiniBoardItemEntity>())
        {
            if (MiniBoardData.GetItemData(item.ToItemInfo()) is null or ImmovableBoardItem)
                continue;
            RemoveJellyAndBox(item);
            SavedProgress.ActiveRewards.Add(new(item.ToItemInfo(), item.GameMainReward, item));
        }
        SavedProgress.MiniBoardAreaEntity.Positions = [];
    }

    private static bool IsAnyCellMissing(List<MiniBoardPositionEntity> positions)
    {
        if (positions.Count == 0)
            return false;
        var lastIndex = positions[^1].Index;
        var expectedCellCount = (lastIndex.x + 1) * (lastIndex.y + 1);
        return positions.Count != expectedCellCount;
    }

    private static void RemoveJellyAndBox(MiniBoardItemEntity item)
    {
        item.IsJelly = false;
        item.IsBoxed = false;
    }

    /// <summary>The furniture level that completes the current room.</summary>
    public int GoalFurnitureLevel => GetGoalFurnitureLevel(RoomIndex);

    public int GetGoalFurnitureLevel(int roomIndex) =>
        roomIndex >= 0 && roomIndex < extraConfig.TargetItemLevels.Count ? extraConfig.TargetItemLevels[roomIndex] : 1;
}

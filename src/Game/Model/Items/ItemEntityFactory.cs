namespace RibbonRoom;

/// <summary>Makes every new item and writes where it came from into its history. A spawner is filled when it first comes onto a board.</summary>
public static class ItemEntityFactory
{
    /// <param name="source">What its history says: a spawner, a tool or an occasion.</param>
    /// <param name="coordinate">Only for an item that has a place already.</param>
    public static ItemEntity Create(ItemInfo itemInfo, string source, Coordinate coordinate = default, bool isJelly = false) =>
        Create(itemInfo, RewardHistoryEntity.CreateFromRecord(RewardHistoryRecord.CreateForOneItem(itemInfo, source)), coordinate, isJelly);

    /// <summary>A won item brings its history along.</summary>
    public static ItemEntity Create(ItemInfo itemInfo, RewardHistoryEntity? history) =>
        Create(itemInfo, RewardHistoryEntity.Combine(history, history2: null), coordinate: default);

    /// <summary>What a new board holds on one of its cells.</summary>
    public static ItemEntity Create(BoardPositionData positionData, Coordinate coordinate)
    {
        var item = Create(new(positionData.SetID, positionData.LevelID), "initial", coordinate, positionData.IsItemLocked);
        item.IsBoxed = positionData.IsItemBoxed;
        item.UnboxLevel = positionData.IsItemBoxed ? positionData.CellUnlockLevel : 0;
        return item;
    }

    public static ItemEntity CreateInBubble(ItemInfo itemInfo, string source, Coordinate coordinate = default)
    {
        var item = Create(itemInfo, source, coordinate);
        item.PutInBubble(DateUtils.GetCurrentMilliseconds() + CurrentGame.Balance.BalanceBubbleConfig.BubbleTimeSeconds * 1000L, source);
        return item;
    }

    /// <summary>What two items become, in the place of the second.</summary>
    public static ItemEntity CreateMerged(ItemEntity dragged, ItemEntity target, ItemInfo itemInfo) =>
        Create(itemInfo, RewardHistoryEntity.Combine(dragged.RewardHistoryEntity, target.RewardHistoryEntity), target.BoardIndex);

    /// <summary>What stands in for a saved item whose kind no longer exists.</summary>
    public static ItemEntity CreateReplacement(ItemEntity replacedItem, ItemInfo itemInfo)
    {
        var item = Create(
            itemInfo,
            RewardHistoryEntity.Combine(replacedItem.RewardHistoryEntity, history2: null),
            replacedItem.BoardIndex,
            replacedItem.IsJelly
        );
        item.IsBoxed = replacedItem.IsBoxed;
        item.UnboxLevel = replacedItem.UnboxLevel;
        return item;
    }

    private static ItemEntity Create(ItemInfo itemInfo, RewardHistoryEntity history, Coordinate coordinate, bool isJelly = false) =>
        new()
        {
            SetID = itemInfo.SetID,
            Level = itemInfo.Level,
            BoardIndex = coordinate,
            IsJelly = isJelly,
            SpawnerState = SpawnerState.NON_INITIALIZED,
            RewardHistoryEntity = history,
        };
}

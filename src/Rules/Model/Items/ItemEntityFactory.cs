namespace RibbonRoom;

/// <summary>Creates all new items, and stores in their history where they came from.</summary>
public static class ItemEntityFactory
{
    /// <param name="coordinate">The position on the board, if the item already has one.</param>
    public static ItemEntity Create(ItemInfo itemInfo, string reason, Coordinate coordinate = default, bool isJelly = false) =>
        Create(
            itemInfo,
            ItemOriginHistoryEntity.CreateFromRecord(ItemOriginRecord.CreateForOneItem(itemInfo, reason)),
            coordinate,
            isJelly
        );

    /// <summary>Creates the item that the player takes from the won items, with a copy of the won item's history.</summary>
    public static ItemEntity Create(ItemInfo itemInfo, ItemOriginHistoryEntity? history) =>
        Create(itemInfo, ItemOriginHistoryEntity.CopyOrCreateEmpty(history), coordinate: default);

    /// <summary>Creates the initial item of a new board's cell.</summary>
    public static ItemEntity Create(InitialCellData initialCell, Coordinate coordinate)
    {
        var item = Create(new(initialCell.SetID, initialCell.LevelID), "initial", coordinate, initialCell.IsItemLocked);
        item.IsBoxed = initialCell.IsItemBoxed;
        item.UnboxLevel = initialCell.IsItemBoxed ? initialCell.CellUnlockLevel : 0;
        return item;
    }

    public static ItemEntity CreateBubbledItem(ItemInfo itemInfo, string reason, BubblesConfig config)
    {
        var item = Create(itemInfo, reason);
        item.PutInBubble(DateUtils.GetCurrentUnixMilliseconds() + config.BubbleTimeSeconds * 1000L, reason);
        return item;
    }

    /// <summary>Creates the item that results from merging two others, at the position of the target.</summary>
    public static ItemEntity CreateMergedItem(ItemEntity dragged, ItemEntity target, ItemInfo itemInfo) =>
        Create(
            itemInfo,
            ItemOriginHistoryEntity.CombineHistories(dragged.RewardHistoryEntity, target.RewardHistoryEntity),
            target.BoardIndex
        );

    /// <summary>Creates the replacement for a saved item whose kind no longer exists.</summary>
    public static ItemEntity CreateReplacementItem(ItemEntity replacedItem, ItemInfo itemInfo)
    {
        var item = Create(
            itemInfo,
            ItemOriginHistoryEntity.CopyOrCreateEmpty(replacedItem.RewardHistoryEntity),
            replacedItem.BoardIndex,
            replacedItem.IsJelly
        );
        item.IsBoxed = replacedItem.IsBoxed;
        item.UnboxLevel = replacedItem.UnboxLevel;
        return item;
    }

    private static ItemEntity Create(ItemInfo itemInfo, ItemOriginHistoryEntity history, Coordinate coordinate, bool isJelly = false) =>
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

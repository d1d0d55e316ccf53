namespace RibbonRoom;

/// <summary>Makes every new item and writes where it came from into its history. A spawner is filled when it first comes onto a board.</summary>
public static class ItemEntityFactory
{
    /// <param name="source">What its history says: a spawner, a tool or an occasion.</param>
    /// <param name="at">Only for an item that has a place already.</param>
    public static ItemEntity Make(ItemInfo kind, string source, Coordinate at = default, bool isJelly = false) =>
        Make(kind, RewardHistoryEntity.Of(RewardHistoryRecord.GetSingle(kind, source)), at, isJelly);

    /// <summary>A won item brings its history along.</summary>
    public static ItemEntity Make(ItemInfo kind, RewardHistoryEntity? history) =>
        Make(kind, RewardHistoryEntity.Combine(history, history2: null), at: default);

    /// <summary>What a new board holds on one of its cells.</summary>
    public static ItemEntity Make(BoardPositionData initial, Coordinate at)
    {
        var item = Make(new(initial.SetID, initial.LevelID), "initial", at, initial.IsItemLocked);
        (item.IsBoxed, item.UnboxLevel) = (initial.IsItemBoxed, initial.IsItemBoxed ? initial.CellUnlockLevel : 0);
        return item;
    }

    public static ItemEntity MakeBubble(ItemInfo kind, string source, Coordinate at = default)
    {
        var item = Make(kind, source, at);
        item.SetBubbleData(DateUtils.CurrentMillisecond() + CurrentGame.Balance.BalanceBubbleConfig.BubbleTimeSeconds * 1000L, source);
        return item;
    }

    /// <summary>What two items become, in the place of the second.</summary>
    public static ItemEntity Merge(ItemEntity dragged, ItemEntity hit, ItemInfo kind) =>
        Make(kind, RewardHistoryEntity.Combine(dragged.RewardHistoryEntity, hit.RewardHistoryEntity), hit.BoardIndex);

    /// <summary>What stands in for a saved item whose kind no longer exists.</summary>
    public static ItemEntity Replace(ItemEntity saved, ItemInfo kind)
    {
        var item = Make(kind, RewardHistoryEntity.Combine(saved.RewardHistoryEntity, history2: null), saved.BoardIndex, saved.IsJelly);
        (item.IsBoxed, item.UnboxLevel) = (saved.IsBoxed, saved.UnboxLevel);
        return item;
    }

    private static ItemEntity Make(ItemInfo kind, RewardHistoryEntity history, Coordinate at, bool isJelly = false) =>
        new()
        {
            SetID = kind.SetID,
            Level = kind.Level,
            BoardIndex = at,
            IsJelly = isJelly,
            SpawnerState = SpawnerState.NON_INITIALIZED,
            RewardHistoryEntity = history,
        };
}

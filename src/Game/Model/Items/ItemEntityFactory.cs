namespace RibbonRoom;

/// <summary>Makes every new item and writes where it came from into its history.</summary>
public static class ItemEntityFactory
{
    public static ItemEntity GetFromRewardsArea(int level, int setID, RewardHistoryEntity? rewardHistoryEntity) =>
        Make(new(setID, level), at: default, RewardHistoryEntity.Combine(rewardHistoryEntity, history2: null));

    public static ItemEntity GetFromMerge(
        ItemEntity mergeItem1,
        ItemEntity mergeItem2,
        ItemInfo targetItemInfo,
        Coordinate targetCoordinate
    ) =>
        Make(targetItemInfo, targetCoordinate, RewardHistoryEntity.Combine(mergeItem1.RewardHistoryEntity, mergeItem2.RewardHistoryEntity));

    public static ItemEntity GetFromMergeProgressiveTask(
        ItemEntity mergeItem1,
        ItemEntity mergeItem2,
        ItemInfo targetItemInfo,
        int taskIndex,
        Coordinate targetCoordinate
    )
    {
        var item = GetFromMerge(mergeItem1, mergeItem2, targetItemInfo, targetCoordinate);
        item.CurrentTaskIndex = taskIndex;
        return item;
    }

    public static ItemEntity GetBubbleItemEntity(ItemInfo itemInfo, Coordinate coordinate, string spawnTrigger)
    {
        var item = Make(itemInfo, coordinate, spawnTrigger);
        item.SetBubbleData(DateUtils.CurrentMillisecond() + Live.Balance.BalanceBubbleConfig.BubbleTimeSeconds * 1000L, spawnTrigger);
        return item;
    }

    /// <summary>The caller sets the bubble's end with <see cref="ItemEntity.SetBubbleData"/>.</summary>
    public static ItemEntity GetBubbleItemEntityExtra(int setID, int level, Coordinate boardIndex, string trigger)
    {
        var item = Make(new(setID, level), boardIndex, trigger);
        item.IsBubbled = true;
        return item;
    }

    public static ItemEntity GetPerishableItem(
        int setID,
        int level,
        bool isLocked,
        Coordinate boardIndex,
        BoardItemPerishableSpawner boardItemPerishableSpawner
    ) => Make(new(setID, level), boardIndex, boardItemPerishableSpawner.ToItemInfo().ToString(), isLocked);

    public static ItemEntity GetBubbleItemFinished(int setID, int level, Coordinate boardIndex, RewardHistoryRecord record) =>
        Make(new(setID, level), boardIndex, RewardHistoryEntity.Of(record));

    public static ItemEntity GetWandBoosterFrom(ItemInfo itemInfo, Coordinate boardIndex) => Make(itemInfo, boardIndex, "booster_2");

    public static ItemEntity GetFromAxe(ItemInfo itemInfo, Coordinate boardIndex) => Make(itemInfo, boardIndex, "booster_1");

    public static ItemEntity GetSpawn(ItemInfo itemInfo, bool isLocked, CellEntity cellEntity, ItemInfo spawnerInfo) =>
        Make(itemInfo, cellEntity.BoardIndex, spawnerInfo.ToString(), isLocked);

    public static ItemEntity GetPerishedItemEntity(BoardItemData perishedItemData, ItemEntity perishableSpawnerEntity)
    {
        var item = Make(perishedItemData.ToItemInfo(), perishableSpawnerEntity.BoardIndex, perishableSpawnerEntity.ToItemInfo().ToString());
        if (perishedItemData is BoardItemProgressive)
            item.CurrentTaskIndex = perishableSpawnerEntity.CurrentTaskIndex;
        return item;
    }

    public static ItemEntity GetFromPickBox(ItemInfo itemInfo, Coordinate coordinate, ItemInfo pickBox) =>
        Make(itemInfo, coordinate, pickBox.ToString());

    public static ItemEntity GetFromCheat(ItemInfo itemInfo) => Make(itemInfo, at: default, "DP");

    public static ItemEntity GetFromCloud(ItemInfo itemInfo, CellEntity cellEntity) =>
        Make(itemInfo, cellEntity.BoardIndex, "cloud", cellEntity.IsItemLocked);

    public static ItemEntity GetFromExtra(ItemInfo itemInfo, Coordinate coordinate) => Make(itemInfo, coordinate, "extra");

    public static ItemEntity GetFromInitialBoardPosition(BoardPositionData initialPositionData, Coordinate coordinate, int unlockedLevel)
    {
        var item = Make(
            new(initialPositionData.SetID, initialPositionData.LevelID),
            coordinate,
            "initial",
            initialPositionData.IsItemLocked
        );
        (item.IsBoxed, item.UnboxLevel) = (initialPositionData.IsItemBoxed, unlockedLevel);
        return item;
    }

    /// <summary>The stand-in for a saved item whose kind no longer exists.</summary>
    public static ItemEntity GetFromLoadBoard(
        ItemInfo itemInfo,
        BoardPositionEntity boardPositionEntity,
        Coordinate coordinate,
        int unlockedLevel
    )
    {
        var saved = boardPositionEntity.Item!;
        var item = Make(itemInfo, coordinate, RewardHistoryEntity.Combine(saved.RewardHistoryEntity, history2: null), saved.IsJelly);
        (item.IsBoxed, item.UnboxLevel) = (saved.IsBoxed, unlockedLevel);
        return item;
    }

    private static ItemEntity Make(ItemInfo kind, Coordinate at, string trigger, bool isJelly = false) =>
        Make(kind, at, RewardHistoryEntity.Of(RewardHistoryRecord.GetSingle(kind, trigger)), isJelly);

    private static ItemEntity Make(ItemInfo kind, Coordinate at, RewardHistoryEntity history, bool isJelly = false) =>
        new()
        {
            SetID = kind.SetID,
            Level = kind.Level,
            BoardIndex = at,
            IsJelly = isJelly,
            RewardHistoryEntity = history,
        };
}

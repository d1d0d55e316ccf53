namespace RibbonRoom;

/// <summary>
/// The doll's house: an event with a series of rooms. Merging furniture up to the room's goal opens the door to the next room.
/// </summary>
public sealed partial class MiniBoardProgressionHandler(
    PlayerSave playerSave,
    RecurringEventMainConfig config,
    MiniBoardRoomsAndItemsConfig extraConfig
) : MiniBoardHandlerBase(playerSave, config)
{
    public MiniBoardRoomsAndItemsConfig RoomsAndItemsConfig => extraConfig;

    public MiniBoardProgressionExtraEntity SavedProgress =>
        playerSave.FeatureEntity!.MiniBoardProgressionExtraEntity ??= CreateSavedProgress();

    public override MiniBoardEntity SavedMiniBoard => SavedProgress;

    public override List<int> ItemSetIdsOfSpawnersWithCountedTaps => extraConfig.SpawnerList;

    /// <summary>The index of the current room, limited because a new configuration may have fewer rooms.</summary>
    public int RoomIndex => Math.Min(SavedProgress.MiniBoardAreaEntity.BoardIndex, RoomCount - 1);

    public int RoomCount => extraConfig.InitialBoardDataList.Count;

    public bool IsFinalRoom => RoomIndex + 1 >= RoomCount;

    public override MiniBoardInitialLayout InitialLayout => extraConfig.InitialBoardDataList[RoomIndex];

    /// <summary>The pieces of furniture, lowest level first.</summary>
    public List<BoardItemData> FurnitureItems => MiniBoardData.AllItemSetsById[extraConfig.MainItemSetID].Items;

    public override List<MiniBoardItemReward> GetItemMergeRewards(ItemInfo consumedItem) =>
        extraConfig.ItemMergeRewardList.Find(reward => reward.SetIDLevel == consumedItem.ToString())?.Rewards ?? [];

    public override ItemInfo GetReplacementForEmptyCrate(int crateSetID)
    {
        var config = extraConfig.PerishableSpawnerList.Find(crate => ItemKeyConverter.ParseItemInfo(crate.SetIDLevel).SetID == crateSetID);
        return ItemKeyConverter.ParseItemInfo(config?.PerishedSpawn);
    }

    /// <summary>
    /// Returns the progress for reports: code name, gained points, highest furniture level, levels missing to the last room's goal, and
    /// room number.
    /// </summary>
    public override string GetProgressForAnalytics(int gainedPoints)
    {
        var highestLevel = SavedProgress.MaxLevelItemSeen;
        var missingLevelCount = GetGoalFurnitureLevel(RoomCount - 1) - highestLevel;
        return string.Join("_", Content.CodeName, gainedPoints, highestLevel, missingLevelCount, RoomIndex + 1);
    }

    protected override void OnInitialized()
    {
        base.OnInitialized();
        SavedProgress.LinkMergeRewardsToBoardItems();
        // A new configuration may have added a room after the one that the player has completed.
        SavedProgress.IsLastBoardCompleted &= IsFinalRoom;
        SaveContentRulesOfNewCrates(SavedProgress);
    }

    private MiniBoardProgressionExtraEntity CreateSavedProgress()
    {
        var savedBoard = new MiniBoardProgressionExtraEntity();
        SaveContentRulesOfNewCrates(savedBoard);
        foreach (var reward in extraConfig.InitialActiveRewards)
            savedBoard.AddItemsToRewardBubble(ItemKeyConverter.ParseItemInfo(reward.SetIDLevel), reward.Quantity);
        return savedBoard;
    }

    /// <summary>
    /// Adds the rules of crates that are new in the configuration. Known crates keep the rules with which the event run began.
    /// </summary>
    private void SaveContentRulesOfNewCrates(MiniBoardProgressionExtraEntity savedBoard)
    {
        var knownSetIds = savedBoard.PerishableSpawnerEntityList.ConvertAll(crate => crate.SetID);
        foreach (var config in extraConfig.PerishableSpawnerList)
        {
            var crateRules = new PerishableSpawnerEntity(config);
            if (!knownSetIds.Contains(crateRules.SetID))
                savedBoard.PerishableSpawnerEntityList.Add(crateRules);
        }
    }
}

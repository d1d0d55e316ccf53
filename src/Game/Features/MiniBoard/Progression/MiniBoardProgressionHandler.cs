namespace RibbonRoom;

/// <summary>
/// The doll's house: an event with a series of rooms. Merging furniture up to the room's goal opens the door to the next room. The player
/// can keep playing in the last one.
/// </summary>
public sealed partial class MiniBoardProgressionHandler(
    BoardEntity boardEntity,
    RecurringEventConfigItem config,
    MiniBoardProgressionExtraConfigItem extraConfig
) : MiniBoardHandlerBase(boardEntity, config)
{
    public MiniBoardProgressionExtraConfigItem ExtraConfig => extraConfig;

    public MiniBoardProgressionExtraEntity MiniBoardProgressionExtraEntity =>
        boardEntity.FeatureEntity!.MiniBoardProgressionExtraEntity ??= CreateExtraEntity();

    public override MiniBoardEntity MiniBoardEntity => MiniBoardProgressionExtraEntity;

    public override List<int> EligibleSpawnerSetIds => extraConfig.SpawnerList;

    /// <summary>The index of the current room, limited because a new configuration may have fewer rooms.</summary>
    public int BoardIndex => Math.Min(MiniBoardProgressionExtraEntity.MiniBoardAreaEntity.BoardIndex, TotalBoardCount - 1);

    public int TotalBoardCount => extraConfig.InitialBoardDataList.Count;

    public bool IsLastBoard => BoardIndex + 1 >= TotalBoardCount;

    public override MiniBoardInitialLayout InitialLayout => extraConfig.InitialBoardDataList[BoardIndex];

    /// <summary>The pieces of furniture, lowest level first.</summary>
    public List<BoardItemData> FurnitureItems => MiniBoardData.ItemSetsById[extraConfig.MainItemSetID].Items;

    /// <summary>The furniture level that completes the current room.</summary>
    public int TargetItemLevel => GetTargetItemLevel(BoardIndex);

    public int GetTargetItemLevel(int boardIndex) =>
        boardIndex >= 0 && boardIndex < extraConfig.TargetItemLevels.Count ? extraConfig.TargetItemLevels[boardIndex] : 1;

    public override List<MiniBoardItemReward> GetItemMergeRewards(ItemInfo merged) =>
        extraConfig.ItemMergeRewardList.Find(reward => reward.SetIDLevel == merged.ToString())?.Rewards ?? [];

    public override ItemInfo GetItemReplacingEmptyCrate(int crateSetID)
    {
        var config = extraConfig.PerishableSpawnerList.Find(crate => ItemKeyParser.ParseItemInfo(crate.SetIDLevel).SetID == crateSetID);
        return ItemKeyParser.ParseItemInfo(config?.PerishedSpawn);
    }

    /// <summary>Returns the code name, gained points, highest furniture level, missing levels and room number.</summary>
    public override string GetReportedProgress(int gainedPoints)
    {
        var highestLevel = MiniBoardProgressionExtraEntity.MaxLevelItemSeen;
        var missingLevelCount = GetTargetItemLevel(TotalBoardCount - 1) - highestLevel;
        return string.Join("_", Content.CodeName, gainedPoints, highestLevel, missingLevelCount, BoardIndex + 1);
    }

    protected override void OnInitialized()
    {
        base.OnInitialized();
        MiniBoardProgressionExtraEntity.ReconnectRewardOwners();
        // A new configuration may have added a room.
        MiniBoardProgressionExtraEntity.IsLastBoardCompleted &= IsLastBoard;
        AddMissingCrateRules(MiniBoardProgressionExtraEntity);
    }

    private MiniBoardProgressionExtraEntity CreateExtraEntity()
    {
        var savedBoard = new MiniBoardProgressionExtraEntity();
        AddMissingCrateRules(savedBoard);
        foreach (var reward in extraConfig.InitialActiveRewards)
            savedBoard.AddItemsToRewardBubble(ItemKeyParser.ParseItemInfo(reward.SetIDLevel), reward.Quantity);
        return savedBoard;
    }

    /// <summary>
    /// Adds the rules of crates that are new in the configuration. Known crates keep the rules with which the event run began.
    /// </summary>
    private void AddMissingCrateRules(MiniBoardProgressionExtraEntity savedBoard)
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

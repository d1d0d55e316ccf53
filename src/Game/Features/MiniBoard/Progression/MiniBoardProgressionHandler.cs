namespace RibbonRoom;

/// <summary>
/// A doll's house, room by room: the finest piece of furniture that a room wants opens the door to the next. The last room can be played on.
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

    /// <summary>The house may have lost a room since she came into the last one.</summary>
    public int BoardIndex => Math.Min(MiniBoardProgressionExtraEntity.MiniBoardAreaEntity.BoardIndex, TotalBoardCount - 1);

    public int TotalBoardCount => extraConfig.InitialBoardDataList.Count;

    public bool IsLastBoard => BoardIndex + 1 >= TotalBoardCount;

    public override MiniBoardInitialLayout InitialLayout => extraConfig.InitialBoardDataList[BoardIndex];

    /// <summary>The furniture, from the smallest piece to the finest.</summary>
    public List<BoardItemData> FurnitureItems => MiniBoardData.ItemSetsById[extraConfig.MainItemSetID].Items;

    /// <summary>The level of the piece that the room wants.</summary>
    public int TargetItemLevel => GetTargetItemLevel(BoardIndex);

    public int GetTargetItemLevel(int boardIndex) =>
        boardIndex >= 0 && boardIndex < extraConfig.TargetItemLevels.Count ? extraConfig.TargetItemLevels[boardIndex] : 1;

    public override List<MiniBoardItemReward> GetItemMergeRewards(ItemInfo merged) =>
        extraConfig.ItemMergeRewardList.Find(reward => reward.SetIDLevel == merged.ToString())?.Rewards ?? [];

    public override ItemInfo GetItemLeftByCrate(int crateSetID)
    {
        var config = extraConfig.PerishableSpawnerList.Find(crate => ItemKeyParser.ParseItemInfo(crate.SetIDLevel).SetID == crateSetID);
        return ItemKeyParser.ParseItemInfo(config?.PerishedSpawn);
    }

    /// <summary>Code name, points, the finest piece so far, the levels that are still to come, and the room.</summary>
    public override string GetReportedProgress(int gainedPoints)
    {
        var finestLevel = MiniBoardProgressionExtraEntity.MaxLevelItemSeen;
        var missingLevelCount = GetTargetItemLevel(TotalBoardCount - 1) - finestLevel;
        return string.Join("_", Content.CodeName, gainedPoints, finestLevel, missingLevelCount, BoardIndex + 1);
    }

    protected override void OnInitialized()
    {
        base.OnInitialized();
        MiniBoardProgressionExtraEntity.ReconnectRewardOwners();
        // The house may have got another room since.
        MiniBoardProgressionExtraEntity.IsLastBoardCompleted &= IsLastBoard;
        AddMissingCrateRules(MiniBoardProgressionExtraEntity);
    }

    private MiniBoardProgressionExtraEntity CreateExtraEntity()
    {
        var savedBoard = new MiniBoardProgressionExtraEntity();
        AddMissingCrateRules(savedBoard);
        foreach (var reward in extraConfig.InitialActiveRewards)
            savedBoard.AddToRewardBubble(ItemKeyParser.ParseItemInfo(reward.SetIDLevel), reward.Quantity);
        return savedBoard;
    }

    /// <summary>A crate's rules stay as they were when the turn began. A new one may come with a later version.</summary>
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

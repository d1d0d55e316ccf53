public sealed partial class DebugOptions
{
    private const string MiniBoardProgressionMenuGroup = "67 - MiniBoardProgression";

    /// <summary>
    /// Looked up again on each access instead of being kept, so the options follow whichever
    /// handler is registered at that moment. It is null without loaded features or without a
    /// handler for this event, so callers need a fallback.
    /// </summary>
    private static MiniBoardProgressionHandler? MiniBoardProgressionHandler =>
        CurrentGame.Features?.GetHandler<MiniBoardProgressionHandler>();

    /// <summary>
    /// Read-only. This is the item set that the handler treats as furniture, so entering the same
    /// number in MBPItemSet makes the spawn options add furniture. A result of 0 can also mean that
    /// there is no handler.
    /// </summary>
    [Option(MiniBoardProgressionMenuGroup, SortOrder = 500)]
    public int MBPMainItemSetID => MiniBoardProgressionHandler?.RoomsAndItemsConfig.MainItemSetID ?? 0;

    /// <summary>
    /// Setting this changes nothing in the game by itself; AddDollHouseItem reads it together with
    /// the level and the count when one of the item options is run.
    /// </summary>
    [Option(MiniBoardProgressionMenuGroup, SortOrder = 502)]
    public int MBPItemSet { get; set; }

    [Option(MiniBoardProgressionMenuGroup, SortOrder = 504)]
    public int MBPItemLevel { get; set; }

    /// <summary>
    /// Shared by the item options and the reward holder options, so a changed count affects both
    /// kinds.
    /// </summary>
    [Option(MiniBoardProgressionMenuGroup, SortOrder = 506)]
    public int MBPSpawnItemCount { get; set; } = 1;

    [Option(MiniBoardProgressionMenuGroup, SortOrder = 508)]
    public int MBPRewardHolderItemSet { get; set; }

    [Option(MiniBoardProgressionMenuGroup, SortOrder = 510)]
    public int MBPRewardHolderItemLevel { get; set; }

    [Option(MiniBoardProgressionMenuGroup, SortOrder = 512, Max = 4)]
    public int MBPRewardHolderBoosterID { get; set; }

    /// <summary>
    /// The getter shows the saved zero-based index, while SetDollRoom receives a number that is one
    /// higher: choosing 2 calls SetDollRoom(3). Reading goes straight to the saved entity and not
    /// through the handler's SavedProgress, which would create missing progress. The limit of 4 is
    /// fixed and does not follow the number of configured rooms.
    /// </summary>
    [Option(MiniBoardProgressionMenuGroup, SortOrder = 514, Max = 4)]
    public int MBPBoardIndex
    {
        get => CurrentGame.Player?.FeatureEntity.MiniBoardProgressionExtraEntity?.MiniBoardAreaEntity.BoardIndex ?? 0;
        set => RunCheatAndRestartApp(() => MiniBoardProgressionCheats.SetDollRoom(value + 1));
    }

    [Option(MiniBoardProgressionMenuGroup, SortOrder = 30)]
    public void ResetMiniBoardProgressionEntity() =>
        RunCheatAndRestartApp(() => RecurringEventCheats.ForgetEvent(FeatureIDs.MiniBoardProgression));

    [Option(MiniBoardProgressionMenuGroup, SortOrder = 40)]
    public void ResetMiniBoardProgressionItemProgress() => MiniBoardProgressionCheats.ForgetDollFurniture();

    /// <summary>
    /// Logs the merge rewards that are still queued, one line for the item they belong to and one
    /// for each reward. Without a player or saved progress the loop runs over an empty list and
    /// logs nothing.
    /// </summary>
    [Option(MiniBoardProgressionMenuGroup, SortOrder = 50)]
    public void DebugMiniBoardProgressionHandlerData()
    {
        foreach (var waiting in CurrentGame.Player?.FeatureEntity.MiniBoardProgressionExtraEntity?.MergedRewardsQueue ?? [])
        {
            var owner = waiting.ItemEntity is { } item ? $"-> {item.BoardIndex}_{item.SetID}_{item.Level}" : "is null!";
            LogManager.LogAlways($"DP MBProgressionData mergedRewardQueue ItemEntity {owner}");
            foreach (var reward in waiting.MergedRewards)
                LogManager.LogAlways($"DP MBProgressionData MergedRewards mergedReward -> {reward.SetID}_{reward.Level}");
        }
    }

    [Option(MiniBoardProgressionMenuGroup, SortOrder = 60)]
    public void MiniBoardProgressionClearBoard() => MiniBoardProgressionCheats.ClearDollRoom();

    [Option(MiniBoardProgressionMenuGroup, SortOrder = 70)]
    public void MiniBoardProgressionClearRewardArea() => MiniBoardProgressionCheats.ClearDollBubble();

    [Option(MiniBoardProgressionMenuGroup, SortOrder = 80)]
    public void MiniBoardProgressionAddItemToRewardArea() => AddDollHouseItem(isInRoom: false);

    [Option(MiniBoardProgressionMenuGroup, SortOrder = 90)]
    public void MiniBoardProgressionAddRewardHolderItemToRewardArea() => AddDollHousePresent(isInRoom: false);

    [Option(MiniBoardProgressionMenuGroup, SortOrder = 100)]
    public void MiniBoardProgressionSpawnItem() => AddDollHouseItem(isInRoom: true);

    [Option(MiniBoardProgressionMenuGroup, SortOrder = 110)]
    public void MiniBoardProgressionSpawnRewardHolderItem() => AddDollHousePresent(isInRoom: true);

    [Option(MiniBoardProgressionMenuGroup, SortOrder = 120)]
    public void MiniBoardProgressionOpenCongratsPopup() => MiniBoardProgressionCheats.CongratulateDollHouse();

    /// <summary>
    /// Serves both item options: isInRoom is true for the board and false for the reward area, and
    /// the other arguments come from the options above.
    /// </summary>
    private void AddDollHouseItem(bool isInRoom) =>
        MiniBoardProgressionCheats.AddDollItem(MBPItemSet, MBPItemLevel, MBPSpawnItemCount, isInRoom);

    /// <summary>
    /// Counterpart of AddDollHouseItem for items that hold rewards. It has its own set and level
    /// options and passes the booster ID first.
    /// </summary>
    private void AddDollHousePresent(bool isInRoom) =>
        MiniBoardProgressionCheats.AddDollPresent(
            MBPRewardHolderBoosterID,
            MBPRewardHolderItemSet,
            MBPRewardHolderItemLevel,
            MBPSpawnItemCount,
            isInRoom
        );
}

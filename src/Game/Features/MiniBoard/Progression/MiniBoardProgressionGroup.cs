// The doll's house: what waits in its bubble, what lies in its room, and which room that is.
public sealed partial class DebugOptions
{
    private const string MiniBoardProgression = "67 - MiniBoardProgression";

    /// <summary>
    /// Null while the game has no features, so readers need a fallback such as the 0 below.
    /// </summary>
    private static MiniBoardProgressionHandler? House =>
        CurrentGame.Features?.GetHandlerWithoutCheck<MiniBoardProgressionHandler>(FeatureIDs.MiniBoardProgression);

    [Option(MiniBoardProgression, Sort = 500)]
    public int MBPMainItemSetID => House?.ExtraConfig.MainItemSetID ?? 0;

    /// <summary>
    /// Setting this does nothing by itself. It is read, with the level and the count, when an item
    /// button below is pressed.
    /// </summary>
    [Option(MiniBoardProgression, Sort = 502)]
    public int MBPItemSet { get; set; }

    [Option(MiniBoardProgression, Sort = 504)]
    public int MBPItemLevel { get; set; }

    /// <summary>
    /// Shared by the buttons for plain items and those for reward holders. It starts at 1, so one
    /// press adds something without being set first.
    /// </summary>
    [Option(MiniBoardProgression, Sort = 506)]
    public int MBPSpawnItemCount { get; set; } = 1;

    [Option(MiniBoardProgression, Sort = 508)]
    public int MBPRewardHolderItemSet { get; set; }

    [Option(MiniBoardProgression, Sort = 510)]
    public int MBPRewardHolderItemLevel { get; set; }

    [Option(MiniBoardProgression, Sort = 512, Max = 4)]
    public int MBPRewardHolderBoosterID { get; set; }

    [Option(MiniBoardProgression, Sort = 514, Max = 4)]
    public int MBPBoardIndex
    {
        // Reads the saved index, not the handler's limited one, so it can exceed the last room
        // when the configuration has fewer rooms than before. Without a player or a record it
        // shows 0.
        get => CurrentGame.Player?.FeatureEntity.MiniBoardProgressionExtraEntity?.MiniBoardAreaEntity.BoardIndex ?? 0;
        // The option counts rooms from 0, but SetDollRoom is given one more: entering 2 passes 3.
        set => RunWithRestart(() => MiniBoardProgressionCheats.SetDollRoom(value + 1));
    }

    [Option(MiniBoardProgression, Sort = 30)]
    public void ResetMiniBoardProgressionEntity() =>
        RunWithRestart(() => RecurringEventCheats.ForgetEvent(FeatureIDs.MiniBoardProgression));

    [Option(MiniBoardProgression, Sort = 40)]
    public void ResetMiniBoardProgressionItemProgress() => MiniBoardProgressionCheats.ForgetDollFurniture();

    [Option(MiniBoardProgression, Sort = 50)]
    public void DebugMiniBoardProgressionHandlerData()
    {
        // Reads the record through the player, because the handler's property would create a
        // missing one, and a look at the data should not change it. Without a record the loop has
        // nothing to do.
        foreach (var waiting in CurrentGame.Player?.FeatureEntity.MiniBoardProgressionExtraEntity?.MergedRewardsQueue ?? [])
        {
            // An entry may have lost its owning item. That is logged, and its rewards are still
            // listed below, so they can be matched to the gap.
            var owner = waiting.ItemEntity is { } item ? $"-> {item.BoardIndex}_{item.SetID}_{item.Level}" : "is null!";
            LogManager.LogToAll($"DP MBProgressionData mergedRewardQueue ItemEntity {owner}");
            foreach (var reward in waiting.MergedRewards)
                LogManager.LogToAll($"DP MBProgressionData MergedRewards mergedReward -> {reward.SetID}_{reward.Level}");
        }
    }

    [Option(MiniBoardProgression, Sort = 60)]
    public void MiniBoardProgressionClearBoard() => MiniBoardProgressionCheats.ClearDollRoom();

    [Option(MiniBoardProgression, Sort = 70)]
    public void MiniBoardProgressionClearRewardArea() => MiniBoardProgressionCheats.ClearDollBubble();

    [Option(MiniBoardProgression, Sort = 80)]
    public void MiniBoardProgressionAddItemToRewardArea() => AddDollItem(isInRoom: false);

    [Option(MiniBoardProgression, Sort = 90)]
    public void MiniBoardProgressionAddRewardHolderItemToRewardArea() => AddDollPresent(isInRoom: false);

    [Option(MiniBoardProgression, Sort = 100)]
    public void MiniBoardProgressionSpawnItem() => AddDollItem(isInRoom: true);

    [Option(MiniBoardProgression, Sort = 110)]
    public void MiniBoardProgressionSpawnRewardHolderItem() => AddDollPresent(isInRoom: true);

    [Option(MiniBoardProgression, Sort = 120)]
    public void MiniBoardProgressionOpenCongratsPopup() => MiniBoardProgressionCheats.CongratulateDollHouse();

    /// <summary>
    /// Both item buttons come through here, and only isInRoom differs: true lays the items in the
    /// room, false puts them in the bubble.
    /// </summary>
    private void AddDollItem(bool isInRoom) =>
        MiniBoardProgressionCheats.AddDollItem(MBPItemSet, MBPItemLevel, MBPSpawnItemCount, isInRoom);

    /// <summary>
    /// As with plain items, but with the reward holder's own booster, set and level. Only the count
    /// is shared.
    /// </summary>
    private void AddDollPresent(bool isInRoom) =>
        MiniBoardProgressionCheats.AddDollPresent(
            MBPRewardHolderBoosterID,
            MBPRewardHolderItemSet,
            MBPRewardHolderItemLevel,
            MBPSpawnItemCount,
            isInRoom
        );
}

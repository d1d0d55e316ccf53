namespace RibbonRoom;

/// <summary>
/// The doll's house: an event with a merge board of its own, which is played in the event's popup. Spent energy and completed tasks put
/// items into the reward bubble beside the board. Merging furniture up to the room's goal opens the door to the next room. A crate is a
/// perishable spawner, and a present is an item that contains rewards.
/// </summary>
public sealed partial class MiniBoardProgressionHandler(
    PlayerSave playerSave,
    RecurringEventMainConfig config,
    MiniBoardRoomsAndItemsConfig extraConfig
)
    : RecurringEventHandler<MiniBoardContent>(playerSave, config, canClaimSteps: false),
        ISpawnerTapHandler,
        IEventWithFlyingTaskPoints,
        IFeatureWithItemSets,
        IFeatureSavingPurchasedItems
{
    private MiniBoardData? _miniBoardData;

    public MiniBoardRoomsAndItemsConfig RoomsAndItemsConfig => extraConfig;

    /// <summary>The items that can be on the board.</summary>
    public MiniBoardData MiniBoardData => _miniBoardData ??= new(Content.BoardItemDictionary);

    /// <summary>The saved board and progress. Don't cache them: each event run creates new ones.</summary>
    public MiniBoardProgressionExtraEntity SavedProgress =>
        playerSave.FeatureEntity!.MiniBoardProgressionExtraEntity ??= CreateSavedProgress();

    /// <summary>The index of the current room, limited because a new configuration may have fewer rooms.</summary>
    public int RoomIndex => Math.Min(SavedProgress.MiniBoardAreaEntity.BoardIndex, RoomCount - 1);

    public int RoomCount => extraConfig.InitialBoardDataList.Count;

    public bool IsFinalRoom => RoomIndex + 1 >= RoomCount;

    /// <summary>The initial layout of the current room.</summary>
    public MiniBoardInitialLayout InitialLayout => extraConfig.InitialBoardDataList[RoomIndex];

    /// <summary>The pieces of furniture, lowest level first.</summary>
    public List<BoardItemData> FurnitureItems => MiniBoardData.AllItemSetsById[extraConfig.MainItemSetID].Items;

    /// <summary>The reason for rewards from this board, as it appears in reports. It contains the room number.</summary>
    public string RewardReasonForAnalytics => $"{Content.CodeName}_{SavedProgress.MiniBoardAreaEntity.BoardIndex + 1}";

    public InsertionOrderDictionary<int, BoardItemSetData> GetItemSetsById() => Content.BoardItemDictionary;

    /// <summary>Always false, because the event's items never go to the main board.</summary>
    public bool AddsItemsToTaskRewards() => false;

    public Sprite? GetPointsSprite() => Content.MiniBoardItemSprite;

    public Node? GetPointsFlightTarget() => TaskStripIcon?.GetFlightTarget();

    public void OnPointsLanded(FlyingRewardPiece piece) => TaskStripIcon?.OnFlyingPieceArrived(piece.Amount);

    public bool IsItemSetOfFeature(int itemSetId) => Content.BoardItemDictionary.ContainsKey(itemSetId);

    public void SavePurchasedItem(int itemSetId, int itemLevel, string reason)
    {
        SavedProgress.AddItemsToRewardBubble(new(itemSetId, itemLevel));
        ReportGainedPoints(1, reason);
        NotifyRewardBubbleItemsChanged();
    }

    public int GetRewardBubbleItemCount() => SavedProgress.ActiveRewards.Count;

    public override int GetCountOnHomeIcon() => IsActive ? GetRewardBubbleItemCount() : 0;

    protected override void ReportTaskStripIconShown() =>
        EventRaiser.ReportScreenElementShown(AnalyticsEvents.ScreenElement.CreateMiniBoardIconElement(GetFeatureNameForAnalytics()));

    /// <summary>Updates the reward bubble and the event's icon.</summary>
    /// <param name="flyingItemCount">The number of new items that are still flying to the event's icon.</param>
    public void NotifyRewardBubbleItemsChanged(int flyingItemCount = 0) =>
        EventBus<MiniBoardRewardEvents.RewardBubbleItemsChanged>.Raise(new(ID, flyingItemCount));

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
        CurrentGame.SoundController?.AddFeatureSounds(
            Content.Sounds.Select(kind => new FeatureSoundConfig
            {
                SoundType = kind,
                SoundClip = new() { Clip = SoundConfig.GetClipName(kind) },
            })
        );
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

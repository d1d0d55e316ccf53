namespace RibbonRoom;

/// <summary>
/// An event with a merge board of its own, which is played in the event's popup. Spent energy and completed tasks put items into the reward
/// bubble beside the board. A crate is a perishable spawner, and a present is an item that contains rewards.
/// </summary>
public abstract partial class MiniBoardHandlerBase(PlayerSave playerSave, RecurringEventMainConfig config)
    : RecurringEventHandler<MiniBoardContent>(playerSave, config, canClaimSteps: false),
        ISpawnerTapHandler,
        IEventWithFlyingTaskPoints,
        IFeatureWithItemSets,
        IFeatureSavingPurchasedItems
{
    private MiniBoardData? _miniBoardData;

    /// <summary>The items that can be on the board.</summary>
    public MiniBoardData MiniBoardData => _miniBoardData ??= new(Content.BoardItemDictionary);

    public abstract List<int> ItemSetIdsOfSpawnersWithCountedTaps { get; }

    /// <summary>The saved board. Don't cache it: each event run creates a new one.</summary>
    public abstract MiniBoardEntity SavedMiniBoard { get; }

    /// <summary>The initial layout of the current room.</summary>
    public abstract MiniBoardInitialLayout InitialLayout { get; }

    public abstract void OnSpawnerTapped(SpawnerTap tap);

    /// <summary>The reason for rewards from this board, as it appears in reports. It contains the room number.</summary>
    public string RewardReasonForAnalytics => $"{Content.CodeName}_{SavedMiniBoard.MiniBoardAreaEntity.BoardIndex + 1}";

    public virtual bool GrantsPointsForTasks => true;

    public abstract void OnTaskWithPointsCompleted(CustomerTask task, int points);

    /// <summary>Returns how many of the event's items a task grants, depending on its coin reward.</summary>
    public abstract int GetEventPointsOfTask(int coinReward);

    /// <summary>Returns the additional items for merging two items of this kind.</summary>
    public abstract List<MiniBoardItemReward> GetItemMergeRewards(ItemInfo consumedItem);

    /// <summary>Returns the item that replaces an empty crate, or a default value if nothing replaces it.</summary>
    public abstract ItemInfo GetReplacementForEmptyCrate(int crateSetID);

    public InsertionOrderDictionary<int, BoardItemSetData> GetItemSetsById() => Content.BoardItemDictionary;

    /// <summary>Always false, because the event's items never go to the main board.</summary>
    public bool AddsItemsToTaskRewards() => false;

    public Sprite? GetPointsSprite() => Content.MiniBoardItemSprite;

    public Node? GetPointsFlightTarget() => TaskStripIcon?.GetFlightTarget();

    public void OnPointsLanded(FlyingRewardPiece piece) => TaskStripIcon?.OnFlyingPieceArrived(piece.Amount);

    public bool IsItemSetOfFeature(int itemSetId) => Content.BoardItemDictionary.ContainsKey(itemSetId);

    public void SavePurchasedItem(int itemSetId, int itemLevel, string reason)
    {
        SavedMiniBoard.AddItemsToRewardBubble(new(itemSetId, itemLevel));
        ReportGainedPoints(1, reason);
        NotifyRewardBubbleItemsChanged();
    }

    public int GetRewardBubbleItemCount() => SavedMiniBoard.ActiveRewards.Count;

    public override int GetCountOnHomeIcon() => IsActive ? GetRewardBubbleItemCount() : 0;

    protected override void ReportTaskStripIconShown() =>
        EventRaiser.ReportScreenElementShown(AnalyticsEvents.ScreenElement.CreateMiniBoardIconElement(GetFeatureNameForAnalytics()));

    /// <summary>Updates the reward bubble and the event's icon.</summary>
    /// <param name="flyingItemCount">The number of new items that are still flying to the event's icon.</param>
    public void NotifyRewardBubbleItemsChanged(int flyingItemCount = 0) =>
        EventBus<MiniBoardRewardEvents.RewardBubbleItemsChanged>.Raise(new(ID, flyingItemCount));

    protected override void OnInitialized() =>
        CurrentGame.SoundController?.AddFeatureSounds(
            Content.Sounds.Select(kind => new FeatureSoundConfig
            {
                SoundType = kind,
                SoundClip = new() { Clip = SoundConfig.GetClipName(kind) },
            })
        );
}

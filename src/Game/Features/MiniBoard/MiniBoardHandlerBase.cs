namespace RibbonRoom;

/// <summary>
/// An event with a merge board of its own, the mini board, which is played in the event's popup. Spent energy and completed tasks put its
/// items into the reward bubble beside the board. Derived classes define the items and the goal. On this board, a crate is a perishable
/// spawner, and a present is an item that contains rewards.
/// </summary>
public abstract partial class MiniBoardHandlerBase(BoardEntity boardEntity, RecurringEventConfigItem config)
    : RecurringEventHandler<MiniBoardContent>(boardEntity, config),
        ISpawnerTapHandler,
        ITaskEventPointsHandler,
        IItemSetHandler,
        IPurchasedItemHandler
{
    private MiniBoardData? _miniBoardData;

    /// <summary>The items that can be on the board.</summary>
    public MiniBoardData MiniBoardData => _miniBoardData ??= new(Content.BoardItemDictionary);

    public abstract List<int> EligibleSpawnerSetIds { get; }

    /// <summary>The saved board. Don't cache it: each event run creates a new one.</summary>
    public abstract MiniBoardEntity MiniBoardEntity { get; }

    /// <summary>The initial layout of the current room.</summary>
    public abstract MiniBoardInitialLayout InitialLayout { get; }

    public abstract void OnSpawnerTapped(SpawnerTap tap);

    /// <summary>The reason with which rewards on the board are reported.</summary>
    public string RewardReason => $"{Content.CodeName}_{MiniBoardEntity.MiniBoardAreaEntity.BoardIndex + 1}";

    public virtual bool GrantsPointsForTasks => true;

    /// <summary>Returns the number of items that a task grants, by its coin reward.</summary>
    public abstract int GetPointsOfTask(int boardTaskCoinReward);

    /// <summary>Returns the number of items that a task with this coin reward grants.</summary>
    public abstract List<MiniBoardItemReward> GetItemMergeRewards(ItemInfo merged);

    /// <summary>Returns the item that replaces an empty crate, or a default value if nothing replaces it.</summary>
    public abstract ItemInfo GetItemReplacingEmptyCrate(int crateSetID);

    public SerializableDictionary<int, BoardItemSetData> GetItemSetsById() => Content.BoardItemDictionary;

    /// <summary>Always false, because the event's items never go to the main board.</summary>
    public bool AddsItemsToTaskRewards() => false;

    public Sprite? GetPointsSprite() => Content.MiniBoardItemSprite;

    public Node? GetPointsFlightTarget() => TaskStripIcon?.GetFlightTarget();

    public void OnPointsLanded(RewardPiece piece) => TaskStripIcon?.OnPieceArrived(piece.Amount);

    public bool IsEventItemSet(int setID) => Content.BoardItemDictionary.ContainsKey(setID);

    public void AddPurchasedItem(int setID, int level, string reason)
    {
        MiniBoardEntity.AddItemsToRewardBubble(new(setID, level));
        ReportGainedPoints(1, reason);
        NotifyOfWaitingRewards();
    }

    public int GetWaitingItemCount() => MiniBoardEntity.ActiveRewards.Count;

    public override int GetClaimableStepCount() => IsActive ? GetWaitingItemCount() : 0;

    public override bool AreAllRewardsClaimed() => false;

    public override bool IsRewardClaimable(RecurringRewardData? step) => false;

    public override void ReportTaskStripIconShown() =>
        EventBusRaiser.ReportElementShown(ReportEvents.ScreenElement.CreateMiniBoardOfferIcon(GetReportName()));

    /// <summary>Announces that the items in the reward bubble have changed.</summary>
    /// <param name="flyingCount">The number of new items that are still flying to the event's icon.</param>
    public void NotifyOfWaitingRewards(int flyingCount = 0)
    {
        (TaskStripIcon as MiniBoardIcon)?.IncreaseFlyingItemCount(flyingCount);
        EventBus<MiniBoardRewardEvents.WaitingRewardsChanged>.Raise(new(ID));
    }

    /// <summary>Returns how many items of level 1 were merged into an item of this level.</summary>
    protected static int GetValueInFirstLevelItems(int level) => level < 1 ? 0 : 1 << (level - 1);

    protected override void OnContentLoaded()
    {
        CurrentGame.SoundController?.AddFeatureSounds(
            Content.Sounds.Select(kind => new SFXData
            {
                SoundType = kind,
                SFXItem = new() { Clip = SFXConfig.GetClipName(kind) },
            })
        );
        base.OnContentLoaded();
    }
}

namespace RibbonRoom;

/// <summary>
/// An event with a merge board of its own, which is played in its popup. Energy and finished tasks bring its items into a bubble beside the
/// board. An event derives from this, and says what they are and what the player merges for.
/// </summary>
public abstract partial class MiniBoardHandlerBase(BoardEntity boardEntity, RecurringEventConfigItem config)
    : RecurringEventHandler<MiniBoardContent>(boardEntity, config),
        ISpawnerTapHandler,
        ITaskEventPointsHandler,
        IItemSetHandler,
        IPurchasedItemHandler
{
    private MiniBoardData? _miniBoardData;

    /// <summary>The things that can lie on the board.</summary>
    public MiniBoardData MiniBoardData => _miniBoardData ??= new(Content.BoardItemDictionary);

    public abstract List<int> EligibleSpawnerSetIds { get; }

    /// <summary>The saved board. Read afresh: each turn makes a new one.</summary>
    public abstract MiniBoardEntity MiniBoardEntity { get; }

    /// <summary>The first layout of the room in play.</summary>
    public abstract MiniBoardInitialLayout InitialLayout { get; }

    public abstract void OnSpawnerTapped(SpawnerTap tap);

    /// <summary>What pays on the board, as reports name it.</summary>
    public string RewardReason => $"{Content.CodeName}_{MiniBoardEntity.MiniBoardAreaEntity.BoardIndex + 1}";

    public virtual bool GrantsPointsForTasks => true;

    /// <summary>How many things a task brings that pays so many coins.</summary>
    public abstract int GetPointsOfTask(int boardTaskCoinReward);

    /// <summary>The extra things that merging two of this kind gives.</summary>
    public abstract List<MiniBoardItemReward> GetItemMergeRewards(ItemInfo merged);

    /// <summary>What an emptied crate leaves behind, if anything.</summary>
    public abstract ItemInfo GetItemLeftByCrate(int crateSetID);

    // What the main game asks.

    public SerializableDictionary<int, BoardItemSetData> GetItemSetsById() => Content.BoardItemDictionary;

    /// <summary>Its things never lie on the main board.</summary>
    public bool AddsItemsToTaskRewards() => false;

    public Sprite? GetPointsSprite() => Content.MiniBoardItemSprite;

    public Node? GetPointsFlightTarget() => TaskStripIcon?.GetFlightTarget();

    public void OnPointsLanded(RewardPiece piece) => TaskStripIcon?.OnPieceArrived(piece.Amount);

    public bool IsOwnItemSet(int setID) => Content.BoardItemDictionary.ContainsKey(setID);

    public void StorePurchasedItem(int setID, int level, string reason)
    {
        MiniBoardEntity.AddToRewardBubble(new(setID, level));
        ReportGainedPoints(1, reason);
        NotifyOfWaitingRewards();
    }

    // How it differs from events with a track.

    public int GetWaitingItemCount() => MiniBoardEntity.ActiveRewards.Count;

    public override int GetClaimableStepCount() => IsActive ? GetWaitingItemCount() : 0;

    public override bool AreAllRewardsClaimed() => false;

    public override bool IsRewardClaimable(RecurringRewardData? step) => false;

    public override void ReportTaskStripIconShown() =>
        EventBusRaiser.ReportElementShown(ReportEvents.ScreenElement.CreateMiniBoardOfferIcon(GetReportName()));

    /// <summary>What waits in the bubble has changed.</summary>
    /// <param name="flyingCount">So much of it is still on its way to the event's icon.</param>
    public void NotifyOfWaitingRewards(int flyingCount = 0)
    {
        (TaskStripIcon as MiniBoardIcon)?.AddFlyingItems(flyingCount);
        EventBus<MiniBoardRewardEvents.WaitingRewardsChanged>.Raise(new(ID));
    }

    /// <summary>A piece counts as many as it was merged from.</summary>
    protected static int GetFirstLevelPieceCount(int level) => level < 1 ? 0 : 1 << (level - 1);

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

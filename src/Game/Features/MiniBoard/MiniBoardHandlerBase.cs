namespace RibbonRoom;

/// <summary>
/// An event with a merge board of its own, which is played in its popup. Energy and finished tasks bring its items into a bubble beside the
/// board. An event derives from this, and says what they are and what the player merges for.
/// </summary>
public abstract partial class MiniBoardHandlerBase(BoardEntity boardEntity, RecurringEventConfigItem config)
    : RecurringEventHandler<MiniBoardContent>(boardEntity, config),
        ISpawnerEnergyConsumeBaseHandler,
        IEventPointsOnBoardTaskHandler,
        IBoardItemHandler,
        IPurchaseRewardAreaHandler
{
    private MiniBoardData? _data;

    /// <summary>The things that can lie on the board.</summary>
    public MiniBoardData MiniBoardData => _data ??= new(Content.BoardItemDictionary);

    public abstract List<int> SpawnerList { get; }

    /// <summary>The saved board. Read afresh: each turn makes a new one.</summary>
    public abstract MiniBoardEntity MiniBoardEntity { get; }

    /// <summary>The first layout of the room in play.</summary>
    public abstract MiniBoardInitialBoardModel InitialBoardModel { get; }

    public abstract void OnEnergyConsumed(EnergyConsumeResult energyConsumeResult);

    /// <summary>What pays on the board, as reports name it.</summary>
    public string RewardTrigger => $"{Content.CodeName}_{MiniBoardEntity.MiniBoardAreaEntity.BoardIndex + 1}";

    public virtual bool ArePointsPaidByTasks => true;

    /// <summary>How many things a task brings that pays so many coins.</summary>
    public abstract int GetBoardTaskEventPoint(int boardTaskCoinReward);

    /// <summary>The extra things that merging two of this kind gives.</summary>
    public abstract List<MiniBoardItemReward> GetItemMergeRewards(ItemInfo merged);

    /// <summary>What an emptied crate leaves behind, if anything.</summary>
    public abstract ItemInfo GetPerishedSpawn(int crateSetID);

    // What the main game asks.

    public SerializableDictionary<int, BoardItemSetData> GetBoardItemDictionary() => Content.BoardItemDictionary;

    /// <summary>Its things never lie on the main board.</summary>
    public bool HasBoardItem() => false;

    public Sprite? GetBoardTaskEventSprite() => Content.MiniBoardItemSprite;

    public Node? GetAnimationTarget() => StripIcon?.GetParticleTarget();

    public void PieceArrived(RewardPiece piece) => StripIcon?.Hit(piece.Amount);

    public bool IsPurchaseRewardItemExists(int setID) => Content.BoardItemDictionary.ContainsKey(setID);

    public void AddPurchaseRewardItemToEntity(int setID, int level, string trigger)
    {
        MiniBoardEntity.AddToActiveRewards(new(setID, level));
        SendFeatureCurrencyGetEvent(1, trigger);
        TellOfRewards();
    }

    // How it differs from events with a track.

    public int GetActiveItemCount() => MiniBoardEntity.ActiveRewards.Count;

    public override int CalculateClaimableStepCount() => IsActive ? GetActiveItemCount() : 0;

    public override bool IsAllRewardsClaimed() => false;

    public override bool CanRewardClaimable(RecurringRewardData? step) => false;

    public override void ReportScrollableItem() =>
        EventBusRaiser.ReportElementShown(ReportEvent.ElementShownObjects.MiniBoardEventOfferIcon(GetReportName()));

    /// <summary>What waits in the bubble has changed.</summary>
    /// <param name="flying">So much of it is still on its way to the event's icon.</param>
    public void TellOfRewards(int flying = 0)
    {
        (StripIcon as MiniBoardIcon)?.Await(flying);
        EventBus<BaseMiniBoardRewardEvent.UpdateRewardAreaCount>.Raise(new(ID));
    }

    /// <summary>A piece counts as many as it was merged from.</summary>
    protected static int CalculatePowerValue(int level) => level < 1 ? 0 : 1 << (level - 1);

    protected override void OnReceiveContent()
    {
        CurrentGame.Sound?.AddSounds(
            Content.Sounds.Select(kind => new SFXData
            {
                SoundType = kind,
                SFXItem = new() { Clip = SFXConfig.ClipOf(kind) },
            })
        );
        base.OnReceiveContent();
    }
}

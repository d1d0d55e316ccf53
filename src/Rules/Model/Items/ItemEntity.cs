namespace RibbonRoom;

/// <summary>The saved state of one item.</summary>
public partial class ItemEntity : ItemEntityBase
{
    [SavedTime(SavedTimeKind.Expiry)]
    public long BubbleFinishAtTick;

    /// <summary>
    /// The time at which the spawner gets its next item. It is 0 while the spawner is full or in the inventory, and in older saves.
    /// </summary>
    [SavedTime(SavedTimeKind.Timer)]
    public long NextRechargeAt;
    public int ChargeAmount;
    public SpawnerState SkippedState;
    public SpawnerTutorialProgress? TutorialState;
    public long InventoryRemainingChargingTick;
    public long ShopRemainingChargingTick;
    public int CurrentTaskIndex;
    public PickBoxOptionsEntity? PickBoxSelectedEntity;

    /// <summary>The fixed sequence of items in a box, as it was configured when the box was placed on the board.</summary>
    [JsonProperty(NullValueHandling = NullValueHandling.Ignore)]
    public List<SpawnableItemConfig>? Contents;
    public string? BubbleSpawnTrigger;
    public ItemOriginHistoryEntity? RewardHistoryEntity;

    public ItemEntity() { }

    public ItemEntity(WonItemEntity rewardEntity) => (SetID, Level) = (rewardEntity.SetID, rewardEntity.Level);

    public bool IsSpecialTaskItem(BoardData boardData) => boardData.IsSpecialTaskItemSet(SetID);

    public bool SpawnsTutorialItems() => TutorialState is { IsTutorialActive: true, TutorialItemIndex: >= 0 };

    public void StartSpawningTutorialItems()
    {
        if (!SpawnsTutorialItems())
            TutorialState = new SpawnerTutorialProgress(isTutorialActive: true);
    }

    public void PutInBubble(long bubbleExpiresAtMs, string? spawnReason)
    {
        IsBubbled = true;
        BubbleFinishAtTick = bubbleExpiresAtMs;
        BubbleSpawnTrigger = spawnReason;
    }

    public void RemoveBubble() => (IsBubbled, ShopRemainingChargingTick) = (false, 0);

    public void AddOriginHistoryIfMissing() =>
        RewardHistoryEntity ??= ItemOriginHistoryEntity.CreateFromRecord(
            ItemOriginRecord.CreateForOneItem(new ItemInfo(SetID, Level), "update")
        );
}

/// <summary>The saved state that items of all boards have in common.</summary>
public abstract class ItemEntityBase
{
    public Coordinate BoardIndex;
    public int Level;
    public int SetID;
    public bool IsJelly;
    public bool IsBubbled;
    public float CurrentCapacity;

    [SavedTime(SavedTimeKind.Timer)]
    public long ChargingFinishAtTick;
    public ChestState ChestState;
    public SpawnerState SpawnerState;
    public int NoCapacityCounter;
    public bool IsBoxed;
    public int UnboxLevel;

    // These six properties are saved. All other values must be returned by methods, because further properties would be saved too.
    public int GetLevel => Level;
    public int GetSetID => SetID;
    public bool GetIsBubbled => IsBubbled;
    public float GetCurrentCapacity => CurrentCapacity;
    public long GetChargingFinishAtTick => ChargingFinishAtTick;
    public ChestState GetChestState => ChestState;

    public bool IsInJellyOrBubbleOrBox() => IsJelly || IsBubbled || IsBoxed;

    public bool IsInBubbleOrBox() => IsBubbled || IsBoxed;

    public bool IsInJellyOrBox() => IsJelly || IsBoxed;

    public bool IsInJellyButNotInBox() => IsJelly && !IsBoxed;

    public bool IsMovable() => !IsInJellyOrBox();

    public bool RepresentsNoItem() => Level < 1 && SetID < 1;

    public bool HasSameLevelAndSet(ItemEntityBase item) => Level == item.Level && SetID == item.SetID;

    public override string ToString() => $"{SetID}_{Level}";
}

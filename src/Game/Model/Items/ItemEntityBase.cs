namespace RibbonRoom;

/// <summary>What is saved of an item on any board. A board's own kind of item adds the rest.</summary>
public abstract class ItemEntityBase : IItemEntity
{
    public Coordinate BoardIndex;
    public int Level;
    public int SetID;
    public bool IsJelly;
    public bool IsBubbled;
    public float CurrentCapacity;
    public long ChargingFinishAtTick;
    public ChestState ChestState;
    public SpawnerState SpawnerState;
    public int NoCapacityCounter;
    public bool IsBoxed;
    public int UnboxLevel;

    // These six are part of the saved text. Every other query must be a method, or it would be saved too.
    public int GetLevel => Level;
    public int GetSetID => SetID;
    public bool GetIsBubbled => IsBubbled;
    public float GetCurrentCapacity => CurrentCapacity;
    public long GetChargingFinishAtTick => ChargingFinishAtTick;
    public ChestState GetChestState => ChestState;

    public bool IsInactiveItem() => IsJelly || IsBubbled || IsBoxed;

    public bool IsBubbledOrBoxed() => IsBubbled || IsBoxed;

    public bool IsJellyOrBoxedItem() => IsJelly || IsBoxed;

    public bool IsOnlyJelly() => IsJelly && !IsBoxed;

    public bool IsMovable() => !IsJellyOrBoxedItem();

    public bool IsInvalid() => Level < 1 && SetID < 1;

    public bool IsSameLevelAndSet(IItemEntity item) => Level == item.GetLevel && SetID == item.GetSetID;

    public void SetCurrentCapacity(float capacity) => CurrentCapacity = capacity;

    public void SetChargingFinishAtTick(long chargingFinishAtTick) => ChargingFinishAtTick = chargingFinishAtTick;

    public virtual void SetSkippedState(SpawnerState state) { }

    public virtual void BeginRecharge(long firstStepAt) { }

    public void CalculateNextChargingTime(BoardItemSpawnerData data)
    {
        int milliseconds = data.GetTimeRequiredToExitCharging();
        ChargingFinishAtTick = DateUtils.CurrentMillisecond() + milliseconds;
        LogManager.LogDebug($"Charging remaining time: {milliseconds / 1000} sec.");
    }

    /// <param name="isBought">Gems or a clip have ended the wait.</param>
    public void SetChestState(IItemController item, ChestState chestState, BoardItemChestSpawner chestSpawner, bool isBought = false)
    {
        if (chestState == ChestState.CHARGED)
        {
            item.ArrangeOpenChestSpawnerState();
            if (ChestState != ChestState.CHARGED)
                ChargingFinishAtTick = -1;
        }
        else if (chestState == ChestState.CHARGING && ChestState != ChestState.CHARGING)
            ChargingFinishAtTick = DateUtils.CurrentMillisecond() + chestSpawner.GetConfigAdaptor().GetChargeTime() * 1000L;

        ChestState = chestState;
        item.AnnounceSpawnerState(isBought);
        if (chestState == ChestState.CHARGED && chestSpawner is { SetID: ItemSetIDs.WelcomeChest, Level: 1 })
            EventBus<MetaEvent.TutorialTrigger>.Raise(new() { TutorialIndex = TutorialIndex.TakeChest });
    }

    /// <inheritdoc cref="SetChestState"/>
    public void SetSpawnerState(IItemController item, BoardItemSpawnerData data, SpawnerState spawnerState, bool isBought = false)
    {
        if (spawnerState == SpawnerState)
            return;
        if (spawnerState == SpawnerState.NO_CAPACITY)
            NoCapacityCounter = Math.Max(0, NoCapacityCounter - 1);
        LogManager.LogDebug($"Spawner OnStateChanged: {data.SetID}_{data.Level} OldState {SpawnerState} NewState: {spawnerState} ");
        SpawnerState = spawnerState;
        item.AnnounceSpawnerState(isBought);
    }

    public override string ToString() => $"{SetID}_{Level}";
}

namespace RibbonRoom;

/// <summary>How a spawner empties and fills again.</summary>
/// <param name="Item">The saved spawner, which the methods change.</param>
public readonly record struct SpawnerCharge(RechargingSpawnerBoardItem Spawner, ItemEntity Item)
{
    public bool IsFull => Item.CurrentCapacity >= Spawner.Config.BigCapacity;

    /// <summary>True if the balance config does not allow this spawner to recharge before it is empty.</summary>
    public bool IsRechargeForbidden => Item.SpawnerState != SpawnerState.NO_CAPACITY && CurrentGame.Balance.SpawnersConfig.PreventRecharge;

    /// <summary>Prepares a spawner that is placed on the board. A new spawner gets its start capacity.</summary>
    /// <param name="defaultRechargeStartMs">The time from which a spawner recharges if it is not new and lacks the time of its next recharge.</param>
    public void Initialize(long defaultRechargeStartMs)
    {
        var isNew = Item.SpawnerState == SpawnerState.NON_INITIALIZED;
        Item.SkippedState = Spawner.Config.SpawnerSkippedState;
        if (!IsFull && Item.NextRechargeAt == 0)
        {
            var rechargeStartMs = isNew ? DateUtils.GetCurrentUnixMilliseconds() : defaultRechargeStartMs;
            Item.NextRechargeAt = rechargeStartMs + Spawner.GetMsToRechargeOneItem();
        }
        if (!isNew)
            return;
        var startCapacity = Spawner.GetStartCapacity(Spawner.Config.SpawnerStartState);
        if (startCapacity == 0)
            ChargingRules.StartCharging(Spawner, Item);
        ChangeCapacity(startCapacity, "newly created");
    }

    /// <summary>Adds or spends capacity. This can also change the state of the spawner.</summary>
    /// <param name="reason">The reason in the log.</param>
    /// <param name="isAdReward">True if the player has watched an ad, after which the spawner can be used at once.</param>
    public void ChangeCapacity(float change, string reason, bool isAdReward = false)
    {
        var oldCapacity = Item.CurrentCapacity;
        var fullCapacity = Spawner.Config.BigCapacity;
        Item.CurrentCapacity = Math.Clamp(oldCapacity + change, 0, fullCapacity);
        ChargingRules.LogCapacityChange(Item, change, reason);
        var wasFull = oldCapacity >= fullCapacity;
        var isEmpty = Item.CurrentCapacity == 0;
        var hasJustBecomeEmpty = isEmpty && oldCapacity > 0;
        var isFirstOrLastItemSpent = change < 0 && (wasFull || isEmpty);

        // An empty spawner recharges when its charging time or its normal recharge interval is over, so both must be running.
        if (hasJustBecomeEmpty)
            ChargingRules.StartCharging(Spawner, Item);
        if (isFirstOrLastItemSpent)
            Item.NextRechargeAt = DateUtils.GetCurrentUnixMilliseconds() + Spawner.GetMsToRechargeOneItem();
        UpdateState(isAdReward);
    }

    /// <summary>Ends the recharging of a full spawner.</summary>
    public void FinishRecharging()
    {
        UpdateState();
        Item.NextRechargeAt = 0;
    }

    public void SetState(SpawnerState state)
    {
        if (state == Item.SpawnerState)
            return;
        if (state == SpawnerState.NO_CAPACITY)
            Item.NoCapacityCounter = Math.Max(0, Item.NoCapacityCounter - 1);
        LogManager.LogDebug($"Spawner OnStateChanged: {Spawner} OldState {Item.SpawnerState} NewState: {state} ");
        Item.SpawnerState = state;
    }

    /// <summary>Ends the wait for an empty spawner at once.</summary>
    public void SkipCharging() =>
        (Item.CurrentCapacity, Item.SpawnerState) = (Spawner.GetStartCapacity(Item.SkippedState), Item.SkippedState);

    private void UpdateState(bool isAdReward = false) => SetState(GetStateForCapacity(isAdReward));

    private SpawnerState GetStateForCapacity(bool isAdReward)
    {
        if (Item.CurrentCapacity <= 0)
            return SpawnerState.NO_CAPACITY;
        if (IsFull)
            return SpawnerState.BIG_CAPACITY;
        var hasSmallCapacity = !Spawner.ItemSetsConfig.SpawnersUseBigCapacity && Item.CurrentCapacity >= Spawner.Config.SmallCapacity;
        return hasSmallCapacity || isAdReward ? SpawnerState.SMALL_CAPACITY : Item.SpawnerState;
    }

    public void CorrectNextRechargeTime(long nowMs)
    {
        var intervalMs = Spawner.GetMsToRechargeOneItem();
        if (Item.NextRechargeAt == 0 && !IsFull)
            Item.NextRechargeAt = nowMs + intervalMs;
        if (Item.SpawnerState == SpawnerState.NO_CAPACITY)
            Item.NextRechargeAt = Math.Min(Item.NextRechargeAt, Item.ChargingFinishAtTick);

        // If the system clock was set back, the saved time may be too far in the future, so it is limited to one interval from now.
        Item.NextRechargeAt = Math.Min(Item.NextRechargeAt, nowMs + intervalMs);
    }

    /// <summary>
    /// Returns true if the spawner should have got an item by now, and schedules the next one. Several items may have become due while the
    /// player was away. Each is processed with the time at which it was due.
    /// </summary>
    public bool TryStartDueRecharge(long nowMs, out long dueTimeMs)
    {
        dueTimeMs = Item.NextRechargeAt;
        if (dueTimeMs > nowMs || IsFull || IsRechargeForbidden)
            return false;
        Item.NextRechargeAt += Spawner.GetMsToRechargeOneItem();
        return true;
    }

    /// <summary>True if the charging time of an empty spawner is over.</summary>
    public bool HasCharged(long timeMs) => Item.SpawnerState == SpawnerState.NO_CAPACITY && Item.ChargingFinishAtTick <= timeMs;

    /// <summary>
    /// Returns the capacity for one item. If the charging time of an empty spawner is over, returns what fills it at least to the small
    /// capacity from its config.
    /// </summary>
    public float GetRechargedCapacity(long dueTimeMs) =>
        HasCharged(dueTimeMs) ? Math.Max(1, Spawner.GetStartCapacity(SpawnerState.SMALL_CAPACITY) - Item.CurrentCapacity) : 1;

    /// <summary>True if an auto spawner holds enough to fill its neighboring cells.</summary>
    public bool CanAutoSpawn()
    {
        if (Item.CurrentCapacity <= 0)
            return false;
        if (Spawner.ItemSetsConfig.SpawnersUseBigCapacity && Item.SpawnerState != SpawnerState.NO_CAPACITY)
            return true;
        return Item.CurrentCapacity >= Spawner.Config.SmallCapacity;
    }

    /// <summary>After an auto spawner has filled cells, the next recharge takes a full interval.</summary>
    public void RestartRechargeAfterAutoSpawn(long spawnTimeMs)
    {
        if (Spawner.ItemSetsConfig.AutoSpawnersUseAltLogic)
            return;
        Item.NextRechargeAt = spawnTimeMs + Spawner.GetMsToRechargeOneItem();
        if (Item.CurrentCapacity == 0)
            Item.ChargingFinishAtTick = spawnTimeMs + Spawner.GetChargeTimeMs();
    }
}

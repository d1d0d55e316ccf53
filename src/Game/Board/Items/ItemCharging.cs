namespace RibbonRoom;

/// <summary>
/// Empties and recharges a spawner or a chest. <see cref="SpawnerCharge"/> has the rules; this class shows and reports the changes.
/// </summary>
public sealed class ItemCharging(
    ItemController item,
    BoardTutorial tutorial,
    SpawnerControl spawnerControl,
    ItemMarks itemMarks,
    ItemSpawner itemSpawner
)
{
    private ItemEntity Entity => item.Entity;

    /// <summary>The price in gems for skipping the rest of the charging time.</summary>
    public int GemPriceToSkipCharging =>
        item.Data is RechargingSpawnerBoardItem && tutorial.IsRechargeFree(Entity)
            ? 0
            : ChargingRules.GetGemPriceToSkipCharging(item.Data, Entity, item.ItemRuntimeData.FullChargingTimeMs);

    public void ChangeSpawnerCapacity(float capacityChange, string changeReason, bool isAdReward = false)
    {
        var spawner = (RechargingSpawnerBoardItem)item.Data;
        new SpawnerCharge(spawner, Entity).ChangeCapacity(capacityChange);
        LogCapacityChange(capacityChange, changeReason);
        UpdateSpawnerState(spawner, isAdReward);
        EventRaiser.RequestPlayerDataSave();
    }

    /// <param name="isChargingSkipPaid">True if the player has ended the wait with gems or by watching an ad.</param>
    public void SetSpawnerState(SpawnerState state, bool isChargingSkipPaid = false)
    {
        if (state == Entity.SpawnerState)
            return;
        if (state == SpawnerState.NO_CAPACITY)
            Entity.NoCapacityCounter = Math.Max(0, Entity.NoCapacityCounter - 1);
        LogManager.LogDebug($"Spawner OnStateChanged: {item.Data} OldState {Entity.SpawnerState} NewState: {state} ");
        Entity.SpawnerState = state;
        EventBus<BoardEvents.SpawnerStateChanged>.Raise(new(isChargingSkipPaid));
    }

    /// <inheritdoc cref="SetSpawnerState"/>
    public void SetChestState(ChestState state, bool isChargingSkipPaid = false)
    {
        if (state == ChestState.CHARGED)
            item.ShowAsOpenedChest();
        new ChestLock((ChestBoardItem)item.Data, Entity).SetState(state);
        EventBus<BoardEvents.SpawnerStateChanged>.Raise(new(isChargingSkipPaid));
    }

    public void StartCharging() => ChargingRules.StartCharging(item.Data, Entity);

    /// <inheritdoc cref="SkipChargingInSave"/>
    public void SkipCharging(bool isChargingSkipPaid = false) => SkipChargingInSave(isChargingSkipPaid)?.Invoke();

    /// <summary>Skips the rest of the charging time.</summary>
    /// <param name="isChargingSkipPaid">True if the player has paid with gems or watched an ad; false for a booster.</param>
    /// <returns>Shows the change. Null if the item does not charge.</returns>
    public Action? SkipChargingInSave(bool isChargingSkipPaid = false)
    {
        if (item.Data is RechargingSpawnerBoardItem spawner)
        {
            var hasNewState = Entity.SpawnerState != Entity.SkippedState;
            (Entity.CurrentCapacity, Entity.SpawnerState) = (spawner.GetStartCapacity(Entity.SkippedState), Entity.SkippedState);
            return () =>
            {
                if (hasNewState)
                    EventBus<BoardEvents.SpawnerStateChanged>.Raise(new(isChargingSkipPaid));
                EventRaiser.RequestPlayerDataSave();
            };
        }
        if (item.Data is not ChestBoardItem chest)
            return null;
        new ChestLock(chest, Entity).SkipCharging();
        return () =>
        {
            Log.RunAndLogErrors(item.ShowAsOpenedChest);
            EventBus<BoardEvents.SpawnerStateChanged>.Raise(new(isChargingSkipPaid));
            Log.RunAndLogErrors(() => itemMarks.UpdateUnopenedChestMarks());
            EventRaiser.RequestPlayerDataSave();
        };
    }

    public void LogCapacityChange(float capacityChange, string reason) =>
        LogManager.LogDebug($"Capacity changed. amount: {capacityChange} new capacity: {Entity.CurrentCapacity} reason:{reason}");

    private void UpdateSpawnerState(RechargingSpawnerBoardItem spawner, bool isAdReward = false)
    {
        var isEmpty = Entity.CurrentCapacity <= 0;
        if (isEmpty)
            item.Parts.Hide<ItemSpawnerEnergyView>();
        SetSpawnerState(new SpawnerCharge(spawner, Entity).GetStateForCapacity(isAdReward), isChargingSkipPaid: isAdReward);
        if (isEmpty)
            EventBus<AnalyticsEvents.SpawnerBecameEmpty>.Raise(new(spawner));
        tutorial.FinishChargerTutorialIfNoSpawnerIsEmpty(item);
    }

    /// <summary>Called regularly while the item is on the board.</summary>
    public void UpdateCharging()
    {
        if (item.Data is RechargingSpawnerBoardItem spawner)
            RechargeSpawner(spawner, DateUtils.GetCurrentUnixMilliseconds());
        else if (item.Data is ChestBoardItem chest && new ChestLock(chest, Entity).HasCharged())
            SkipCharging();
    }

    private void RechargeSpawner(RechargingSpawnerBoardItem spawner, long nowMs)
    {
        var autoSpawner = spawner as AutoSpawnerBoardItem;
        var isDragged = item.PointerInput.CurrentDragStatus == ItemPointerInput.DragStatus.DRAGGING;
        if (autoSpawner != null && (spawnerControl.AreAutoSpawnersBlocked || isDragged))
            return;
        SpawnerCharge charge = new(spawner, Entity);
        charge.CorrectNextRechargeTime(nowMs);
        while (charge.TryStartDueRecharge(nowMs, out var dueTimeMs))
        {
            AddRechargedCapacity(charge, dueTimeMs);
            if (autoSpawner != null)
                SpawnItemsIntoNeighborCells(autoSpawner, dueTimeMs);
        }
        if (autoSpawner != null)
            SpawnItemsIntoNeighborCells(autoSpawner, nowMs);
        if (charge.IsFull)
            FinishRecharging(spawner);
    }

    private void FinishRecharging(RechargingSpawnerBoardItem spawner)
    {
        UpdateSpawnerState(spawner);
        if (Entity.NextRechargeAt != 0)
            EventRaiser.RequestPlayerDataSave();
        Entity.NextRechargeAt = 0;
    }

    private void AddRechargedCapacity(SpawnerCharge charge, long dueTimeMs)
    {
        if (charge.HasCharged(dueTimeMs))
            EventBus<AnalyticsEvents.SpawnerRecharged>.Raise(new(charge.Spawner, "cooldown"));
        ChangeSpawnerCapacity(charge.GetRechargedCapacity(dueTimeMs), "spawner charge");
    }

    private void SpawnItemsIntoNeighborCells(AutoSpawnerBoardItem spawner, long spawnTimeMs)
    {
        SpawnerCharge charge = new(spawner, Entity);
        if (charge.CanAutoSpawn() && itemSpawner.TrySpawnIntoNeighborCells(item, spawner))
            charge.RestartRechargeAfterAutoSpawn(spawnTimeMs);
    }

    /// <summary>Sets the capacity of an item that is added to the board. Only new items are filled.</summary>
    public void InitializeCapacity()
    {
        switch (item.Data)
        {
            case RechargingSpawnerBoardItem spawner:
                InitializeSpawnerCapacity(spawner);
                break;
            case ChestBoardItem chest:
                InitializeChestCapacity(chest);
                break;
            case PerishableSpawnerBoardItem box:
                if (Entity.CurrentCapacity == 0)
                    Entity.CurrentCapacity = box.Config.Capacity;
                Entity.Contents ??= box.Config.GetItemsInFixedOrder();
                item.Parts.Find<ItemProgressBarView>()?.AnimateToProgress((int)Entity.CurrentCapacity);
                break;
            case TaskSupportChestBoardItem chest when Entity.CurrentCapacity == 0:
                Entity.CurrentCapacity = chest.Config.Capacity;
                break;
        }
    }

    private void InitializeSpawnerCapacity(RechargingSpawnerBoardItem spawner)
    {
        item.ItemRuntimeData.FullChargingTimeMs = spawner.GetChargeTimeMs();
        if (new SpawnerCharge(spawner, Entity).Initialize(spawnerControl.DefaultRechargeStartTimeMs) is { } startCapacity)
            ChangeSpawnerCapacity(startCapacity, "newly created");
    }

    private void InitializeChestCapacity(ChestBoardItem chest)
    {
        item.ItemRuntimeData.FullChargingTimeMs = chest.GetChargeTimeMs();
        if (new ChestLock(chest, Entity).Initialize() is { } state)
            SetChestState(state);
        else if (Entity.ChestState == ChestState.CHARGED)
            item.ShowAsOpenedChest();
    }
}

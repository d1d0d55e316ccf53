namespace RibbonRoom;

/// <summary>
/// Empties and recharges a spawner or a chest. <see cref="SpawnerCharge"/> has the rules; this class shows and reports the changes.
/// </summary>
public sealed class ItemCharging(ItemController item, BoardTutorial tutorial, SpawnerControl spawnerControl, ItemSpawner itemSpawner)
{
    private ItemEntity Entity => item.Entity;

    /// <summary>The price in gems for skipping the rest of the charging time.</summary>
    public int GemPriceToSkipCharging =>
        item.Data is RechargingSpawnerBoardItem && tutorial.IsRechargeFree(Entity)
            ? 0
            : ChargingRules.GetGemPriceToSkipCharging(item.Data, Entity, item.ItemRuntimeData.FullChargingTimeMs);

    public void ChangeSpawnerCapacity(float capacityChange, string changeReason, bool isAdReward = false)
    {
        var oldState = Entity.SpawnerState;
        new SpawnerCharge((RechargingSpawnerBoardItem)item.Data, Entity).ChangeCapacity(capacityChange, changeReason, isAdReward);
        ShowSpawnerState(oldState, isAdReward);
        EventRaiser.RequestPlayerDataSave();
    }

    /// <summary>Shows and reports the state of a spawner after its saved capacity has changed.</summary>
    /// <param name="isChargingSkipPaid">True if the player has ended the wait with gems or by watching an ad.</param>
    public void ShowSpawnerState(SpawnerState oldState, bool isChargingSkipPaid = false)
    {
        var isEmpty = Entity.CurrentCapacity <= 0;
        if (isEmpty)
            item.Parts.Hide<ItemSpawnerEnergyView>();
        if (Entity.SpawnerState != oldState)
            EventBus<BoardEvents.SpawnerStateChanged>.Raise(new(isChargingSkipPaid));
        if (isEmpty)
            EventBus<AnalyticsEvents.SpawnerBecameEmpty>.Raise(new(item.Data));
        tutorial.FinishChargerTutorialIfNoSpawnerIsEmpty(item);
    }

    /// <summary>Reports a new spawner or chest to the buttons of the boosters and to the tutorial.</summary>
    public void ShowNewSpawner()
    {
        if (item.Data is RechargingSpawnerBoardItem)
            ShowSpawnerState(oldState: SpawnerState.NON_INITIALIZED);
        else if (item.Data is ChestBoardItem)
            EventBus<BoardEvents.SpawnerStateChanged>.Raise(new());
    }

    public void SetSpawnerState(SpawnerState state)
    {
        if (state == Entity.SpawnerState)
            return;
        new SpawnerCharge((RechargingSpawnerBoardItem)item.Data, Entity).SetState(state);
        EventBus<BoardEvents.SpawnerStateChanged>.Raise(new());
    }

    public void SetChestState(ChestState state)
    {
        if (state == ChestState.CHARGED)
            item.ShowAsOpenedChest();
        new ChestLock((ChestBoardItem)item.Data, Entity).SetState(state);
        EventBus<BoardEvents.SpawnerStateChanged>.Raise(new());
    }

    public void StartUnlockingChest()
    {
        SetChestState(ChestState.CHARGING);
        tutorial.NotifyThatStepIsDone(TutorialStepId.UnlockChest);
        EventBus<AnalyticsEvents.ScreenTapped>.Raise(new(AnalyticsEvents.AnalyticsReasonPrefix.TreasureBox.Text, item.Data.SetID));
        EventRaiser.RequestPlayerDataSave();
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
            var oldState = Entity.SpawnerState;
            new SpawnerCharge(spawner, Entity).SkipCharging();
            return () =>
            {
                if (Entity.SpawnerState != oldState)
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
            EventRaiser.RequestPlayerDataSave();
        };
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
            FinishRecharging(charge);
    }

    private void FinishRecharging(SpawnerCharge charge)
    {
        var (oldState, wasRecharging) = (Entity.SpawnerState, Entity.NextRechargeAt != 0);
        charge.FinishRecharging();
        ShowSpawnerState(oldState);
        if (wasRecharging)
            EventRaiser.RequestPlayerDataSave();
    }

    private void AddRechargedCapacity(SpawnerCharge charge, long dueTimeMs)
    {
        if (charge.HasCharged(dueTimeMs))
            EventBus<AnalyticsEvents.SpawnerRecharged>.Raise(new(charge.Spawner, "cooldown"));
        ChangeSpawnerCapacity(charge.GetRechargedCapacity(dueTimeMs), "spawner charge");
    }

    private void SpawnItemsIntoNeighborCells(AutoSpawnerBoardItem spawner, long spawnTimeMs)
    {
        if (new SpawnerCharge(spawner, Entity).CanAutoSpawn())
            itemSpawner.SpawnIntoNeighborCells(item, spawnTimeMs);
    }
}

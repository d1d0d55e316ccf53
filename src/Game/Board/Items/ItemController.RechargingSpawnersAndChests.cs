namespace RibbonRoom;

// Empties and recharges spawners and chests.
public partial class ItemController
{
    private const long FinishTimeIfNotCharging = -1;

    private static ItemSetsConfig ItemSetConfig => CurrentGame.Balance.ItemSetsConfigOfShownBoard;

    /// <summary>The price in gems for skipping the rest of the charging time.</summary>
    public int GemPriceToSkipCharging =>
        Data switch
        {
            RechargingSpawnerBoardItem when CanSkipChargingForFree => 0,
            RechargingSpawnerBoardItem { Config: var config } => CalculatePriceToSkipCharging(
                config.GemSkipAmount,
                config.GemDecreaseCount
            ),
            ChestBoardItem { Config: var config } => CalculatePriceToSkipCharging(config.GemSkipAmount, config.GemDecreaseCount),
            _ => 0,
        };

    public void ChangeSpawnerCapacity(float capacityChange, string changeReason, bool isAdReward = false)
    {
        var spawnerData = (RechargingSpawnerBoardItem)Data;
        var oldCapacity = Entity.CurrentCapacity;
        var fullCapacity = spawnerData.Config.BigCapacity;
        Entity.CurrentCapacity = Math.Clamp(oldCapacity + capacityChange, 0, fullCapacity);
        var wasFull = oldCapacity >= fullCapacity;
        var isEmpty = Entity.CurrentCapacity == 0;
        var hasJustBecomeEmpty = isEmpty && oldCapacity > 0;
        var isFirstOrLastItemSpent = capacityChange < 0 && (wasFull || isEmpty);

        // An empty spawner recharges when its charging time or its normal recharge interval is over, so both must be running.
        if (hasJustBecomeEmpty)
            StartCharging();
        if (isFirstOrLastItemSpent)
            ScheduleRechargeOfOneItem(spawnerData);
        LogCapacityChange(capacityChange, changeReason);
        UpdateSpawnerState(spawnerData, isAdReward);
        Board.SavePlayerData();
    }

    private void ScheduleRechargeOfOneItem(RechargingSpawnerBoardItem spawner) =>
        Entity.NextRechargeAt = DateUtils.GetCurrentUnixMilliseconds() + spawner.GetMsToRechargeOneItem();

    /// <param name="isChargingSkipPaid">True if the player has ended the wait with gems or by watching an ad.</param>
    public void SetSpawnerState(SpawnerState state, bool isChargingSkipPaid = false)
    {
        if (state == Entity.SpawnerState)
            return;
        if (state == SpawnerState.NO_CAPACITY)
            Entity.NoCapacityCounter = Math.Max(0, Entity.NoCapacityCounter - 1);
        LogManager.LogDebug($"Spawner OnStateChanged: {Data} OldState {Entity.SpawnerState} NewState: {state} ");
        Entity.SpawnerState = state;
        EventBus<BoardEvents.SpawnerStateChanged>.Raise(new(isChargingSkipPaid));
    }

    /// <inheritdoc cref="SetSpawnerState"/>
    public void SetChestState(ChestState state, bool isChargingSkipPaid = false)
    {
        var isNewState = state != Entity.ChestState;
        if (state == ChestState.CHARGED)
            ShowAsOpenedChest();
        if (isNewState && state == ChestState.CHARGED)
            Entity.ChargingFinishAtTick = FinishTimeIfNotCharging;
        if (isNewState && state == ChestState.CHARGING)
            StartCharging();
        Entity.ChestState = state;
        EventBus<BoardEvents.SpawnerStateChanged>.Raise(new(isChargingSkipPaid));
    }

    public void StartCharging()
    {
        var milliseconds = Data.GetChargeTimeMs();
        Entity.ChargingFinishAtTick = DateUtils.GetCurrentUnixMilliseconds() + milliseconds;
        LogManager.LogDebug($"Charging remaining time: {milliseconds / 1000} sec.");
    }

    /// <summary>True if the balance config does not allow this spawner to recharge before it is empty.</summary>
    private bool IsRechargeForbidden =>
        Data is RechargingSpawnerBoardItem
        && Entity.SpawnerState != SpawnerState.NO_CAPACITY
        && CurrentGame.Balance.SpawnersConfig.PreventRecharge;

    /// <inheritdoc cref="SkipChargingInSave"/>
    public void SkipCharging(bool isChargingSkipPaid = false) => SkipChargingInSave(isChargingSkipPaid)?.Invoke();

    /// <summary>Skips the rest of the charging time.</summary>
    /// <param name="isChargingSkipPaid">True if the player has paid with gems or watched an ad; false for a booster.</param>
    /// <returns>Shows the change. Null if the item does not charge.</returns>
    public Action? SkipChargingInSave(bool isChargingSkipPaid = false)
    {
        if (Data is RechargingSpawnerBoardItem { Config: var config })
        {
            var hasNewState = Entity.SpawnerState != Entity.SkippedState;
            var capacity = GetSpawnerCapacityWhenChargingIsSkipped(config.SmallCapacity, config.BigCapacity, Entity.SkippedState);
            (Entity.CurrentCapacity, Entity.SpawnerState) = (capacity, Entity.SkippedState);
            return () =>
            {
                if (hasNewState)
                    EventBus<BoardEvents.SpawnerStateChanged>.Raise(new(isChargingSkipPaid));
                Board.SavePlayerData();
            };
        }
        if (Data is not ChestBoardItem)
            return null;
        (Entity.ChestState, Entity.ChargingFinishAtTick) = (ChestState.CHARGED, FinishTimeIfNotCharging);
        return () =>
        {
            FollowUp.Run(ShowAsOpenedChest);
            EventBus<BoardEvents.SpawnerStateChanged>.Raise(new(isChargingSkipPaid));
            FollowUp.Run(() => Board.ItemMarks.UpdateUnopenedChestMarks());
            Board.SavePlayerData();
        };
    }

    public static int GetSpawnerCapacityWhenChargingIsSkipped(int smallCapacity, int bigCapacity, SpawnerState skippedState) =>
        skippedState switch
        {
            SpawnerState.SMALL_CAPACITY when !ItemSetConfig.SpawnersUseBigCapacity => smallCapacity,
            SpawnerState.SMALL_CAPACITY or SpawnerState.BIG_CAPACITY => bigCapacity,
            _ => 0,
        };

    private void LogCapacityChange(float capacityChange, string reason) =>
        LogManager.LogDebug($"Capacity changed. amount: {capacityChange} new capacity: {Entity.CurrentCapacity} reason:{reason}");

    private void UpdateSpawnerState(RechargingSpawnerBoardItem spawner, bool isAdReward = false)
    {
        var isEmpty = Entity.CurrentCapacity <= 0;
        if (isEmpty)
            HideSpawnerEnergy();
        SetSpawnerState(GetSpawnerStateForCapacity(spawner, isAdReward), isChargingSkipPaid: isAdReward);
        if (isEmpty)
            EventBus<AnalyticsEvents.SpawnerBecameEmpty>.Raise(new(spawner));
        TryFinishChargerBoosterTutorial();
    }

    private SpawnerState GetSpawnerStateForCapacity(RechargingSpawnerBoardItem spawner, bool isAdReward)
    {
        var capacity = Entity.CurrentCapacity;
        if (capacity <= 0)
            return SpawnerState.NO_CAPACITY;
        if (capacity >= spawner.Config.BigCapacity)
            return SpawnerState.BIG_CAPACITY;
        var hasSmallCapacity = !ItemSetConfig.SpawnersUseBigCapacity && capacity >= spawner.Config.SmallCapacity;
        return hasSmallCapacity || isAdReward ? SpawnerState.SMALL_CAPACITY : Entity.SpawnerState;
    }

    private void UpdateCharging()
    {
        var now = DateUtils.GetCurrentUnixMilliseconds();
        if (Data is RechargingSpawnerBoardItem spawner)
        {
            RechargeSpawner(spawner, now);
            return;
        }
        var isChestCharging = Data is ChestBoardItem && Entity.ChestState == ChestState.CHARGING;
        if (isChestCharging && Entity.ChargingFinishAtTick <= now)
            SkipCharging();
    }

    private void RechargeSpawner(RechargingSpawnerBoardItem spawner, long nowMs)
    {
        var autoSpawner = spawner as AutoSpawnerBoardItem;
        var isDragged = PointerInput.CurrentDragStatus == ItemPointerInput.DragStatus.DRAGGING;
        if (autoSpawner != null && (Board.SpawnerControl.AreAutoSpawnersBlocked || isDragged))
            return;
        var fullCapacity = spawner.Config.BigCapacity;
        var intervalMs = spawner.GetMsToRechargeOneItem();
        CorrectNextRechargeTime(nowMs, fullCapacity, intervalMs);

        // Several recharge steps may have become due while the player was away. Each is processed with the time at which it was due.
        while (Entity.NextRechargeAt <= nowMs && Entity.CurrentCapacity < fullCapacity && !IsRechargeForbidden)
        {
            var dueTimeMs = Entity.NextRechargeAt;
            Entity.NextRechargeAt += intervalMs;
            AddRechargedCapacity(spawner, dueTimeMs);
            if (autoSpawner != null)
                SpawnItemsIntoNeighborCells(autoSpawner, dueTimeMs);
        }
        if (autoSpawner != null)
            SpawnItemsIntoNeighborCells(autoSpawner, nowMs);
        if (Entity.CurrentCapacity >= fullCapacity)
            FinishRecharging(spawner);
    }

    private void FinishRecharging(RechargingSpawnerBoardItem spawner)
    {
        UpdateSpawnerState(spawner);
        if (Entity.NextRechargeAt != 0)
            Board.SavePlayerData();
        Entity.NextRechargeAt = 0;
    }

    private void CorrectNextRechargeTime(long nowMs, int fullCapacity, long intervalMs)
    {
        if (Entity.NextRechargeAt == 0 && Entity.CurrentCapacity < fullCapacity)
            Entity.NextRechargeAt = nowMs + intervalMs;
        if (Entity.SpawnerState == SpawnerState.NO_CAPACITY)
            Entity.NextRechargeAt = Math.Min(Entity.NextRechargeAt, Entity.ChargingFinishAtTick);

        // If the system clock was set back, the saved time may be too far in the future, so it is limited to one interval from now.
        Entity.NextRechargeAt = Math.Min(Entity.NextRechargeAt, nowMs + intervalMs);
    }

    /// <summary>
    /// Adds the capacity for one item. If the charging time of an empty spawner is over, fills the spawner at least to the small capacity
    /// from its config.
    /// </summary>
    private void AddRechargedCapacity(RechargingSpawnerBoardItem spawner, long dueTimeMs)
    {
        var amount = 1f;
        if (Entity.SpawnerState == SpawnerState.NO_CAPACITY && Entity.ChargingFinishAtTick <= dueTimeMs)
        {
            EventBus<AnalyticsEvents.SpawnerRecharged>.Raise(new(spawner, "cooldown"));
            amount = Math.Max(amount, spawner.GetStartCapacity(SpawnerState.SMALL_CAPACITY) - Entity.CurrentCapacity);
        }
        ChangeSpawnerCapacity(amount, "spawner charge");
    }

    /// <summary>Lets an auto spawner fill its neighboring cells. If it fills any, the next recharge takes a full interval.</summary>
    private void SpawnItemsIntoNeighborCells(AutoSpawnerBoardItem spawner, long spawnTimeMs)
    {
        if (!CanAutoSpawn(spawner))
            return;
        var hasSpawned = Board.ItemSpawner.TrySpawnIntoNeighborCells(this, spawner);
        if (!hasSpawned || ItemSetConfig.AutoSpawnersUseAltLogic)
            return;
        Entity.NextRechargeAt = spawnTimeMs + spawner.GetMsToRechargeOneItem();
        if (Entity.CurrentCapacity == 0)
            Entity.ChargingFinishAtTick = spawnTimeMs + spawner.GetChargeTimeMs();
    }

    private bool CanAutoSpawn(AutoSpawnerBoardItem spawner)
    {
        if (Entity.CurrentCapacity <= 0)
            return false;
        if (ItemSetConfig.SpawnersUseBigCapacity && Entity.SpawnerState != SpawnerState.NO_CAPACITY)
            return true;
        return Entity.CurrentCapacity >= spawner.Config.SmallCapacity;
    }

    /// <summary>
    /// True until the tutorial about empty spawners is completed. Until then, the player can skip the charging time for free.
    /// </summary>
    private bool CanSkipChargingForFree =>
        !Board.Tutorial.IsStepDone(TutorialStepId.EmptySpawner) && !Board.IsEventBoard && !Entity.IsSpecialTaskItem(Board.BoardData);

    /// <summary>
    /// Returns the price for the remaining charging time, in steps of <paramref name="priceStep"/> and at least one step.
    /// </summary>
    private int CalculatePriceToSkipCharging(int fullPrice, int priceStep)
    {
        var remainingMs = Entity.ChargingFinishAtTick - DateUtils.GetCurrentUnixMilliseconds();
        var remainingShare = Math.Clamp((float)remainingMs / Math.Max(1, ItemRuntimeData.FullChargingTimeMs), 0, 1);
        var discount = (int)(fullPrice - remainingShare * fullPrice);
        var discountSteps = priceStep == 0 ? 0 : discount / priceStep;
        return Math.Max(fullPrice - priceStep * discountSteps, priceStep);
    }

    private void FinishSpawnerTutorial()
    {
        if (Data is TapSpawnerBoardItem && Board.Tutorial.IsStepActive(TutorialStepId.SecondSpawner))
            Board.Tutorial.NotifyThatStepIsDone(TutorialStepId.SecondSpawner);
    }

    /// <summary>Ends the charger's tutorial if no spawner is empty any more.</summary>
    private void TryFinishChargerBoosterTutorial()
    {
        if (Board.Tutorial.IsStepActive(TutorialStepId.UseCharger))
        {
            if (!IsAnySpawnerOnBoardEmpty())
                Board.Tutorial.NotifyThatStepIsDone(TutorialStepId.UseCharger);
        }
        else if (Board.Tutorial.IsStepActive(TutorialStepId.Charger))
        {
            // A new spawner gets its capacity before it is placed on the board, so it is checked separately.
            var isNewSpawnerEmpty = !Board.Items.Contains(this) && Entity.SpawnerState == SpawnerState.NO_CAPACITY;
            if (!isNewSpawnerEmpty && !IsAnySpawnerOnBoardEmpty())
                SkipChargerBoosterTutorial();
        }
    }

    private bool IsAnySpawnerOnBoardEmpty() =>
        Board.Items.Any(item =>
            item is { Data: TapSpawnerBoardItem or AutoSpawnerBoardItem, Entity.SpawnerState: SpawnerState.NO_CAPACITY }
        );

    private void SkipChargerBoosterTutorial()
    {
        // Without this, the next tutorial step would ask the player to use the charger, although no spawner is empty.
        Board.Tutorial.MarkStepCompleted(TutorialStepId.UseCharger);
        Board.Tutorial.NotifyThatStepIsDone(TutorialStepId.Charger);
        TutorialController.Instance.ClearLastOpenedStep();
        foreach (var item in Board.Items)
            item.ResetDragStatus();
    }

    protected override void UpdateWhilePlaying()
    {
        if (!IsOnBoard || Entity.IsInJellyOrBox() || ItemRuntimeData.SpawnLock)
            return;
        if (Entity.IsBubbled)
            PopExpiredBubble();
        else
            UpdateCharging();
    }
}

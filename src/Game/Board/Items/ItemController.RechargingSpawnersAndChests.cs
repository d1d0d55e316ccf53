/*
 * Moves spawners and chests between empty, charging and charged, with the state kept in Entity.
 * UpdateWhilePlaying leads to UpdateCharging, which adds the due recharges to a spawner or opens a
 * chest whose finish time has come. Capacity changes go through ChangeSpawnerCapacity, which
 * derives the new state from the new capacity and then saves. Skipping the wait writes Entity
 * first and returns an action for events, views and saving, so that the caller decides when the
 * change is shown.
 */
namespace RibbonRoom;

// Empties and recharges spawners and chests.
public partial class ItemController
{
    /// <summary>
    /// Replaces the finish time of a chest that is charged, so that no old time is left over.
    /// </summary>
    private const long FinishTimeIfNotCharging = -1;

    /// <summary>The price in gems for skipping the rest of the charging time.</summary>
    public int GemPriceToSkipCharging =>
        Data is RechargingSpawnerBoardItem && CanSkipChargingForFree
            ? 0
            : ChargingRules.GetGemPriceToSkipCharging(Data, Entity, ItemRuntimeData.FullChargingTimeMs);

    /// <summary>
    /// A negative change spends capacity and a positive one adds it. Data must be a recharging
    /// spawner, as the cast throws for anything else. The capacity has to change before the state
    /// is updated, because the state is derived from it, and saving comes last so that both are
    /// written together.
    /// </summary>
    public void ChangeSpawnerCapacity(float capacityChange, string changeReason, bool isAdReward = false)
    {
        var spawner = (RechargingSpawnerBoardItem)Data;
        new SpawnerCharge(spawner, Entity).ChangeCapacity(capacityChange);
        LogCapacityChange(capacityChange, changeReason);
        UpdateSpawnerState(spawner, isAdReward);
        Board.SavePlayerData();
    }

    /// <param name="isChargingSkipPaid">True if the player has ended the wait with gems or by watching an ad.</param>
    public void SetSpawnerState(SpawnerState state, bool isChargingSkipPaid = false)
    {
        // An unchanged state raises no event here, unlike in SetChestState.
        if (state == Entity.SpawnerState)
            return;
        // Counts down once for each change to empty and stops at zero: a counter of 3 reaches 0
        // after the spawner has run dry three times.
        if (state == SpawnerState.NO_CAPACITY)
            Entity.NoCapacityCounter = Math.Max(0, Entity.NoCapacityCounter - 1);
        LogManager.LogDebug($"Spawner OnStateChanged: {Data} OldState {Entity.SpawnerState} NewState: {state} ");
        Entity.SpawnerState = state;
        EventBus<BoardEvents.SpawnerStateChanged>.Raise(new(isChargingSkipPaid));
    }

    /// <inheritdoc cref="SetSpawnerState"/>
    public void SetChestState(ChestState state, bool isChargingSkipPaid = false)
    {
        // Compared before ChestState is overwritten below. Setting CHARGED again still shows the
        // opened chest and raises the event, but leaves the finish time alone, and setting
        // CHARGING again does not restart the wait.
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

    public void StartCharging() => ChargingRules.StartCharging(Data, Entity);

    /// <inheritdoc cref="SkipChargingInSave"/>
    public void SkipCharging(bool isChargingSkipPaid = false) => SkipChargingInSave(isChargingSkipPaid)?.Invoke();

    /// <summary>Skips the rest of the charging time.</summary>
    /// <param name="isChargingSkipPaid">True if the player has paid with gems or watched an ad; false for a booster.</param>
    /// <returns>Shows the change. Null if the item does not charge.</returns>
    public Action? SkipChargingInSave(bool isChargingSkipPaid = false)
    {
        if (Data is RechargingSpawnerBoardItem spawner)
        {
            // Must be read before the next line overwrites the state; the returned action uses it
            // to raise the event only for a real change.
            var hasNewState = Entity.SpawnerState != Entity.SkippedState;
            (Entity.CurrentCapacity, Entity.SpawnerState) = (spawner.GetStartCapacity(Entity.SkippedState), Entity.SkippedState);
            // Until the caller runs this action, the new values are in Entity but no save has been
            // requested here.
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

    private void LogCapacityChange(float capacityChange, string reason) =>
        LogManager.LogDebug($"Capacity changed. amount: {capacityChange} new capacity: {Entity.CurrentCapacity} reason:{reason}");

    private void UpdateSpawnerState(RechargingSpawnerBoardItem spawner, bool isAdReward = false)
    {
        // Read once up front, because the energy mark is hidden before the state changes and the
        // analytics event follows after it.
        var isEmpty = Entity.CurrentCapacity <= 0;
        if (isEmpty)
            HideSpawnerEnergy();
        SetSpawnerState(new SpawnerCharge(spawner, Entity).GetStateForCapacity(isAdReward), isChargingSkipPaid: isAdReward);
        if (isEmpty)
            EventBus<AnalyticsEvents.SpawnerBecameEmpty>.Raise(new(spawner));
        TryFinishChargerBoosterTutorial();
    }

    private void UpdateCharging()
    {
        var now = DateUtils.GetCurrentUnixMilliseconds();
        if (Data is RechargingSpawnerBoardItem spawner)
        {
            RechargeSpawner(spawner, now);
            return;
        }
        // The state has to be checked along with the time: a charged chest has a finish time of
        // -1, which would count as passed at any moment.
        var isChestCharging = Data is ChestBoardItem && Entity.ChestState == ChestState.CHARGING;
        if (isChestCharging && Entity.ChargingFinishAtTick <= now)
            SkipCharging();
    }

    private void RechargeSpawner(RechargingSpawnerBoardItem spawner, long nowMs)
    {
        var autoSpawner = spawner as AutoSpawnerBoardItem;
        var isDragged = PointerInput.CurrentDragStatus == ItemPointerInput.DragStatus.DRAGGING;
        // A blocked or dragged auto spawner stops before its recharge time is corrected, so its
        // charge stays untouched meanwhile. Other spawners go on recharging while they are
        // dragged.
        if (autoSpawner != null && (Board.SpawnerControl.AreAutoSpawnersBlocked || isDragged))
            return;
        SpawnerCharge charge = new(spawner, Entity);
        charge.CorrectNextRechargeTime(nowMs);
        // Each pass handles one due recharge at the time it was due, not at the current time. If
        // several came due since the last update, they are added one after another, and an auto
        // spawner tries to spawn after each.
        while (charge.TryStartDueRecharge(nowMs, out var dueTimeMs))
        {
            AddRechargedCapacity(charge, dueTimeMs);
            if (autoSpawner != null)
                SpawnItemsIntoNeighborCells(autoSpawner, dueTimeMs);
        }
        // One more attempt at the current time, for an auto spawner that has capacity although no
        // recharge was due.
        if (autoSpawner != null)
            SpawnItemsIntoNeighborCells(autoSpawner, nowMs);
        if (charge.IsFull)
            FinishRecharging(spawner);
    }

    private void FinishRecharging(RechargingSpawnerBoardItem spawner)
    {
        UpdateSpawnerState(spawner);
        // A full spawner comes here on each update that reaches the check, so the save is
        // requested only while NextRechargeAt is still set.
        if (Entity.NextRechargeAt != 0)
            Board.SavePlayerData();
        Entity.NextRechargeAt = 0;
    }

    /// <summary>
    /// Since the capacity goes through ChangeSpawnerCapacity, each recharge also updates the state
    /// and saves.
    /// </summary>
    private void AddRechargedCapacity(SpawnerCharge charge, long dueTimeMs)
    {
        if (charge.HasCharged(dueTimeMs))
            EventBus<AnalyticsEvents.SpawnerRecharged>.Raise(new(charge.Spawner, "cooldown"));
        ChangeSpawnerCapacity(charge.GetRechargedCapacity(dueTimeMs), "spawner charge");
    }

    private void SpawnItemsIntoNeighborCells(AutoSpawnerBoardItem spawner, long spawnTimeMs)
    {
        SpawnerCharge charge = new(spawner, Entity);
        // The spawn is tried only if the charge allows it, and the recharge restarts only if the
        // spawn succeeded. Inside the catch-up loop the time passed in is the due time, so the
        // next recharge counts from then.
        if (charge.CanAutoSpawn() && Board.ItemSpawner.TrySpawnIntoNeighborCells(this, spawner))
            charge.RestartRechargeAfterAutoSpawn(spawnTimeMs);
    }

    /// <summary>
    /// True until the tutorial about empty spawners is completed. Until then, the player can skip the charging time for free.
    /// </summary>
    private bool CanSkipChargingForFree =>
        !Board.Tutorial.IsStepDone(TutorialStepId.EmptySpawner) && !Board.IsEventBoard && !Entity.IsSpecialTaskItem(Board.BoardData);

    private void FinishSpawnerTutorial()
    {
        if (Data is TapSpawnerBoardItem && Board.Tutorial.IsStepActive(TutorialStepId.SecondSpawner))
            Board.Tutorial.NotifyThatStepIsDone(TutorialStepId.SecondSpawner);
    }

    /// <summary>Ends the charger's tutorial if no spawner is empty any more.</summary>
    private void TryFinishChargerBoosterTutorial()
    {
        // With UseCharger active, the step simply ends. With Charger active, UseCharger is still
        // to come and has to be skipped as well.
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

    /// <summary>
    /// Only tap and auto spawners are looked at, so a charging chest does not count. A board
    /// without items gives false.
    /// </summary>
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
        // Items that are off the board, in jelly or in a box neither charge nor pop, nor do those
        // that have not landed, as SetLanded keeps SpawnLock set until then. A chest's finish time
        // is a fixed moment, so one that was held up opens at the first update after it.
        if (!IsOnBoard || Entity.IsInJellyOrBox() || ItemRuntimeData.SpawnLock)
            return;
        // A bubbled item does not charge; only the end of its bubble is checked.
        if (Entity.IsBubbled)
            PopExpiredBubble();
        else
            UpdateCharging();
    }
}

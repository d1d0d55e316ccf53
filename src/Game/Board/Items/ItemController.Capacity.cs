/*
 * Tracks the capacity of spawners and the waits of spawners and chests. UpdateSpawners compares
 * saved due times with the clock: it opens chests whose wait is over and makes up missed spawner
 * steps through Recharge, ChangeCurrentCapacity and ArrangeSpawnerState, which derives the state
 * from the capacity. Two saved times drive this: ChargingFinishAtTick ends a wait, and
 * NextRechargeAt is the next step, with 0 for none. SetSpawnerState and SetChestState also raise
 * the event that announces the change, so states should be changed through them.
 */
namespace RibbonRoom;

// How spawners and chests run dry and fill up again.
public partial class ItemController
{
    private static BalanceItemSetConfigModel ItemSetConfig => CurrentGame.Balance.BalanceItemSetConfig;

    /// <summary>The gems that end its wait now.</summary>
    public int SkipPrice =>
        Data switch
        {
            BoardItemSpawnerData when IsFirstWaitFree => 0,
            BoardItemSpawnerData { Config: var config } => SkipPriceFor(config.GemSkipAmount, config.GemDecreaseCount),
            BoardItemChestSpawner { Config: var config } => SkipPriceFor(config.GemSkipAmount, config.GemDecreaseCount),
            _ => 0,
        };

    /// <summary>
    /// The item must be a spawner, or the cast throws. A negative amount takes items out.
    /// </summary>
    public void ChangeCurrentCapacity(float amount, string changeReason, bool isRewarded = false)
    {
        var spawnerData = (BoardItemSpawnerData)Data;
        var (before, full) = (Entity.CurrentCapacity, spawnerData.Config.BigCapacity);
        // The clamp absorbs excess in both directions: taking 5 from 3 leaves 0, and adding 5 to
        // 28 of 30 gives 30.
        Entity.CurrentCapacity = Math.Clamp(before + amount, 0, full);
        // The wait begins on the way from filled to empty. Taking from an already empty spawner
        // does not restart it.
        if (before > 0 && Entity.CurrentCapacity == 0)
            BeginWait();
        // A full spawner was not recharging, and an empty one begins its wait.
        if (amount < 0 && (before >= full || Entity.CurrentCapacity == 0))
            Entity.NextRechargeAt = DateUtils.CurrentMillisecond() + spawnerData.GetUpdateStepMs();
        LogCapacity(amount, changeReason);
        // The state is derived after the capacity and both times are set, because its event may
        // make listeners read them.
        ArrangeSpawnerState(spawnerData, isRewarded);
        Board.Save();
    }

    /// <param name="isBought">Gems or a clip have ended the wait.</param>
    public void SetSpawnerState(SpawnerState state, bool isBought = false)
    {
        // An unchanged state must not lower the counter or raise the event again.
        if (state == Entity.SpawnerState)
            return;
        if (state == SpawnerState.NO_CAPACITY)
            Entity.NoCapacityCounter = Math.Max(0, Entity.NoCapacityCounter - 1);
        LogManager.LogDebug($"Spawner OnStateChanged: {Data} OldState {Entity.SpawnerState} NewState: {state} ");
        Entity.SpawnerState = state;
        EventBus<BoardEvent.SpawnerStateChanged>.Raise(new(isBought));
    }

    /// <inheritdoc cref="SetSpawnerState"/>
    public void SetChestState(ChestState state, bool isBought = false)
    {
        if (state == ChestState.CHARGED)
        {
            ArrangeOpenChestSpawnerState();
            // The old state is still in place here, so an already open chest keeps its finish
            // time. The same holds for the check that begins a wait: a chest that is already
            // charging does not start over.
            if (Entity.ChestState != ChestState.CHARGED)
                Entity.ChargingFinishAtTick = -1;
        }
        else if (state == ChestState.CHARGING && Entity.ChestState != ChestState.CHARGING)
            BeginWait();

        Entity.ChestState = state;
        EventBus<BoardEvent.SpawnerStateChanged>.Raise(new(isBought));
    }

    public void BeginWait()
    {
        // The wait counts from now, so a second call replaces the earlier finish time.
        var milliseconds = Data.GetTimeRequiredToExitCharging();
        Entity.ChargingFinishAtTick = DateUtils.CurrentMillisecond() + milliseconds;
        LogManager.LogDebug($"Charging remaining time: {milliseconds / 1000} sec.");
    }

    /// <summary>The balance may forbid topping up a spawner that is not empty.</summary>
    private bool IsRechargeForbidden =>
        Data is BoardItemSpawnerData
        && Entity.SpawnerState != SpawnerState.NO_CAPACITY
        && CurrentGame.Balance.BalanceSpawnerConfig.PreventRecharge;

    /// <summary>Ends the wait now: for gems, a booster or an ad.</summary>
    /// <param name="isBought">With gems or a clip.</param>
    public void SkipChargingState(bool isBought = false)
    {
        if (Data is BoardItemSpawnerData spawner)
        {
            var config = spawner.Config;
            // SkippedState decides both the filling and the new state, which keeps the two in
            // agreement.
            Entity.CurrentCapacity = GetSkipCapacity(config.SmallCapacity, config.BigCapacity, Entity.SkippedState);
            SetSpawnerState(Entity.SkippedState, isBought);
        }
        else if (Data is BoardItemChestSpawner)
            OpenChest(isBought);
    }

    /// <summary>
    /// With a small capacity of 10 and a big one of 30, SMALL_CAPACITY gives 10, or 30 if spawners
    /// use the big capacity. BIG_CAPACITY gives 30, and other states give 0.
    /// </summary>
    public static int GetSkipCapacity(int smallCapacity, int bigCapacity, SpawnerState skippedState) =>
        skippedState switch
        {
            SpawnerState.SMALL_CAPACITY when !ItemSetConfig.SpawnersUseBigCapacity => smallCapacity,
            SpawnerState.SMALL_CAPACITY or SpawnerState.BIG_CAPACITY => bigCapacity,
            _ => 0,
        };

    private void LogCapacity(float amount, string reason) =>
        LogManager.LogDebug($"Capacity changed. amount: {amount} new capacity: {Entity.CurrentCapacity} reason:{reason}");

    private void ArrangeSpawnerState(BoardItemSpawnerData spawner, bool isRewarded = false)
    {
        var config = spawner.Config;
        var capacity = Entity.CurrentCapacity;
        var reachedSmall = !ItemSetConfig.SpawnersUseBigCapacity && capacity >= config.SmallCapacity;
        if (capacity <= 0)
            DestroyItemSpawnerEnergy();
        // Between empty and the small filling the old state stays. With fillings of 10 and 30, a
        // spawner at 4 remains NO_CAPACITY if it was empty before, and SMALL_CAPACITY if it is
        // being used up. An ad reward lifts it to SMALL_CAPACITY even at 4.
        var state =
            capacity <= 0 ? SpawnerState.NO_CAPACITY
            : capacity >= config.BigCapacity ? SpawnerState.BIG_CAPACITY
            : reachedSmall || isRewarded ? SpawnerState.SMALL_CAPACITY
            : Entity.SpawnerState;
        SetSpawnerState(state, isBought: isRewarded);
        if (capacity <= 0)
            EventBus<ReportEvent.SpawnerOutOfEnergy>.Raise(new(spawner));
        // This reads the saved state, so it must follow SetSpawnerState.
        TryFinishChargerLesson();
    }

    private void UpdateSpawners()
    {
        // One reading of the clock serves the whole pass, so the loop below has a fixed end.
        var now = DateUtils.CurrentMillisecond();
        if (Data is BoardItemChestSpawner && Entity.ChestState == ChestState.CHARGING && Entity.ChargingFinishAtTick <= now)
            OpenChest();
        if (Data is not BoardItemSpawnerData spawner)
            return;

        var auto = spawner as BoardItemAutoSpawner;
        // A blocked or dragged auto spawner loses no time: its due times stay as they are and are
        // caught up in a later pass.
        if (auto != null && (Board.IsAutoSpawnerWaiting || Movable.MoveStatus == DraggableItem.Status.DRAGGING))
            return;
        var (full, step) = (spawner.Config.BigCapacity, spawner.GetUpdateStepMs());
        // Here 0 marks a spawner without a running step, so one that is not full gets its first.
        if (Entity.NextRechargeAt == 0 && Entity.CurrentCapacity < full)
            Entity.NextRechargeAt = now + step;
        // An empty spawner must not wait past the end of its charging time, even if its next
        // regular step lies later.
        if (Entity.SpawnerState == SpawnerState.NO_CAPACITY)
            Entity.NextRechargeAt = Math.Min(Entity.NextRechargeAt, Entity.ChargingFinishAtTick);
        // The clock may have been set back.
        Entity.NextRechargeAt = Math.Min(Entity.NextRechargeAt, now + step);
        // What fell due while the player was elsewhere comes now, one by one as it would have come.
        while (Entity.NextRechargeAt <= now && Entity.CurrentCapacity < full && !IsRechargeForbidden)
        {
            var dueAt = Entity.NextRechargeAt;
            // The time advances before Recharge and Produce, because Produce may set its own next
            // step. With a step of 1000, a due time of 7500 and now at 10000, the loop handles
            // 7500, 8500 and 9500 and stops at 10500.
            Entity.NextRechargeAt += step;
            Recharge(spawner, dueAt);
            Produce(auto, dueAt);
        }
        // An auto spawner that still holds items gets a try even if no step was due, for example
        // once a neighbouring cell is free.
        Produce(auto, now);
        if (Entity.CurrentCapacity >= full)
        {
            ArrangeSpawnerState(spawner);
            // The check avoids a save on later passes over a spawner that stays full.
            if (Entity.NextRechargeAt != 0)
                Board.Save();
            Entity.NextRechargeAt = 0;
        }
    }

    /// <summary>Each step gives one item, and the end of a wait at least the small filling.</summary>
    private void Recharge(BoardItemSpawnerData spawner, long dueAt)
    {
        var amount = 1f;
        if (Entity.SpawnerState == SpawnerState.NO_CAPACITY && Entity.ChargingFinishAtTick <= dueAt)
        {
            EventBus<ReportEvent.SpawnerRecharge>.Raise(new(spawner, "cooldown"));
            // If the start capacity is 10 and 1 item has already come in during the wait, the
            // amount is 9, which brings it to 10.
            amount = Math.Max(amount, spawner.GetStartCapacity(SpawnerState.SMALL_CAPACITY) - Entity.CurrentCapacity);
        }
        ChangeCurrentCapacity(amount, "spawner charge");
    }

    /// <summary>Lets an auto spawner fill its neighbours. Its next step is a whole one from then on.</summary>
    private void Produce(BoardItemAutoSpawner? spawner, long at)
    {
        // The order matters: SpawnAround does the spawning as part of the condition, so the
        // alternative logic still spawns but leaves the times alone.
        if (spawner == null || !IsReadyToProduce(spawner) || !Board.SpawnAround(this, spawner) || ItemSetConfig.AutoSpawnersUseAltLogic)
            return;
        Entity.NextRechargeAt = at + spawner.GetUpdateStepMs();
        // Counting from the due time instead of the clock lets a wait that began while the player
        // was away be partly or wholly over already.
        if (Entity.CurrentCapacity == 0)
            Entity.ChargingFinishAtTick = at + spawner.GetTimeRequiredToExitCharging();
    }

    private bool IsReadyToProduce(BoardItemAutoSpawner spawner) =>
        Entity.CurrentCapacity > 0
        && (
            (ItemSetConfig.SpawnersUseBigCapacity && Entity.SpawnerState != SpawnerState.NO_CAPACITY)
            || Entity.CurrentCapacity >= spawner.Config.SmallCapacity
        );

    private void OpenChest(bool isBought = false)
    {
        SetChestState(ChestState.CHARGED, isBought);
        Board.MarkWaitingChests();
    }

    /// <summary>The first empty spawner is a lesson.</summary>
    private bool IsFirstWaitFree =>
        !Board.IsStepDone(TutorialIndex.EmptySpawner) && !Board.IsEventBoard && !Entity.IsSpecialTaskItem(Board.BoardData);

    /// <summary>The price falls in steps of <paramref name="decrease"/> as the wait shortens, down to one such step.</summary>
    private int SkipPriceFor(int fullPrice, int decrease)
    {
        var remaining = Entity.ChargingFinishAtTick - DateUtils.CurrentMillisecond();
        // The cast avoids integer division, and Max avoids division by zero. The clamp covers a
        // wait that is over or longer than the full one.
        var share = Math.Clamp((float)remaining / Math.Max(1, ItemRuntimeData.FullWait), 0, 1);
        var worn = (int)(fullPrice - share * fullPrice);
        // With a full price of 50 and a decrease of 20, half the wait left gives worn 25, one step
        // and a price of 30. With nothing left, two steps would give 10, but the price stays at
        // 20. A decrease of 0 keeps the full price.
        var steps = decrease == 0 ? 0 : worn / decrease;
        return Math.Max(fullPrice - decrease * steps, decrease);
    }

    private void FinishSpawnLesson()
    {
        if (Data is BoardItemDefaultSpawner && Board.IsStepActive(TutorialIndex.SecondSpawner))
            Board.FinishStep(TutorialIndex.SecondSpawner);
    }

    /// <summary>The charger's lesson ends when the last empty spawner has refilled by itself.</summary>
    private void TryFinishChargerLesson()
    {
        // Two steps can end here: Charger, if this item is no longer empty, and UseCharger,
        // whatever the state of this item.
        var choosing = Board.IsStepActive(TutorialIndex.Charger) && Entity.SpawnerState != SpawnerState.NO_CAPACITY;
        if (!choosing && !Board.IsStepActive(TutorialIndex.UseCharger))
            return;
        if (
            Board.Items.Any(item =>
                item is { Data: BoardItemDefaultSpawner or BoardItemAutoSpawner, Entity.SpawnerState: SpawnerState.NO_CAPACITY }
            )
        )
            return;
        // Ending the lesson at Charger also completes UseCharger, as no empty spawner is left to
        // use the charger on.
        if (choosing)
            Board.CompleteStep(TutorialIndex.UseCharger);
        Board.FinishStep(ActiveIndex);
        if (!choosing)
            return;
        TutorialController.Instance.ClearLastActiveTutorialStep();
        foreach (var item in Board.Items)
            item.ResetMovable();
    }
}

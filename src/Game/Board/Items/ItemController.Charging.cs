/*
 * Empties, refills and opens spawners and chests according to saved times. Using up or adding
 * items goes through ChangeCurrentCapacity, which sets the times, lets UpdateSpawnerState choose
 * the state and saves. UpdateCharging makes up for elapsed time: due steps pass through
 * RechargeOneStep, and auto spawners then get a chance to spawn through TryAutoSpawn. SkipCharging
 * bypasses the times and sets the capacity and state directly. ChargingFinishAtTick and
 * NextRechargeAt are Unix times in milliseconds, and a NextRechargeAt of 0 means that no step is
 * running.
 */
namespace RibbonRoom;

// How spawners and chests run dry and fill up again.
public partial class ItemController
{
    private static BalanceItemSetConfigModel ItemSetConfig => CurrentGame.Balance.BalanceItemSetConfig;

    /// <summary>The gems that end its wait now.</summary>
    public int SkipWaitGemPrice =>
        Data switch
        {
            BoardItemSpawnerData when IsFirstWaitFree => 0,
            BoardItemSpawnerData { Config: var config } => CalculateSkipPrice(config.GemSkipAmount, config.GemDecreaseCount),
            BoardItemChestSpawner { Config: var config } => CalculateSkipPrice(config.GemSkipAmount, config.GemDecreaseCount),
            _ => 0,
        };

    /// <summary>
    /// The cast throws for a chest, so callers must have a spawner. The amount is signed, and
    /// positive amounts leave NextRechargeAt alone.
    /// </summary>
    public void ChangeCurrentCapacity(float amount, string changeReason, bool isRewarded = false)
    {
        var spawnerData = (BoardItemSpawnerData)Data;
        var (before, full) = (Entity.CurrentCapacity, spawnerData.Config.BigCapacity);
        // Capacity stays between 0 and the big filling: with a big filling of 20, adding 3 to 18
        // gives 20.
        Entity.CurrentCapacity = Math.Clamp(before + amount, 0, full);
        // Comparing with the earlier value starts the wait once, when the last item leaves.
        if (before > 0 && Entity.CurrentCapacity == 0)
            StartCharging();
        // A full spawner was not recharging, and an empty one begins its wait.
        if (amount < 0 && (before >= full || Entity.CurrentCapacity == 0))
            Entity.NextRechargeAt = DateUtils.GetCurrentMilliseconds() + spawnerData.GetRechargeIntervalMs();
        LogCapacity(amount, changeReason);
        UpdateSpawnerState(spawnerData, isRewarded);
        Board.Save();
    }

    /// <param name="isBought">Gems or a clip have ended the wait.</param>
    public void SetSpawnerState(SpawnerState state, bool isBought = false)
    {
        if (state == Entity.SpawnerState)
            return;
        // The counter falls when the spawner enters the empty state, and Max keeps it from going
        // below 0: 3 becomes 2, and 0 stays 0.
        if (state == SpawnerState.NO_CAPACITY)
            Entity.NoCapacityCounter = Math.Max(0, Entity.NoCapacityCounter - 1);
        LogManager.LogDebug($"Spawner OnStateChanged: {Data} OldState {Entity.SpawnerState} NewState: {state} ");
        // The new state is stored before the event, so listeners that read the entity see it.
        Entity.SpawnerState = state;
        EventBus<BoardEvents.SpawnerStateChanged>.Raise(new(isBought));
    }

    /// <inheritdoc cref="SetSpawnerState"/>
    public void SetChestState(ChestState state, bool isBought = false)
    {
        if (state == ChestState.CHARGED)
        {
            ShowAsOpenChest();
            // The finish time is cleared when the chest opens, and not again if it is already
            // open.
            if (Entity.ChestState != ChestState.CHARGED)
                Entity.ChargingFinishAtTick = -1;
        }
        else if (state == ChestState.CHARGING && Entity.ChestState != ChestState.CHARGING)
            StartCharging();

        // This assignment must stay below the branches, which compare the requested state with the
        // old one.
        Entity.ChestState = state;
        EventBus<BoardEvents.SpawnerStateChanged>.Raise(new(isBought));
    }

    public void StartCharging()
    {
        var milliseconds = Data.GetChargeTimeMs();
        // The finish time is absolute, so the wait goes on while the game is closed.
        Entity.ChargingFinishAtTick = DateUtils.GetCurrentMilliseconds() + milliseconds;
        LogManager.LogDebug($"Charging remaining time: {milliseconds / 1000} sec.");
    }

    /// <summary>The balance may forbid topping up a spawner that is not empty.</summary>
    private bool IsRechargeForbidden =>
        Data is BoardItemSpawnerData
        && Entity.SpawnerState != SpawnerState.NO_CAPACITY
        && CurrentGame.Balance.BalanceSpawnerConfig.PreventRecharge;

    /// <summary>Ends the wait now: for gems, a booster or an ad.</summary>
    /// <param name="isBought">With gems or a clip.</param>
    public void SkipCharging(bool isBought = false)
    {
        if (Data is BoardItemSpawnerData spawner)
        {
            var config = spawner.Config;
            // The capacity is set before the state, so listeners of the state event find the new
            // filling.
            Entity.CurrentCapacity = GetCapacityAfterSkip(config.SmallCapacity, config.BigCapacity, Entity.SkippedState);
            SetSpawnerState(Entity.SkippedState, isBought);
        }
        else if (Data is BoardItemChestSpawner)
            OpenChest(isBought);
    }

    /// <summary>
    /// Given 8 and 20, SMALL_CAPACITY returns 8, or 20 when the item set config makes spawners use
    /// the big capacity. A state other than the two fillings returns 0.
    /// </summary>
    public static int GetCapacityAfterSkip(int smallCapacity, int bigCapacity, SpawnerState skippedState) =>
        skippedState switch
        {
            SpawnerState.SMALL_CAPACITY when !ItemSetConfig.SpawnersUseBigCapacity => smallCapacity,
            SpawnerState.SMALL_CAPACITY or SpawnerState.BIG_CAPACITY => bigCapacity,
            _ => 0,
        };

    private void LogCapacity(float amount, string reason) =>
        LogManager.LogDebug($"Capacity changed. amount: {amount} new capacity: {Entity.CurrentCapacity} reason:{reason}");

    private void UpdateSpawnerState(BoardItemSpawnerData spawner, bool isRewarded = false)
    {
        var config = spawner.Config;
        var capacity = Entity.CurrentCapacity;
        // When spawners use the big capacity, reaching the small filling changes nothing, and an
        // empty spawner stays in NO_CAPACITY until it is full or rewarded.
        var reachedSmall = !ItemSetConfig.SpawnersUseBigCapacity && capacity >= config.SmallCapacity;
        if (capacity <= 0)
            HideSpawnerEnergy();
        // The cases are tested from top to bottom, so a reward that fills the spawner gives
        // BIG_CAPACITY. The last case keeps the old state: with fillings of 8 and 20, dropping
        // from 8 to 5 leaves SMALL_CAPACITY, and rising from 0 to 5 leaves NO_CAPACITY.
        var state =
            capacity <= 0 ? SpawnerState.NO_CAPACITY
            : capacity >= config.BigCapacity ? SpawnerState.BIG_CAPACITY
            : reachedSmall || isRewarded ? SpawnerState.SMALL_CAPACITY
            : Entity.SpawnerState;
        SetSpawnerState(state, isBought: isRewarded);
        if (capacity <= 0)
            EventBus<ReportEvents.SpawnerRanDry>.Raise(new(spawner));
        // The tutorial check looks for spawners in NO_CAPACITY, so this item's own state has to be
        // set by now.
        TryFinishChargerTutorial();
    }

    private void UpdateCharging()
    {
        var now = DateUtils.GetCurrentMilliseconds();
        // An overdue chest opens on the first pass after its finish time, including one that ran
        // out while the game was closed.
        if (Data is BoardItemChestSpawner && Entity.ChestState == ChestState.CHARGING && Entity.ChargingFinishAtTick <= now)
            OpenChest();
        if (Data is not BoardItemSpawnerData spawner)
            return;

        var auto = spawner as BoardItemAutoSpawner;
        // Leaving before any time is touched keeps the missed steps for a later pass.
        if (auto != null && (Board.AreAutoSpawnersBlocked || DraggableItem.CurrentDragStatus == DraggableItem.DragStatus.DRAGGING))
            return;
        var (full, step) = (spawner.Config.BigCapacity, spawner.GetRechargeIntervalMs());
        // A spawner that is not full needs a due time, or 0 would count as long overdue in the
        // loop below.
        if (Entity.NextRechargeAt == 0 && Entity.CurrentCapacity < full)
            Entity.NextRechargeAt = now + step;
        // The earlier of the two times wins: with a step due at 9000 and the wait ending at 7000,
        // the spawner is served at 7000.
        if (Entity.SpawnerState == SpawnerState.NO_CAPACITY)
            Entity.NextRechargeAt = Math.Min(Entity.NextRechargeAt, Entity.ChargingFinishAtTick);
        // The clock may have been set back.
        Entity.NextRechargeAt = Math.Min(Entity.NextRechargeAt, now + step);
        // What fell due while the player was elsewhere comes now, one by one as it would have come.
        while (Entity.NextRechargeAt <= now && Entity.CurrentCapacity < full && !IsRechargeForbidden)
        {
            var dueAt = Entity.NextRechargeAt;
            // TryAutoSpawn may replace this value, so it has to be advanced first. With a step of
            // 2000, a due time of 3000 and now at 8000, steps run for 3000, 5000 and 7000, and
            // 9000 remains as the next.
            Entity.NextRechargeAt += step;
            RechargeOneStep(spawner, dueAt);
            TryAutoSpawn(auto, dueAt);
        }
        // This serves items left over from before, for which no step needs to be due.
        TryAutoSpawn(auto, now);
        if (Entity.CurrentCapacity >= full)
        {
            UpdateSpawnerState(spawner);
            // NextRechargeAt is still set only in the pass that finds the spawner newly full, so a
            // full spawner is not saved again and again.
            if (Entity.NextRechargeAt != 0)
                Board.Save();
            Entity.NextRechargeAt = 0;
        }
    }

    /// <summary>Each step gives one item, and the end of a wait at least the small filling.</summary>
    private void RechargeOneStep(BoardItemSpawnerData spawner, long dueTimeMs)
    {
        var amount = 1f;
        // Both conditions are needed: a step that falls due during the wait adds a single item,
        // and the spawner stays in NO_CAPACITY.
        if (Entity.SpawnerState == SpawnerState.NO_CAPACITY && Entity.ChargingFinishAtTick <= dueTimeMs)
        {
            EventBus<ReportEvents.SpawnerRecharged>.Raise(new(spawner, "cooldown"));
            // Items gained during the wait are deducted. With a start capacity of 8 and 2 present,
            // 6 are added; with 8 or more present, the amount is still 1.
            amount = Math.Max(amount, spawner.GetStartCapacity(SpawnerState.SMALL_CAPACITY) - Entity.CurrentCapacity);
        }
        ChangeCurrentCapacity(amount, "spawner charge");
    }

    /// <summary>Lets an auto spawner fill its neighbours. Its next step is a whole one from then on.</summary>
    private void TryAutoSpawn(BoardItemAutoSpawner? spawner, long timeMs)
    {
        // The conditions run from left to right, and SpawnIntoNeighborCells does the work, so it
        // must come after the readiness check. With the alternative logic, items still spawn, but
        // the times below are left unchanged.
        if (
            spawner == null
            || !CanAutoSpawn(spawner)
            || !Board.SpawnIntoNeighborCells(this, spawner)
            || ItemSetConfig.AutoSpawnersUseAltLogic
        )
            return;
        Entity.NextRechargeAt = timeMs + spawner.GetRechargeIntervalMs();
        // If spawning has emptied the spawner, the wait counts from the step's own time. A step
        // due an hour ago thus starts a wait of which an hour has already passed.
        if (Entity.CurrentCapacity == 0)
            Entity.ChargingFinishAtTick = timeMs + spawner.GetChargeTimeMs();
    }

    /// <summary>
    /// With a small filling of 8, a spawner holding 3 is not ready, unless spawners use the big
    /// capacity and it has left NO_CAPACITY. Then it may go on until it is empty.
    /// </summary>
    private bool CanAutoSpawn(BoardItemAutoSpawner spawner) =>
        Entity.CurrentCapacity > 0
        && (
            (ItemSetConfig.SpawnersUseBigCapacity && Entity.SpawnerState != SpawnerState.NO_CAPACITY)
            || Entity.CurrentCapacity >= spawner.Config.SmallCapacity
        );

    private void OpenChest(bool isBought = false)
    {
        SetChestState(ChestState.CHARGED, isBought);
        Board.UpdateUnopenedChestMarks();
    }

    /// <summary>The first empty spawner is a lesson.</summary>
    private bool IsFirstWaitFree =>
        !Board.IsTutorialStepDone(TutorialStepId.EmptySpawner) && !Board.IsEventBoard && !Entity.IsSpecialTaskItem(Board.BoardData);

    /// <summary>The price falls in steps of <paramref name="priceStep"/> as the wait shortens, down to one such step.</summary>
    private int CalculateSkipPrice(int fullPrice, int priceStep)
    {
        var remaining = Entity.ChargingFinishAtTick - DateUtils.GetCurrentMilliseconds();
        // The share of the wait that is left runs from 1 to 0. The float cast keeps the fraction,
        // and the lower bound of 1 prevents division by zero.
        var share = Math.Clamp((float)remaining / Math.Max(1, ItemRuntimeData.FullChargeMs), 0, 1);
        var worn = (int)(fullPrice - share * fullPrice);
        // Whole steps are taken off. For a full price of 30 and a step of 8, half the wait left
        // gives worn 15, one step and a price of 22. At the end, three steps would leave 6, so the
        // price is held at 8.
        var steps = priceStep == 0 ? 0 : worn / priceStep;
        return Math.Max(fullPrice - priceStep * steps, priceStep);
    }

    private void FinishSpawnerTutorial()
    {
        if (Data is BoardItemTapSpawner && Board.IsTutorialStepActive(TutorialStepId.SecondSpawner))
            Board.FinishTutorialStep(TutorialStepId.SecondSpawner);
    }

    /// <summary>The charger's lesson ends when the last empty spawner has refilled by itself.</summary>
    private void TryFinishChargerTutorial()
    {
        // In the Charger step, an item that is still empty ends nothing. In the UseCharger step,
        // this item's state is left to the search below.
        var choosing = Board.IsTutorialStepActive(TutorialStepId.Charger) && Entity.SpawnerState != SpawnerState.NO_CAPACITY;
        if (!choosing && !Board.IsTutorialStepActive(TutorialStepId.UseCharger))
            return;
        if (
            Board.Items.Any(item =>
                item is { Data: BoardItemTapSpawner or BoardItemAutoSpawner, Entity.SpawnerState: SpawnerState.NO_CAPACITY }
            )
        )
            return;
        // The charger has no target any more, so UseCharger is marked as completed before the
        // active step is finished.
        if (choosing)
            Board.MarkTutorialStepCompleted(TutorialStepId.UseCharger);
        Board.FinishTutorialStep(ActiveTutorialStepId);
        if (!choosing)
            return;
        TutorialController.Instance.ClearLastStep();
        // The reset covers all items on the board, not just this one, and happens when the lesson
        // ended in the Charger step.
        foreach (var item in Board.Items)
            item.ResetDragStatus();
    }
}

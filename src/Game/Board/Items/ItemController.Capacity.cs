namespace RibbonRoom;

// How spawners and chests run dry and fill up again.
public partial class ItemController
{
    private static BalanceItemSetConfigModel ItemSetConfig => Live.Balance.BalanceItemSetConfig;

    public override void ChangeCurrentCapacity(float amount, string changeReason, bool saveBoard = false, bool isRewarded = false)
    {
        var spawnerData = (BoardItemSpawnerData)Data;
        var (before, full) = (Entity.CurrentCapacity, spawnerData.GetConfigAdaptor()!.GetBigCapacity());
        Entity.CurrentCapacity = Math.Clamp(before + amount, 0, full);
        if (before > 0 && Entity.CurrentCapacity == 0)
            Entity.CalculateNextChargingTime(spawnerData);
        // A full spawner was not recharging, and an empty one begins its wait.
        if (amount < 0 && (before >= full || Entity.CurrentCapacity == 0))
            Entity.NextRechargeAt = DateUtils.CurrentMillisecond() + ItemRuntimeData.UpdateStepMs;
        LogCapacity(amount, changeReason);
        ArrangeSpawnerState(spawnerData, isRewarded);
        if (saveBoard)
            Board.Save();
    }

    public override void AnnounceSpawnerState(bool isBought) => EventBus<BoardEvent.SpawnerStateChanged>.Raise(new(isBought));

    /// <summary>The balance may forbid topping up a spawner that is not empty.</summary>
    private bool IsRechargeForbidden =>
        Data is BoardItemSpawnerData
        && Entity.SpawnerState != SpawnerState.NO_CAPACITY
        && Live.Balance.BalanceSpawnerConfig.PreventRecharge;

    /// <summary>Ends the wait now: for gems, a booster or an ad.</summary>
    /// <param name="isBought">With gems or a clip.</param>
    public void SkipChargingState(bool isBought = false)
    {
        if (Data is BoardItemSpawnerData spawner)
        {
            var config = spawner.GetConfigAdaptor()!;
            Entity.CurrentCapacity = GetSkipCapacity(config.GetSmallCapacity(), config.GetBigCapacity(), Entity.SkippedState);
            Entity.SetSpawnerState(this, spawner, Entity.SkippedState, isBought);
        }
        else if (Data is BoardItemChestSpawner chest)
            OpenChest(chest, isBought);
    }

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
        var config = spawner.GetConfigAdaptor()!;
        var capacity = Entity.CurrentCapacity;
        var reachedSmall = !ItemSetConfig.SpawnersUseBigCapacity && capacity >= config.GetSmallCapacity();
        if (capacity <= 0)
            DestroyItemSpawnerEnergy();
        var state =
            capacity <= 0 ? SpawnerState.NO_CAPACITY
            : capacity >= config.GetBigCapacity() ? SpawnerState.BIG_CAPACITY
            : reachedSmall || isRewarded ? SpawnerState.SMALL_CAPACITY
            : Entity.SpawnerState;
        Entity.SetSpawnerState(this, spawner, state, isBought: isRewarded);
        if (capacity <= 0)
        {
            EventBus<ReportEvent.SpawnerOutOfEnergy>.Raise(new(spawner));
            if (spawner is not BoardItemAutoSpawner)
                TeachEmptySpawner();
        }
        TryFinishChargerLesson();
    }

    private void UpdateSpawners()
    {
        var now = DateUtils.CurrentMillisecond();
        if (Data is BoardItemChestSpawner chest && Entity.ChestState == ChestState.CHARGING)
            UpdateChest(chest, now);
        if (Data is not BoardItemSpawnerData spawner)
            return;

        var auto = spawner as BoardItemAutoSpawner;
        if (auto != null && (Board.IsAutoSpawnerWaiting || Movable.MoveStatus == Movable.Status.DRAGGING))
            return;
        var full = spawner.GetConfigAdaptor()!.GetBigCapacity();
        if (Entity.NextRechargeAt == 0 && Entity.CurrentCapacity < full)
            Entity.NextRechargeAt = now + ItemRuntimeData.UpdateStepMs;
        if (Entity.SpawnerState == SpawnerState.NO_CAPACITY)
            Entity.NextRechargeAt = Math.Min(Entity.NextRechargeAt, Entity.ChargingFinishAtTick);
        // The clock may have been set back.
        Entity.NextRechargeAt = Math.Min(Entity.NextRechargeAt, now + ItemRuntimeData.UpdateStepMs);
        // What fell due while the player was elsewhere comes now, one by one as it would have come.
        while (Entity.NextRechargeAt <= now && Entity.CurrentCapacity < full && !IsRechargeForbidden)
        {
            var dueAt = Entity.NextRechargeAt;
            Entity.NextRechargeAt += ItemRuntimeData.UpdateStepMs;
            Recharge(spawner, dueAt);
            Produce(auto, dueAt);
        }
        Produce(auto, now);
        if (Entity.CurrentCapacity >= full)
        {
            ArrangeSpawnerState(spawner);
            if (Entity.NextRechargeAt != 0)
                Board.Save();
            Entity.NextRechargeAt = 0;
        }
        if (Entity.SpawnerState == SpawnerState.NO_CAPACITY)
            ArrangeSkipPrice(spawner, Entity.ChargingFinishAtTick - now);
    }

    /// <summary>Each step gives one item, and the end of a wait at least the small filling.</summary>
    private void Recharge(BoardItemSpawnerData spawner, long dueAt)
    {
        var amount = 1f;
        if (Entity.SpawnerState == SpawnerState.NO_CAPACITY && Entity.ChargingFinishAtTick <= dueAt)
        {
            EventBus<ReportEvent.SpawnerRecharge>.Raise(new(spawner, "cooldown"));
            amount = Math.Max(amount, spawner.GetStartCapacity(SpawnerState.SMALL_CAPACITY) - Entity.CurrentCapacity);
        }
        ChangeCurrentCapacity(amount, "spawner charge", saveBoard: true);
    }

    /// <summary>Lets an auto spawner fill its neighbours. Its next step is a whole one from then on.</summary>
    private void Produce(BoardItemAutoSpawner? spawner, long at)
    {
        if (spawner == null || !IsReadyToProduce(spawner) || !Board.SpawnAround(this, spawner) || ItemSetConfig.AutoSpawnersUseAltLogic)
            return;
        Entity.NextRechargeAt = at + ItemRuntimeData.UpdateStepMs;
        if (Entity.CurrentCapacity == 0)
            Entity.ChargingFinishAtTick = at + ItemRuntimeData.TimeRequiredToExitNoCapacity;
    }

    private bool IsReadyToProduce(BoardItemAutoSpawner spawner) =>
        Entity.CurrentCapacity > 0
        && (
            (ItemSetConfig.SpawnersUseBigCapacity && Entity.SpawnerState != SpawnerState.NO_CAPACITY)
            || Entity.CurrentCapacity >= spawner.GetConfigAdaptor().GetSmallCapacity()
        );

    private void ArrangeSkipPrice(BoardItemSpawnerData spawner, long remaining)
    {
        var config = spawner.GetConfigAdaptor()!;
        var free = !Board.IsStepDone(TutorialIndex.EmptySpawner) && !Board.IsEventBoard && !Entity.IsSpecialTaskItem(Board.BoardData);
        ItemRuntimeData.SkipPrice = free ? 0 : SkipPriceFor(remaining, config.GetGemSkipAmount(), config.GetGemDecreaseCount());
    }

    private void UpdateChest(BoardItemChestSpawner chest, long now)
    {
        var remaining = Entity.ChargingFinishAtTick - now;
        if (remaining <= 0)
            OpenChest(chest);
        else if (ItemRuntimeData.TimeRequiredToExitNoCapacity != 0)
        {
            var config = ChestSettings.Of(chest);
            ItemRuntimeData.SkipPrice = SkipPriceFor(remaining, config.GemSkipAmount, config.GemDecreaseCount);
        }
    }

    private void OpenChest(BoardItemChestSpawner chest, bool isBought = false)
    {
        Entity.SetChestState(this, ChestState.CHARGED, chest, isBought);
        EventBus<BoardEvent.ChestCharged>.Raise(new());
        Board.MarkWaitingChests();
    }

    /// <summary>The price falls in steps of <paramref name="decrease"/> as the wait shortens, down to one such step.</summary>
    private int SkipPriceFor(long remaining, int fullPrice, int decrease)
    {
        var share = Math.Min(1, (float)remaining / ItemRuntimeData.TimeRequiredToExitNoCapacity);
        var worn = (int)(fullPrice - share * fullPrice);
        var steps = decrease == 0 ? 0 : worn / decrease;
        return Math.Max(fullPrice - decrease * steps, decrease);
    }

    private void TeachEmptySpawner()
    {
        if (!Entity.IsSpecialTaskItem(Board.BoardData))
            Board.BeginStep(TutorialIndex.EmptySpawner, Entity.BoardIndex, Node);
    }

    private void FinishSpawnLesson()
    {
        if (Data is BoardItemDefaultSpawner && Board.IsStepActive(TutorialIndex.SecondSpawner))
            Board.FinishStep(TutorialIndex.SecondSpawner);
    }

    /// <summary>The charger's lesson ends when the last empty spawner has refilled by itself.</summary>
    private void TryFinishChargerLesson()
    {
        var choosing = Board.IsStepActive(TutorialIndex.Charger) && Entity.SpawnerState != SpawnerState.NO_CAPACITY;
        if (!choosing && !Board.IsStepActive(TutorialIndex.UseCharger))
            return;
        if (
            Board.Items.Any(item =>
                item is { Data: BoardItemDefaultSpawner or BoardItemAutoSpawner, Entity.SpawnerState: SpawnerState.NO_CAPACITY }
            )
        )
            return;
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

namespace RibbonRoom;

// Calculates and spends the cost of a spawn.
public partial class ItemController
{
    private UserEntity User => Board.PlayerSave.User;
    private float SpawnerCapacityUsedPerSpawn =>
        Board.Session.EnergyMultiplierHandler.GetSpawnerCapacityUsedPerSpawn(Entity.SetID, Board.IsEventBoard);

    /// <summary>Spends capacity and energy. Returns false and spends nothing if the spawn is not possible.</summary>
    private bool TryPayForSpawn(int energyCost)
    {
        if (Data is ChestBoardItem && Entity.ChestState != ChestState.CHARGED)
        {
            ShowWarning(BoardWarningType.LOCKED);
            return false;
        }
        if (Data is RechargingSpawnerBoardItem && Entity.SpawnerState == SpawnerState.NO_CAPACITY)
            return false;
        if (energyCost > 0 && !Wallet.CanAfford(CollectableType.Energy, energyCost, Board.EventEntity))
            return false;

        SpendCapacityForSpawn();
        if (Data is PerishableSpawnerBoardItem { ChargeSetID: not 0 } machine)
            ProgressBarView?.SetMaxAndCurrentProgress(machine.Config.ChargedCapacity, (int)Entity.CurrentCapacity);
        if (energyCost > 0)
            SpendEnergy(energyCost);
        return true;
    }

    private void SpendCapacityForSpawn()
    {
        var canBePaidByEvent = Data is RechargingSpawnerBoardItem or PerishableSpawnerBoardItem;
        if (canBePaidByEvent && IsNextSpawnEventCurrency())
            return;
        if (Data is RechargingSpawnerBoardItem)
            ChangeSpawnerCapacity(-SpawnerCapacityUsedPerSpawn, "spawn");
        else
            SpendCapacityWithoutStartingRecharge();
    }

    /// <summary>Returns true if a tap on this spawner would give an item.</summary>
    public bool CanSpawnNow(bool isFree = false)
    {
        if (Board.Grid.IsFull() || Entity.IsInJellyOrBubbleOrBox())
            return false;
        if (Data is RechargingSpawnerBoardItem && Entity.SpawnerState == SpawnerState.NO_CAPACITY)
            return false;
        return isFree || !IsEnergyTooLow(1);
    }

    public bool NeedsEnergyToSpawn()
    {
        if (Board.Tutorial.ActiveStep is { HasFreeSpawns: true } || IsNextSpawnEventCurrency())
            return false;
        return Data switch
        {
            PerishableSpawnerBoardItem perishable => perishable.Config.UsesEnergy,
            TapSpawnerBoardItem spawner => spawner.Config.UsesEnergy,
            ChestBoardItem chest => chest.Config.UsesEnergy,
            TaskSupportChestBoardItem => true,
            _ => false,
        };
    }

    /// <summary>Returns true if the spawner is about to give the currency of an event. Such a spawn is free.</summary>
    private bool IsNextSpawnEventCurrency()
    {
        var setID = ItemChainManager.GetSetIdInFirstChainVersion(Entity.SetID);
        return Board
            .Session.Features.GetHandlers<IEventWithSpawnedCurrency>()
            .Any(handler => handler.AreTapsOnSpawnerCounted(setID) && handler.IsCurrencyReadyToSpawn());
    }

    private bool IsEnergyTooLow(int energyCost) =>
        NeedsEnergyToSpawn() && !Wallet.CanAfford(CollectableType.Energy, energyCost, Board.EventEntity);

    private void SpendCapacityWithoutStartingRecharge()
    {
        Entity.CurrentCapacity = Math.Max(0, Entity.CurrentCapacity - SpawnerCapacityUsedPerSpawn);
        LogCapacityChange(-SpawnerCapacityUsedPerSpawn, " spawn");
    }

    private void SpendEnergy(int energyCost)
    {
        StartRefillTimerBeforeSpendingFromFullEnergy();
        Wallet.TrySpend(CollectableType.Energy, energyCost, AnalyticsEvents.AnalyticsReasonPrefix.Spawner.Text, Board.EventEntity);
    }

    private void StartRefillTimerBeforeSpendingFromFullEnergy()
    {
        var nextEnergyAt = DateUtils.GetCurrentUnixMilliseconds() + GameRoot.Instance.EnergyRefill.IntervalMs;
        var eventRun = Board.EventEntity;
        if (eventRun is { UseDefaultEnergy: false })
        {
            if (eventRun.SpecialEnergy >= Board.BoardData.GetMaxEnergy())
                eventRun.NextEnergyUpdatesAt = nextEnergyAt;
        }
        else if (User.Energy >= CurrentGame.MainBoardData.GetMaxEnergy())
            User.NextEnergyUpdatesAt = nextEnergyAt;
    }
}

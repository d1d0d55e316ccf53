namespace RibbonRoom;

// Calculates and spends the cost of a spawn.
public partial class ItemController
{
    private UserEntity User => Board.BoardEntity.User;
    private float CapacityPerSpawn => Board.EnergyMultiplierHandler.GetCapacityCost(Entity.SetID, Board.IsEventBoard);

    /// <summary>Spends capacity and energy. Returns false and spends nothing if the spawn is not possible.</summary>
    private bool TrySpendForSpawn(int energy)
    {
        if (Data is BoardItemChestSpawner && Entity.ChestState != ChestState.CHARGED)
        {
            ShowWarning(WarningType.LOCKED);
            return false;
        }
        if (Data is BoardItemSpawnerData && Entity.SpawnerState == SpawnerState.NO_CAPACITY)
            return false;
        if (energy > 0 && !Wallet.CanAfford(CollectableType.Energy, energy, Board.EventEntity))
            return false;

        SpendCapacityForSpawn();
        if (Data is BoardItemPerishableSpawner { ChargeSetID: not 0 } machine)
            ProgressBarView?.SetMaxAndCurrentAmount(machine.Config.ChargedCapacity, (int)Entity.CurrentCapacity);
        if (energy > 0)
            SpendEnergy(energy);
        return true;
    }

    private void SpendCapacityForSpawn()
    {
        var canBePaidByEvent = Data is BoardItemSpawnerData or BoardItemPerishableSpawner;
        if (canBePaidByEvent && IsNextSpawnPaidByEvent())
            return;
        if (Data is BoardItemSpawnerData)
            ChangeCurrentCapacity(-CapacityPerSpawn, "spawn");
        else
            SubtractCapacityPerSpawn();
    }

    /// <summary>Returns true if a tap on this spawner would give an item.</summary>
    public bool CanSpawnNow(bool isFree = false)
    {
        if (Board.IsFull() || Entity.IsInJellyBubbleOrBox())
            return false;
        if (Data is BoardItemSpawnerData && Entity.SpawnerState == SpawnerState.NO_CAPACITY)
            return false;
        return isFree || !IsEnergyTooLow(1);
    }

    public bool UsesEnergy()
    {
        if (Board.IsTutorialStepActive(SpawnerStep.StepsWithFreeSpawning) || IsNextSpawnPaidByEvent())
            return false;
        return Data switch
        {
            BoardItemPerishableSpawner perishable => perishable.Config.UsesEnergy,
            BoardItemTapSpawner spawner => spawner.Config.UsesEnergy,
            BoardItemChestSpawner chest => chest.Config.UsesEnergy,
            _ => Data is BoardItemTaskSupportChest,
        };
    }

    /// <summary>
    /// Returns true if an event covers the cost of the next spawn, because the spawner is about to drop the event's currency.
    /// </summary>
    private bool IsNextSpawnPaidByEvent()
    {
        var setID = ItemChainManager.GetDefaultSetIDFromArchivedID(Entity.SetID);
        return Board
            .Features.GetHandlers<ISpawnedCurrencyHandler>()
            .Any(handler => handler.IsSpawnerEligible(setID) && handler.IsCurrencyReadyForSpawn());
    }

    private bool IsEnergyTooLow(int cost) => UsesEnergy() && !Wallet.CanAfford(CollectableType.Energy, cost, Board.EventEntity);

    private void SubtractCapacityPerSpawn()
    {
        Entity.CurrentCapacity = Math.Max(0, Entity.CurrentCapacity - CapacityPerSpawn);
        LogCapacityChange(-CapacityPerSpawn, " spawn");
    }

    private void SpendEnergy(int cost)
    {
        StartEnergyRefillIfEnergyIsFull();
        Wallet.TrySpend(CollectableType.Energy, cost, ReportEvents.ReasonPrefix.Spawner.Value, Board.EventEntity);
    }

    private void StartEnergyRefillIfEnergyIsFull()
    {
        var nextEnergyAt = DateUtils.GetCurrentUnixMilliseconds() + MasterController.Instance.EnergyRefillIntervalMs;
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

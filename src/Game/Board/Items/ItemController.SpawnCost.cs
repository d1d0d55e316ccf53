namespace RibbonRoom;

// Calculates and spends the cost of a spawn.
public partial class ItemController
{
    private UserEntity User => Board.BoardEntity.User;
    private float CapacityPerSpawn => Board.EnergyMultiplierHandler.GetCapacityCostOfSpawn(Entity.SetID, Board.IsEventBoard);

    /// <summary>Spends capacity and energy. Returns false and spends nothing if the spawn is not possible.</summary>
    private bool TryPayForSpawn(int energy)
    {
        if (Data is ChestBoardItem && Entity.ChestState != ChestState.CHARGED)
        {
            ShowWarning(WarningType.LOCKED);
            return false;
        }
        if (Data is RechargingSpawnerBoardItem && Entity.SpawnerState == SpawnerState.NO_CAPACITY)
            return false;
        if (energy > 0 && !Wallet.CanAfford(CollectableType.Energy, energy, Board.EventEntity))
            return false;

        SpendCapacityForSpawn();
        if (Data is PerishableSpawnerBoardItem { ChargeSetID: not 0 } machine)
            ProgressBarView?.SetMaxAndCurrentAmount(machine.Config.ChargedCapacity, (int)Entity.CurrentCapacity);
        if (energy > 0)
            SpendEnergy(energy);
        return true;
    }

    private void SpendCapacityForSpawn()
    {
        var canBePaidByEvent = Data is RechargingSpawnerBoardItem or PerishableSpawnerBoardItem;
        if (canBePaidByEvent && IsNextSpawnPaidByEvent())
            return;
        if (Data is RechargingSpawnerBoardItem)
            ChangeCurrentCapacity(-CapacityPerSpawn, "spawn");
        else
            SubtractSpawnCapacity();
    }

    /// <summary>Returns true if a tap on this spawner would give an item.</summary>
    public bool CanSpawnNow(bool isFree = false)
    {
        if (Board.IsFull() || Entity.IsInJellyBubbleOrBox())
            return false;
        if (Data is RechargingSpawnerBoardItem && Entity.SpawnerState == SpawnerState.NO_CAPACITY)
            return false;
        return isFree || !IsEnergyTooLow(1);
    }

    public bool NeedsEnergyToSpawn()
    {
        if (Board.IsTutorialStepActive(SpawnerTutorialStep.StepsWithoutEnergyCost) || IsNextSpawnPaidByEvent())
            return false;
        return Data switch
        {
            PerishableSpawnerBoardItem perishable => perishable.Config.UsesEnergy,
            TapSpawnerBoardItem spawner => spawner.Config.UsesEnergy,
            ChestBoardItem chest => chest.Config.UsesEnergy,
            _ => Data is TaskSupportChestBoardItem,
        };
    }

    /// <summary>
    /// Returns true if an event covers the cost of the next spawn, because the spawner is about to drop the event's currency.
    /// </summary>
    private bool IsNextSpawnPaidByEvent()
    {
        var setID = ItemChainManager.GetFirstGenerationSetId(Entity.SetID);
        return Board
            .Features.GetHandlers<IEventWithSpawnedCurrency>()
            .Any(handler => handler.IsSpawnerCounted(setID) && handler.IsCurrencyReadyForSpawn());
    }

    private bool IsEnergyTooLow(int cost) => NeedsEnergyToSpawn() && !Wallet.CanAfford(CollectableType.Energy, cost, Board.EventEntity);

    private void SubtractSpawnCapacity()
    {
        Entity.CurrentCapacity = Math.Max(0, Entity.CurrentCapacity - CapacityPerSpawn);
        LogCapacityChange(-CapacityPerSpawn, " spawn");
    }

    private void SpendEnergy(int cost)
    {
        StartEnergyRefillIfEnergyIsFull();
        Wallet.TrySpend(CollectableType.Energy, cost, AnalyticsEvents.ReportReasonPrefix.Spawner.Value, Board.EventEntity);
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

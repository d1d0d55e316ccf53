namespace RibbonRoom;

// What a spawn costs.
public partial class ItemController
{
    private UserEntity User => Board.BoardEntity.User;
    private float CapacityPerSpawn => Board.EnergyMultiplierHandler.GetCapacityReduceAmount(Entity.SetID, Board.IsEventBoard);

    /// <summary>Takes capacity and energy, or refuses and takes nothing.</summary>
    private bool TryPay(int energy)
    {
        if (Data is BoardItemChestSpawner && Entity.ChestState != ChestState.CHARGED)
        {
            ThrowWarning(WarningType.LOCKED);
            return false;
        }
        if (Data is BoardItemSpawnerData && Entity.SpawnerState == SpawnerState.NO_CAPACITY)
            return false;
        if (energy > 0 && !Wallet.Holds(CollectableType.Energy, energy, Board.EventEntity))
            return false;

        switch (Data)
        {
            case BoardItemSpawnerData or BoardItemPerishableSpawner when IsPaidByEvent():
                break;
            case BoardItemSpawnerData:
                ChangeCurrentCapacity(-CapacityPerSpawn, "spawn");
                break;
            default:
                UseUpCapacity();
                break;
        }
        if (Data is BoardItemPerishableSpawner { ChargeSetID: not 0 } machine)
            ItemControllerProgressBar?.InitProgressBar(machine.Config.ChargedCapacity, (int)Entity.CurrentCapacity);
        if (energy > 0)
            PayEnergy(energy);
        return true;
    }

    /// <summary>Whether a tap on this spawner would give an item.</summary>
    public bool CanSpawnNow(bool isFree = false) =>
        !Board.IsFull()
        && !Entity.IsInactiveItem()
        && (Data is not BoardItemSpawnerData || Entity.SpawnerState != SpawnerState.NO_CAPACITY)
        && (isFree || !IsEnergyShort(1));

    public bool UsesEnergy() =>
        !Board.IsStepActive(SpawnerStep.FreeSteps)
        && !IsPaidByEvent()
        && Data switch
        {
            BoardItemPerishableSpawner perishable => perishable.Config.UsesEnergy,
            BoardItemDefaultSpawner spawner => spawner.Config.UsesEnergy,
            BoardItemChestSpawner chest => chest.Config.UsesEnergy,
            _ => Data is BoardItemTaskSupportChest,
        };

    /// <summary>A running event pays this spawner's next spawn, with something of its own.</summary>
    private bool IsPaidByEvent()
    {
        var setID = ItemChainManager.GetDefaultSetIDFromArchivedID(Entity.SetID);
        return Board
            .Features.GetHandlers<ISpawnerEnergyConsumeHandler>()
            .Any(handler => handler.Counts(setID) && handler.IsCurrencyReadyForSpawn());
    }

    private bool IsEnergyShort(int cost) => UsesEnergy() && !Wallet.Holds(CollectableType.Energy, cost, Board.EventEntity);

    private void UseUpCapacity()
    {
        Entity.CurrentCapacity = Math.Max(0, Entity.CurrentCapacity - CapacityPerSpawn);
        LogCapacity(-CapacityPerSpawn, " spawn");
    }

    /// <summary>Leaving full energy starts the regeneration timer.</summary>
    private void PayEnergy(int cost)
    {
        var nextGain = DateUtils.CurrentMillisecond() + MasterController.Instance.CurrentBoardUpdateStepMs;
        if (Board.EventEntity is { UseDefaultEnergy: false } turn)
        {
            if (turn.SpecialEnergy >= Board.BoardData.GetMaxUserEnergy())
                turn.NextEnergyUpdatesAt = nextGain;
        }
        else if (User.Energy >= CurrentGame.MainBoard.GetMaxUserEnergy())
            User.NextEnergyUpdatesAt = nextGain;
        Wallet.Spend(CollectableType.Energy, cost, ReportEvent.TriggerPrefix.Spawner.Value, Board.EventEntity);
    }
}

namespace VevazAzovaz.Board;

// What a spawn costs. Each ProcessSpawn either refuses and changes nothing, or takes capacity and energy.
public partial class ItemController
{
    private UserEntity User => Board.BoardEntity.User;
    private bool HasOwnEnergy => Board.EventEntity is { UseDefaultEnergy: false };
    private float CapacityPerSpawn => Board.EnergyMultiplierHandler.GetCapacityReduceAmount(Entity.SetID, Board.IsEventBoard);

    public bool ProcessSpawn(BoardItemSpawnerData boardItemSpawnerData, int energyConsumeAmount)
    {
        if (IsEnergyShort(energyConsumeAmount, HasOwnEnergy) || Entity.SpawnerState == SpawnerState.NO_CAPACITY)
            return false;

        // A full spawner was not recharging: its first step comes a whole step after this spawn.
        if (Entity.CurrentCapacity >= boardItemSpawnerData.GetConfigAdaptor()!.GetBigCapacity() * (1 - 1e-6f))
            ScheduleRechargeStep();
        if (!IsPaidByEvent())
            ChangeCurrentCapacity(boardItemSpawnerData, -CapacityPerSpawn, false, false, "spawn", false);
        PayEnergy(energyConsumeAmount, HasOwnEnergy, false);
        return true;
    }

    public bool ProcessSpawn(BoardItemPerishableSpawner boardItemPerishableSpawner, int energyConsumeAmount)
    {
        if (IsEnergyShort(energyConsumeAmount, HasOwnEnergy))
            return false;
        if (!IsPaidByEvent())
            UseUpCapacity();
        if (boardItemPerishableSpawner.ChargeSetID != 0)
            ItemControllerProgressBar?.InitProgressBar(DezovRules.CapacityOf(boardItemPerishableSpawner), (int)Entity.CurrentCapacity);
        PayEnergy(energyConsumeAmount, HasOwnEnergy, true);
        return true;
    }

    public bool ProcessSpawn(BoardItemChestSpawner boardItemChestSpawner, int energyConsumeAmount)
    {
        var isShort = IsEnergyShort(energyConsumeAmount, Board.EventEntity != null);
        if (Entity.ChestState != ChestState.CHARGED)
        {
            ThrowWarning(WarningType.LOCKED);
            return false;
        }
        if (isShort)
            return false;
        UseUpCapacity();
        PayEnergy(energyConsumeAmount, Board.EventEntity != null, false);
        return true;
    }

    private bool ProcessSupportChestSpawn(int energyConsumeAmount)
    {
        if (IsEnergyShort(energyConsumeAmount, Board.EventEntity != null))
            return false;
        UseUpCapacity();
        PayEnergy(energyConsumeAmount, Board.EventEntity != null, false);
        return true;
    }

    /// <summary>Whether a tap on this spawner would give an item.</summary>
    public bool CanSpawnNow(bool isFree = false) =>
        !Board.IsCellUnAvailable()
        && (Data is not BoardItemSpawnerData || Entity.SpawnerState != SpawnerState.NO_CAPACITY)
        && (isFree || !IsEnergyShort(Board.EnergyMultiplierHandler.GetEnergyConsumeAmount(Entity.SetID, Board.IsEventBoard), HasOwnEnergy));

    public bool UsesEnergy() =>
        ItemRuntimeData.SpawnerUsedEnergy =
            !Board.IsStepActive(SpawnerStep.FreeSteps)
            && RecurringEventUseEnergy()
            && Data switch
            {
                BoardItemPerishableSpawner perishable => perishable.IsUseEnergySprite(),
                BoardItemDefaultSpawner spawner => spawner.IsUseEnergySprite(),
                BoardItemChestSpawner chest => ChestSettings.Of(chest).UsesEnergy,
                _ => Data is BoardItemTaskSupportChest,
            };

    /// <summary>False while a running event pays this spawner's next spawn, with something of its own.</summary>
    public bool RecurringEventUseEnergy() => !IsPaidByEvent();

    private bool IsPaidByEvent()
    {
        var setID = ItemChainManager.GetDefaultSetIDFromArchivedID(Entity.SetID);
        return Board
            .Features.GetHandlers<ISpawnerEnergyConsumeHandler>()
            .Any(handler => handler.Counts(setID) && handler.IsCurrencyReadyForSpawn());
    }

    /// <summary>Unlimited energy helps only where the player's own store is asked.</summary>
    private bool IsEnergyShort(int cost, bool askEvent) =>
        UsesEnergy()
        && (askEvent ? Board.EventEntity!.GetSpecialEnergy() < cost : !User.UnlimitedEnergyEntity.Active && User.Energy < cost);

    private void UseUpCapacity()
    {
        Entity.CurrentCapacity = Math.Max(0, Entity.CurrentCapacity - CapacityPerSpawn);
        LogCapacity(-CapacityPerSpawn, " spawn");
    }

    /// <summary>Leaving full energy starts the regeneration timer.</summary>
    private void PayEnergy(int cost, bool throughEvent, bool saveBoard)
    {
        if (!ItemRuntimeData.SpawnerUsedEnergy)
            return;
        var full = (HasOwnEnergy ? Board.BoardData : Live.MainBoard).GetMaxUserEnergy();
        var nextGain = DateUtils.CurrentMillisecond() + MasterController.Instance.CurrentBoardUpdateStepMs;
        if (throughEvent && Board.EventEntity is { UseDefaultEnergy: false } boardEvent)
        {
            if (boardEvent.GetSpecialEnergy() >= full)
                boardEvent.NextEnergyUpdatesAt = nextGain;
            boardEvent.ChangeEnergy(-cost, true, saveBoard);
            return;
        }
        if (User.Energy >= full)
            User.NextEnergyUpdatesAt = nextGain;
        User.ChangeEnergy(-cost, true, saveBoard);
    }
}

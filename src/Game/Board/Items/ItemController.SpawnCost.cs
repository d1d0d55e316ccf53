namespace RibbonRoom.Board;

// What a spawn costs. Each ProcessSpawn either refuses and changes nothing, or takes capacity and energy.
public partial class ItemController
{
    private UserEntity User => Board.BoardEntity.User;
    private float CapacityPerSpawn => Board.EnergyMultiplierHandler.GetCapacityReduceAmount(Entity.SetID, Board.IsEventBoard);

    public bool ProcessSpawn(BoardItemSpawnerData boardItemSpawnerData, int energyConsumeAmount)
    {
        if (IsEnergyShort(energyConsumeAmount) || Entity.SpawnerState == SpawnerState.NO_CAPACITY)
            return false;

        if (!IsPaidByEvent())
            ChangeCurrentCapacity(-CapacityPerSpawn, "spawn");
        PayEnergy(energyConsumeAmount);
        return true;
    }

    public bool ProcessSpawn(BoardItemPerishableSpawner boardItemPerishableSpawner, int energyConsumeAmount)
    {
        if (IsEnergyShort(energyConsumeAmount))
            return false;
        if (!IsPaidByEvent())
            UseUpCapacity();
        if (boardItemPerishableSpawner.ChargeSetID != 0)
            ItemControllerProgressBar?.InitProgressBar(MergeRules.CapacityOf(boardItemPerishableSpawner), (int)Entity.CurrentCapacity);
        PayEnergy(energyConsumeAmount);
        return true;
    }

    public bool ProcessSpawn(BoardItemChestSpawner boardItemChestSpawner, int energyConsumeAmount)
    {
        var isShort = IsEnergyShort(energyConsumeAmount);
        if (Entity.ChestState != ChestState.CHARGED)
        {
            ThrowWarning(WarningType.LOCKED);
            return false;
        }
        if (isShort)
            return false;
        UseUpCapacity();
        PayEnergy(energyConsumeAmount);
        return true;
    }

    private bool ProcessSupportChestSpawn(int energyConsumeAmount)
    {
        if (IsEnergyShort(energyConsumeAmount))
            return false;
        UseUpCapacity();
        PayEnergy(energyConsumeAmount);
        return true;
    }

    /// <summary>Whether a tap on this spawner would give an item.</summary>
    public bool CanSpawnNow(bool isFree = false) =>
        !Board.IsCellUnAvailable()
        && !Entity.IsInactiveItem()
        && (Data is not BoardItemSpawnerData || Entity.SpawnerState != SpawnerState.NO_CAPACITY)
        && (isFree || !IsEnergyShort(1));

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

    private bool IsEnergyShort(int cost) => UsesEnergy() && !Purse.Holds(CollectableType.Energy, cost, Board.EventEntity);

    private void UseUpCapacity()
    {
        Entity.CurrentCapacity = Math.Max(0, Entity.CurrentCapacity - CapacityPerSpawn);
        LogCapacity(-CapacityPerSpawn, " spawn");
    }

    /// <summary>Leaving full energy starts the regeneration timer.</summary>
    private void PayEnergy(int cost)
    {
        if (!ItemRuntimeData.SpawnerUsedEnergy)
            return;
        var nextGain = DateUtils.CurrentMillisecond() + MasterController.Instance.CurrentBoardUpdateStepMs;
        if (Board.EventEntity is { UseDefaultEnergy: false } turn)
        {
            if (turn.SpecialEnergy >= Board.BoardData.GetMaxUserEnergy())
                turn.NextEnergyUpdatesAt = nextGain;
        }
        else if (User.Energy >= Live.MainBoard.GetMaxUserEnergy())
            User.NextEnergyUpdatesAt = nextGain;
        Purse.Spend(CollectableType.Energy, cost, ReportEvent.TriggerPrefix.Spawner.Value, Board.EventEntity);
    }
}

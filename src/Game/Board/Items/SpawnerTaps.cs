namespace RibbonRoom;

/// <summary>What happens when the player taps a spawner or a machine. <see cref="TapCost"/> has the price.</summary>
public sealed class SpawnerTaps(
    ItemController item,
    BoardSession session,
    BoardGrid grid,
    BoardTutorial tutorial,
    BoardScreenParts screenParts,
    ItemSpawner itemSpawner
)
{
    private ItemEntity Entity => item.Entity;
    private BoardItemData Data => item.Data;

    private TapCost Cost => new(Entity, Data, item.Board, session.Features, tutorial.ActiveStep is { HasFreeSpawns: true });

    /// <summary>Spawns an item, or shows why the spawner or machine cannot be used now.</summary>
    public void UseSpawnerOrMachine()
    {
        var freeCells = grid.GetFreeCoordinatesNearestFirst(Entity.BoardIndex);
        var isBoardFull = freeCells.Count == 0;
        switch (Data)
        {
            case ChargeableBoardItem when tutorial.ActiveStep == null:
                ShowNeedsChargeWarning();
                break;
            case AutoSpawnerBoardItem when isBoardFull || !session.BoardData.ItemSetsConfig.UseVariantItemDictionary:
                break;
            case RechargingSpawnerBoardItem when Entity.SpawnerState == SpawnerState.NO_CAPACITY:
                item.ShowWarning(BoardWarningType.RECHARGING);
                break;
            case RechargingSpawnerBoardItem or ChestBoardItem or PerishableSpawnerBoardItem or TaskSupportChestBoardItem when !isBoardFull:
                SpawnItemOnTap(freeCells[0]);
                break;
            case ChestBoardItem when isBoardFull && Entity.ChestState == ChestState.WAITING:
                screenParts.SelectedItemInfoController?.StartUnlockingChest(item.Board);
                break;
            case RechargingSpawnerBoardItem or ChestBoardItem or PerishableSpawnerBoardItem when isBoardFull:
                tutorial.FinishSpawnerTutorial(Data);
                item.ShowWarning(BoardWarningType.BOARD_FULL);
                break;
        }
    }

    private void SpawnItemOnTap(Coordinate targetCoordinate)
    {
        var usesEnergy = NeedsEnergyToSpawn();
        if (usesEnergy)
            CurrentGame.EnergyMultiplier.LowerMultiplierIfUnaffordable(Entity.SetID, session.IsEventBoard);
        var fullCost = Cost.FullEnergy;
        var paidCost = usesEnergy ? fullCost : 0;
        Action? showSpawn = null;
        var isPaid = CurrentGame.ChangeSaveOrRestore(() =>
        {
            if (!TryPayForSpawn(paidCost))
                return false;
            showSpawn = itemSpawner.SpawnItemInSave(item, targetCoordinate, paidCost);
            return true;
        });
        if (!isPaid)
        {
            tutorial.FinishSpawnerTutorial(Data);
            if (IsEnergyTooLow(paidCost))
                OutOfEnergyBannerPopup.Open();
            return;
        }

        // The spawn may destroy this spawner, so everything that is needed after it is read now.
        var tapBeforeSpawn = new SpawnerTap(usesEnergy, fullCost, Entity.ToItemInfo(), Entity.BoardIndex);
        showSpawn!();
        if (!session.IsEventBoard)
            session.Features.NotifyOfSpawnerTap(tapBeforeSpawn);
    }

    private void ShowNeedsChargeWarning()
    {
        var options = WarningText.Options.Default;
        options.FitsSizeToText = true;
        item.Board.WarningTextPresenter.ShowWithOptions(
            item.Node.WorldPosition,
            Localizer.Instance.GetDragWarningText(Entity.SetID),
            options
        );
    }

    /// <summary>Spends capacity and energy. Returns false and spends nothing if the spawn is not possible.</summary>
    private bool TryPayForSpawn(int energyCost)
    {
        if (Data is ChestBoardItem && Entity.ChestState != ChestState.CHARGED)
        {
            item.ShowWarning(BoardWarningType.LOCKED);
            return false;
        }
        if (Data is RechargingSpawnerBoardItem && Entity.SpawnerState == SpawnerState.NO_CAPACITY)
            return false;
        var cost = Cost;
        if (!cost.CanAfford(energyCost))
            return false;

        if (cost.Capacity is { } capacity)
            SpendCapacity(capacity);
        if (Data is PerishableSpawnerBoardItem { ChargeSetID: not 0 } machine)
            item.Parts.Find<ItemProgressBarView>()?.SetMaxAndCurrentProgress(machine.Config.ChargedCapacity, (int)Entity.CurrentCapacity);
        if (energyCost > 0)
            cost.SpendEnergy(energyCost, CurrentGame.EnergyRefill.IntervalMs);
        return true;
    }

    private void SpendCapacity(float capacity)
    {
        if (Data is RechargingSpawnerBoardItem)
        {
            item.Charging.ChangeSpawnerCapacity(-capacity, "spawn");
            return;
        }
        Entity.CurrentCapacity = Math.Max(0, Entity.CurrentCapacity - capacity);
        item.Charging.LogCapacityChange(-capacity, " spawn");
    }

    /// <summary>Returns true if a tap on this spawner would give an item.</summary>
    public bool CanSpawnNow(bool isFree = false)
    {
        if (grid.IsFull() || Entity.IsInJellyOrBubbleOrBox())
            return false;
        if (Data is RechargingSpawnerBoardItem && Entity.SpawnerState == SpawnerState.NO_CAPACITY)
            return false;
        return isFree || !IsEnergyTooLow(1);
    }

    public bool NeedsEnergyToSpawn() => Cost.NeedsEnergy;

    private bool IsEnergyTooLow(int energyCost) => Cost is { NeedsEnergy: true } cost && !cost.CanAfford(energyCost);
}

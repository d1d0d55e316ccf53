/*
 * Refusals come before any spending, so a failed payment leaves capacity and energy as they were.
 * TapCost is built anew from the current state at each use, and TryPayForSpawn keeps one copy for
 * both the check and the payment. CanSpawnNow answers beforehand without spending.
 */
namespace RibbonRoom;

// Calculates and spends the cost of a spawn.
public partial class ItemController
{
    private UserEntity User => Board.PlayerSave.User;

    private TapCost TapCost => new(Entity, Data, Board, Board.Session.Features, Board.Tutorial.ActiveStep is { HasFreeSpawns: true });

    /// <summary>Spends capacity and energy. Returns false and spends nothing if the spawn is not possible.</summary>
    private bool TryPayForSpawn(int energyCost)
    {
        // Only a locked chest shows a warning here; an empty spawner is refused silently.
        if (Data is ChestBoardItem && Entity.ChestState != ChestState.CHARGED)
        {
            ShowWarning(BoardWarningType.LOCKED);
            return false;
        }
        if (Data is RechargingSpawnerBoardItem && Entity.SpawnerState == SpawnerState.NO_CAPACITY)
            return false;
        var cost = TapCost;
        if (!cost.CanAfford(energyCost))
            return false;

        // A cost without capacity skips this step.
        if (cost.Capacity is { } capacity)
            SpendCapacity(capacity);
        // Comes after the spending, so that the bar shows what is left.
        if (Data is PerishableSpawnerBoardItem { ChargeSetID: not 0 } machine)
            ProgressBarView?.SetMaxAndCurrentProgress(machine.Config.ChargedCapacity, (int)Entity.CurrentCapacity);
        if (energyCost > 0)
            cost.SpendEnergy(energyCost, GameRoot.Instance.EnergyRefill.IntervalMs);
        return true;
    }

    /// <summary>
    /// Recharging spawners leave the change to Charging. For others the result stops at zero: 1
    /// minus a cost of 2 leaves 0.
    /// </summary>
    private void SpendCapacity(float capacity)
    {
        if (Data is RechargingSpawnerBoardItem)
        {
            Charging.ChangeSpawnerCapacity(-capacity, "spawn");
            return;
        }
        Entity.CurrentCapacity = Math.Max(0, Entity.CurrentCapacity - capacity);
        Charging.LogCapacityChange(-capacity, " spawn");
    }

    /// <summary>Returns true if a tap on this spawner would give an item.</summary>
    public bool CanSpawnNow(bool isFree = false)
    {
        // A full board or a covered item refuses even a free spawn.
        if (Board.Grid.IsFull() || Entity.IsInJellyOrBubbleOrBox())
            return false;
        if (Data is RechargingSpawnerBoardItem && Entity.SpawnerState == SpawnerState.NO_CAPACITY)
            return false;
        // A free spawn skips only the energy check, which otherwise asks for 1 energy.
        return isFree || !IsEnergyTooLow(1);
    }

    public bool NeedsEnergyToSpawn() => TapCost.NeedsEnergy;

    /// <summary>
    /// False whenever the tap needs no energy, whatever the player has.
    /// </summary>
    private bool IsEnergyTooLow(int energyCost) => TapCost is { NeedsEnergy: true } cost && !cost.CanAfford(energyCost);
}

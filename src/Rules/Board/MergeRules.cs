namespace RibbonRoom;

/// <summary>What happens if one item is dropped on another.</summary>
public enum MergeOutcome
{
    Refused,
    Merge,
    Charge,
    AlreadyFull,
}

/// <summary>Decides whether items can merge. <see cref="SavedBoardMerger"/> merges them.</summary>
public static class MergeRules
{
    private const float CapacityRoundingTolerance = 1e-6f;

    /// <summary>An item on any board, with the definition of its kind.</summary>
    public readonly record struct MergePartner(BoardItemData Data, ItemEntityBase Entity);

    /// <summary>
    /// Returns what happens if the dragged item is dropped on the target. The caller must check that the merged item exists.
    /// </summary>
    public static MergeOutcome GetMergeOutcome(MergePartner dragged, MergePartner target)
    {
        if (dragged.Entity.IsInJellyOrBubbleOrBox() || target.Entity.IsInBubbleOrBox())
            return MergeOutcome.Refused;
        if (IsChargeForMachine(dragged.Data, target.Data))
            return GetMachineChargingOutcome(dragged, target);
        return AreMergeable(dragged, target) ? MergeOutcome.Merge : MergeOutcome.Refused;
    }

    public static bool IsChargeForMachine(BoardItemData item, BoardItemData machine) =>
        item is MachineChargeBoardItem && GetSetIdOfChargeItems(machine) == item.SetID;

    /// <summary>Returns how many items of level 1 must be merged to get an item of this level.</summary>
    public static int CountLevelOneItems(int itemLevel) => itemLevel < 1 ? 0 : 1 << (itemLevel - 1);

    /// <summary>Returns the set id of the items that charge this machine, or 0 if the item is not a machine.</summary>
    public static int GetSetIdOfChargeItems(BoardItemData machineData) =>
        machineData switch
        {
            ChargeableBoardItem chargeable => chargeable.ChargeSetID,
            PerishableSpawnerBoardItem perishable => perishable.ChargeSetID,
            _ => 0,
        };

    public static int GetMachineChargeOfItem(BoardItemData item) =>
        item is MachineChargeBoardItem charge ? charge.Config.ChargedCapacity : 0;

    private static MergeOutcome GetMachineChargingOutcome(MergePartner charge, MergePartner machine)
    {
        if (machine.Data is PerishableSpawnerBoardItem workingMachine)
        {
            var isFull = machine.Entity.CurrentCapacity >= workingMachine.Config.ChargedCapacity * (1 - CapacityRoundingTolerance);
            return isFull ? MergeOutcome.AlreadyFull : MergeOutcome.Charge;
        }

        // With the last charge that the machine needs, the two items merge into the working machine.
        var chargeAfterDrop = ((ItemEntity)machine.Entity).ChargeAmount + GetMachineChargeOfItem(charge.Data);
        var completesMachine = chargeAfterDrop >= ((ChargeableBoardItem)machine.Data).ChargeCountToCovertPerishable;
        return completesMachine ? MergeOutcome.Merge : MergeOutcome.Charge;
    }

    private static bool AreMergeable(MergePartner dragged, MergePartner target) =>
        target.Data switch
        {
            MachineBoardItem machine => target.Entity is ItemEntity entity && machine.IsItemWanted(entity, dragged.Entity),
            ChargeableBoardItem => false,
            _ => dragged.Entity.HasSameLevelAndSet(target.Entity) && dragged.Data.IsMergeable(dragged.Entity, target.Entity),
        };
}

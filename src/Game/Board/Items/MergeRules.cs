/*
 * Decides what dropping one item on another does, without changing either. GetMergeOutcome first
 * refuses items whose state forbids merging, then asks GetMergeOrChargeOutcome, which treats
 * charge items for a machine separately from normal merges. A result of Merge stands only if the
 * board knows the item that would come out.
 */
namespace RibbonRoom;

/// <summary>What happens if one item is dropped on another.</summary>
public enum MergeOutcome
{
    Refused,
    Merge,
    Charge,
    /// <summary>
    /// Kept apart from Refused so that the caller can tell a full machine from an unsuitable item.
    /// </summary>
    AlreadyFull,
}

/// <summary>Decides whether items can merge.</summary>
public static class MergeRules
{
    /// <summary>
    /// A relative tolerance: it grows with the capacity it is multiplied by.
    /// </summary>
    private const float CapacityRoundingTolerance = 1e-6f;

    public static MergeOutcome GetMergeOutcome(ItemControllerBase dragged, ItemControllerBase target)
    {
        if (dragged == target || !dragged.IsOnBoard || !target.IsOnBoard)
            return MergeOutcome.Refused;
        // The two checks differ on purpose: an item in jelly cannot be dragged onto another, but
        // it can be the target of a merge.
        if (dragged.Entity.IsInJellyOrBubbleOrBox() || target.Entity.IsInBubbleOrBox())
            return MergeOutcome.Refused;
        if (dragged.IsMergingPrevented() || target.IsMergingPrevented())
            return MergeOutcome.Refused;

        var outcome = GetMergeOrChargeOutcome(dragged, target);
        // Refuses a merge without a resulting item, such as one the board has no data for. This
        // also covers the last charge of a machine, which is returned as Merge, but not a plain
        // Charge.
        var isMergedItemMissing = outcome == MergeOutcome.Merge && dragged.Board.GetMergedItemData(target) == null;
        return isMergedItemMissing ? MergeOutcome.Refused : outcome;
    }

    private static MergeOutcome GetMergeOrChargeOutcome(ItemControllerBase dragged, ItemControllerBase target)
    {
        // The dropped item's set must be the one that the target is charged with. A charge item
        // that does not match can still merge with an equal item through AreMergeable.
        if (dragged is ItemController { Data: MachineChargeBoardItem } charge && GetSetIdOfChargeItems(target.Data) == charge.Data.SetID)
            return GetMachineChargingOutcome(charge, target);
        return AreMergeable(dragged, target) ? MergeOutcome.Merge : MergeOutcome.Refused;
    }

    private static MergeOutcome GetMachineChargingOutcome(ItemController chargeItem, ItemControllerBase target)
    {
        // During this tutorial step charge items cannot be put into machines, while merging them
        // with each other is not stopped here.
        if (chargeItem.Board.IsTutorialStepActive(TutorialStepId.MergeTokens))
            return MergeOutcome.Refused;
        if (target.Data is PerishableSpawnerBoardItem machine)
        {
            // The capacity is fractional and can end just below the limit through rounding. With a
            // limit of 10 the machine counts as full from about 9.99999, so it does not take
            // another item for a tiny remainder.
            var isFull = target.Entity.CurrentCapacity >= machine.Config.ChargedCapacity * (1 - CapacityRoundingTolerance);
            return isFull ? MergeOutcome.AlreadyFull : MergeOutcome.Charge;
        }

        // With the last charge that the machine needs, the two items merge into the working machine.
        var chargeAfterDrop = ((ItemController)target).Entity.ChargeAmount + GetMachineChargeFromItem(chargeItem);
        var unfinishedMachine = (ChargeableBoardItem)target.Data;
        var completesMachine = chargeAfterDrop >= unfinishedMachine.ChargeCountToCovertPerishable;
        return completesMachine ? MergeOutcome.Merge : MergeOutcome.Charge;
    }

    /// <summary>Returns the set id of the items that charge this machine, or 0 if the item is not a machine.</summary>
    public static int GetSetIdOfChargeItems(BoardItemData machineData) =>
        machineData switch
        {
            ChargeableBoardItem chargeable => chargeable.ChargeSetID,
            PerishableSpawnerBoardItem perishable => perishable.ChargeSetID,
            _ => 0,
        };

    /// <summary>
    /// An item that is not a charge item adds 0.
    /// </summary>
    public static int GetMachineChargeFromItem(ItemController item) =>
        item.Data is MachineChargeBoardItem charge ? charge.Config.ChargedCapacity : 0;

    /// <summary>
    /// The target decides the rule. A machine accepts the item it wants, whatever its level and
    /// set; an unfinished machine accepts nothing here, since it is completed through charging;
    /// other targets need an item of the same level and set that also allows the merge.
    /// </summary>
    private static bool AreMergeable(ItemControllerBase dragged, ItemControllerBase target) =>
        target.Data switch
        {
            MachineBoardItem => target is ItemController asker
                && dragged is ItemController offered
                && asker.IsMachineThatWantsItem(offered.Entity),
            ChargeableBoardItem => false,
            _ => dragged.Entity.HasSameLevelAndSet(target.Entity) && dragged.Data.IsMergeable(dragged.Entity, target.Entity),
        };
}

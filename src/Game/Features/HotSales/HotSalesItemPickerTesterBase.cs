/*
 * Offers a set of empty hooks for following the choice of sale items step by step. A subclass
 * overrides those it wants to record, and an instance of this class itself ignores all calls. The
 * digit in a name is the step and the letter its kind: R for a removed candidate, E for an
 * exception, S for success. The hooks return nothing, so they cannot hand a decision back.
 */
namespace RibbonRoom;

/// <summary>What the picker tells of its decisions. For players nobody listens; a listener changes nothing.</summary>
public class HotSalesItemPickerTesterBase
{
    public virtual void Start() { }

    public virtual void StartForSlot(HotSalesSlotConfig slot) { }

    /// <summary>
    /// The task may be null, so an override has to cope with a missing one.
    /// </summary>
    public virtual void Remove_1R1_AddRemoveCompletedBoardTaskItem(BoardTaskItem? task) { }

    public virtual void Remove_1R2_AddRemoveDoneableBoardTaskItem(BoardTaskItem? task) { }

    public virtual void Exception_1E1_NoBoardTaskAvailable() { }

    public virtual void Exception_1E2_MaxIntegerStartTask() { }

    /// <summary>
    /// The caller's own list is passed, so an override should only read it.
    /// </summary>
    public virtual void Success_1S_BoardTaskListFound(List<BoardTaskItem> tasks) { }

    /// <summary>An earlier slot helps with the very item.</summary>
    public virtual void Remove_2R1_ItemIsAlreadySelected(ItemInfo item) { }

    /// <summary>Earlier slots help with enough items of its set.</summary>
    public virtual void Remove_2R2_ItemIsAlreadySelected(ItemInfo item) { }

    public virtual void Remove_2R3_ItemIsNotInValueList(ItemInfo item) { }

    public virtual void Remove_2R4_ItemSetIsNotInCatalogue(ItemInfo item) { }

    public virtual void Success_2S_ItemValueListFound(List<ItemInfo> items, HotSalesRankService ranks) { }

    public virtual void Exception_3E1_NoEligibleItemOnValueListWithRandom(ItemInfo random) { }

    public virtual void Exception_3E2_NoAvailableSetForRandomOnValueList() { }

    public virtual void Success_3S_ItemFoundOnValueList(ItemInfo item) { }

    public virtual void Remove_4R1_ItemIsNotInCatalogue(ItemInfo item) { }

    /// <summary>
    /// Ends in the same words as the hooks for 2R1 and 2R2; only the code tells the steps apart, so
    /// check it when overriding.
    /// </summary>
    public virtual void Remove_4R2_ItemIsAlreadySelected(ItemInfo item) { }

    public virtual void Remove_4R3_ItemIsLocked(ItemInfo item) { }

    public virtual void Remove_4R4_ItemIsNotRewarded(ItemInfo item) { }

    public virtual void Remove_4R5_ItemIsNotInRangeOrDoesntExits(ItemInfo item) { }

    public virtual void Exception_4E1_NoEligibleItem(int targetLowLevel, int targetHighLevel) { }

    public virtual void Success_4S_CatalogueSearch(List<HotSalesProduct> catalogue, int targetLowLevel, int targetHighLevel) { }

    public virtual void Success_5S_Randomizer(List<HotSalesProduct> catalogue, int randomizer) { }

    public virtual void Success_6S_FinishSlot(ItemInfo result) { }

    public virtual void Success_7S_Summary(List<HotSalesSlot> slots) { }
}

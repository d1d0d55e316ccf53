namespace RibbonRoom;

/// <summary>
/// The items that the player already has. They reduce the price of a new task, but each item can be used only once. Retired items, which
/// newer items have replaced, are not included.
/// </summary>
internal sealed class OwnedItemPool(List<ItemInfo> heldItems)
{
    private readonly List<ItemInfo> _unusedItems = [.. heldItems];

    public List<ItemInfo> ItemsUsedForTask { get; } = [];

    public bool TryUseItem(ItemInfo wantedItem)
    {
        bool isHeld = _unusedItems.Contains(wantedItem);
        if (isHeld)
            MoveToUsedItems(wantedItem);
        return isHeld;
    }

    /// <summary>
    /// Uses the player's items of a set, the highest level first, to reduce the energy that a task needs. Returns the energy that is still
    /// needed.
    /// </summary>
    /// <param name="neededEnergy">The energy needed without the player's items.</param>
    /// <param name="itemSetId">The id of the item set in the current version of its item chain.</param>
    /// <param name="maxItemLevel">Items above this level are not used.</param>
    /// <param name="levelOneItemsPerTap">
    /// The average number of items of level 1 that one tap on their spawner gives. A tap counts as one energy.
    /// </param>
    /// <param name="canUseMoreThanNeeded">True if an item can be used while any energy is needed, even if the item is worth more.</param>
    public float UseItemsAndGetEnergyStillNeeded(
        float neededEnergy,
        int itemSetId,
        int maxItemLevel,
        float levelOneItemsPerTap,
        bool canUseMoreThanNeeded = false
    )
    {
        if (levelOneItemsPerTap <= 0)
            return neededEnergy;
        float coveredEnergy = 0;
        var candidates = _unusedItems.FindAll(item => item.Level <= maxItemLevel && item.SetID == itemSetId);
        foreach (var item in candidates.OrderByDescending(item => item.Level))
        {
            float itemEnergy = MergeCostCalculator.CalculateTapsForItem(levelOneItemsPerTap, item.Level);
            bool isNeedCovered = coveredEnergy >= neededEnergy;
            bool wouldExceedNeed = coveredEnergy + itemEnergy > neededEnergy;
            bool mustKeepItem = canUseMoreThanNeeded ? isNeedCovered : wouldExceedNeed;
            if (mustKeepItem)
                continue;
            coveredEnergy += itemEnergy;
            MoveToUsedItems(item);
        }
        return Math.Max(0, neededEnergy - coveredEnergy);
    }

    private void MoveToUsedItems(ItemInfo item)
    {
        _unusedItems.Remove(item);
        ItemsUsedForTask.Add(item);
    }
}

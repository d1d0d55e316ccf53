namespace RibbonRoom;

/// <summary>The items that may lower one price. Each counts once; those of a retired generation, which no new order takes, never do.</summary>
internal sealed class HeldItemPool(List<ItemInfo> heldItems)
{
    private readonly List<ItemInfo> _unusedItems = [.. heldItems];

    public List<ItemInfo> UsedItems { get; } = [];

    public bool TryUseItem(ItemInfo wanted)
    {
        bool isHeld = _unusedItems.Contains(wanted);
        if (isHeld)
            MarkAsUsed(wanted);
        return isHeld;
    }

    /// <summary>Counts a set's items towards a need, the highest first, and returns the energy that is still needed.</summary>
    /// <param name="neededEnergy">The need.</param>
    /// <param name="setId">An active id.</param>
    /// <param name="highestLevel">Higher items are left alone.</param>
    /// <param name="levelOneItemsPerTap">The lowest items of the set that one energy brings.</param>
    /// <param name="canExceedNeed">An item counts while anything is missing, even if it is worth more than that.</param>
    public float ReduceNeededEnergy(float neededEnergy, int setId, int highestLevel, float levelOneItemsPerTap, bool canExceedNeed = false)
    {
        if (levelOneItemsPerTap <= 0)
            return neededEnergy;
        float coveredEnergy = 0;
        var candidates = _unusedItems.FindAll(item => item.Level <= highestLevel && item.SetID == setId);
        foreach (var item in candidates.OrderByDescending(item => item.Level))
        {
            float itemEnergy = MergeCalculator.CalculateTapsForItem(levelOneItemsPerTap, item.Level);
            bool isTooMuch = canExceedNeed ? coveredEnergy >= neededEnergy : coveredEnergy + itemEnergy > neededEnergy;
            if (isTooMuch)
                continue;
            coveredEnergy += itemEnergy;
            MarkAsUsed(item);
        }
        return Math.Max(0, neededEnergy - coveredEnergy);
    }

    private void MarkAsUsed(ItemInfo item)
    {
        _unusedItems.Remove(item);
        UsedItems.Add(item);
    }
}

namespace RibbonRoom;

/// <summary>The items that may lower one price. Each counts once; those of a retired generation, which no new order takes, never do.</summary>
internal sealed class HeldItemPool(List<ItemInfo> heldItems)
{
    private readonly List<ItemInfo> _left = [.. heldItems];

    public List<ItemInfo> Used { get; } = [];

    public bool TryTake(ItemInfo wanted)
    {
        bool isHeld = _left.Contains(wanted);
        if (isHeld)
            Use(wanted);
        return isHeld;
    }

    /// <summary>Counts a set's items towards a need, the highest first, and returns the energy that is still needed.</summary>
    /// <param name="energy">The need.</param>
    /// <param name="setId">An active id.</param>
    /// <param name="highestLevel">Higher items are left alone.</param>
    /// <param name="yield">The lowest items of the set that one energy brings.</param>
    /// <param name="mayOvershoot">An item counts while anything is missing, even if it is worth more than that.</param>
    public float Cover(float energy, int setId, int highestLevel, float yield, bool mayOvershoot = false)
    {
        if (yield <= 0)
            return energy;
        float covered = 0;
        var candidates = _left.FindAll(item => item.Level <= highestLevel && item.SetID == setId);
        foreach (var item in candidates.OrderByDescending(item => item.Level))
        {
            float worth = GemIndexCalculator.CalculateNominalItemEnergy(yield, item.Level);
            if (mayOvershoot ? covered >= energy : covered + worth > energy)
                continue;
            covered += worth;
            Use(item);
        }
        return Math.Max(0, energy - covered);
    }

    private void Use(ItemInfo item)
    {
        _left.Remove(item);
        Used.Add(item);
    }
}

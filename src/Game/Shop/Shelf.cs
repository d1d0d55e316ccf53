using static VevazAzovaz.Shop.PurchaseResult;

namespace VevazAzovaz.Shop;

/// <summary>One thing in limited stock.</summary>
public interface IShelfSlot
{
    SupplyPriceType SlotType { get; }
    int GemCost { get; }
    bool HasCount();
}

/// <summary>Sells slots that are free, or cost a clip or gems; <see cref="Shelf"/> does the selling.</summary>
public interface IShelfHandler<in TSlot>
    where TSlot : IShelfSlot
{
    /// <summary>What reports call it.</summary>
    string Trigger { get; }

    /// <summary>Hands over what has been paid, and takes it out of the stock.</summary>
    void GainReward(TSlot slot);
}

/// <summary>How a slot is bought. A refused request changes nothing.</summary>
public static class Shelf
{
    public static FreeResult TryPurchaseWithFree<TSlot>(this IShelfHandler<TSlot> shelf, TSlot slot)
        where TSlot : IShelfSlot
    {
        if (!slot.HasCount())
            return FreeResult.FailOutOfStock;
        shelf.GainReward(slot);
        return FreeResult.Success;
    }

    public static GemResult TryPurchaseWithGem<TSlot>(this IShelfHandler<TSlot> shelf, TSlot slot)
        where TSlot : IShelfSlot
    {
        if (!slot.HasCount())
            return GemResult.FailOutOfStock;
        if (!Purse.Spend(CollectableType.Gem, slot.GemCost, shelf.Trigger))
            return GemResult.FailNotEnoughGem;
        shelf.GainReward(slot);
        return GemResult.Success;
    }

    public static RewardedResult TryPurchaseWithRewarded<TSlot>(this IShelfHandler<TSlot> shelf, TSlot slot)
        where TSlot : IShelfSlot => slot.HasCount() ? RewardedHandler.TryShowAd(shelf.Trigger) : RewardedResult.FailOutOfStock;
}

using static RibbonRoom.PurchaseResult;

namespace RibbonRoom;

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

    /// <summary>A press on the price: what is free or can be paid comes at once, the prize of a clip after the clip.</summary>
    /// <param name="shelf">Where it is sold.</param>
    /// <param name="slot">What was pressed.</param>
    /// <param name="button">A clip that can't be had says so there.</param>
    /// <param name="gained">Runs once the player has it.</param>
    /// <param name="lacksGems">Runs in place of that if she can't pay.</param>
    public static void Buy<TSlot>(this IShelfHandler<TSlot> shelf, TSlot slot, Node button, Action gained, Action lacksGems)
        where TSlot : IShelfSlot
    {
        switch (slot.SlotType)
        {
            case SupplyPriceType.Free:
                if (shelf.TryPurchaseWithFree(slot) == FreeResult.Success)
                    gained();
                break;
            case SupplyPriceType.Rewarded:
                RewardedHandler.Follow(button, shelf.TryPurchaseWithRewarded(slot), () =>
                {
                    shelf.GainReward(slot);
                    gained();
                });
                break;
            default:
                var result = shelf.TryPurchaseWithGem(slot);
                if (result == GemResult.Success)
                    gained();
                else if (result == GemResult.FailNotEnoughGem)
                    lacksGems();
                break;
        }
    }
}

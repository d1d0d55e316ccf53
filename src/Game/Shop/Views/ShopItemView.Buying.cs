using static VevazAzovaz.Shop.PurchaseResult;

namespace VevazAzovaz.Shop;

/// <summary>Sells slots that are free, or cost a clip or gems.</summary>
public interface IShelfHandler<in TSlot>
{
    FreeResult TryPurchaseWithFree(TSlot slot);

    GemResult TryPurchaseWithGem(TSlot slot);

    RewardedResult TryPurchaseWithRewarded(TSlot slot);

    void PurchaseWithRewarded(TSlot slot);
}

public abstract partial class ShopItemView
{
    protected void Buy<TSlot>(IShelfHandler<TSlot> shelf, TSlot slot, SupplyPriceType price, ShopUIControllerV2 shop, Action gained)
    {
        switch (price)
        {
            case SupplyPriceType.Free:
                if (shelf.TryPurchaseWithFree(slot) == FreeResult.Success)
                    gained();
                break;
            case SupplyPriceType.Rewarded:
                RewardedHandler.Follow(Node, shelf.TryPurchaseWithRewarded(slot), () =>
                {
                    shelf.PurchaseWithRewarded(slot);
                    gained();
                });
                break;
            default:
                var result = shelf.TryPurchaseWithGem(slot);
                if (result == GemResult.Success)
                    gained();
                else if (result == GemResult.FailNotEnoughGem)
                    shop.OnFailNotEnoughGem(Node);
                break;
        }
    }
}

/*
 * Carries out the purchase of one shelf slot according to its price type. The shelf decides
 * whether the purchase succeeds, and the gained callback runs after success, so subclasses put
 * their follow-up there and not after the call to Buy.
 */
using static VevazAzovaz.Shop.PurchaseResult;

namespace VevazAzovaz.Shop;

public abstract partial class ShopItemView
{
    protected void Buy<TSlot>(IShelfHandler<TSlot> shelf, TSlot slot, ShopUIControllerV2 shop, Action gained)
        where TSlot : IShelfSlot
    {
        switch (slot.SlotType)
        {
            case SupplyPriceType.Free:
                if (shelf.TryPurchaseWithFree(slot) == FreeResult.Success)
                    gained();
                break;
            case SupplyPriceType.Rewarded:
                // The reward is handed over inside the callback given to Follow, and before
                // gained, which may therefore build on it.
                RewardedHandler.Follow(Node, shelf.TryPurchaseWithRewarded(slot), () =>
                {
                    shelf.GainReward(slot);
                    gained();
                });
                break;
            // Types other than Free and Rewarded are paid in gems. A lack of gems leads the player
            // to the gem packs; other failures leave the card as it is.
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

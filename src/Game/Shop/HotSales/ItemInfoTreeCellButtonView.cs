/*
 * Sells the slot's item from its tree cell, as a rewarded purchase or for gems, and announces the
 * gain. Initialize must run before Clicked, as it binds the slot. SuccessGain calls it again so
 * that the price tag shows the stock after the purchase.
 */
using static VevazAzovaz.Shop.HotSalesHandler;
using static VevazAzovaz.Shop.PurchaseResult;

namespace VevazAzovaz.Shop;

/// <summary>Sells an item that is on sale from its cell in the item tree.</summary>
public sealed class ItemInfoTreeCellButtonView : Component
{
    public PriceTag Price = null!;

    private HotSalesSlot _slot = null!;

    private static HotSalesHandler Handler => Live.Features!.GetHotSalesHandler()!;

    public void Initialize(HotSalesSlot slot)
    {
        _slot = slot;
        Price.Show(slot.IsRewarded() ? SupplyPriceType.Rewarded : SupplyPriceType.Gem, slot.GemCost, slot.HasCount());
    }

    public void Clicked()
    {
        if (!_slot.HasCount())
            ShopHandler.Warn(Node, "key_out_of_stock");
        else if (_slot.IsRewarded())
        {
            // Follow receives the result of the attempt, while the purchase itself and the gain
            // wait in the callback.
            RewardedHandler.Follow(Node, Handler.TryPurchaseWithRewarded(_slot, PurchaseLocation.ItemTree), () =>
            {
                Handler.PurchaseWithRewarded(_slot, PurchaseLocation.ItemTree);
                SuccessGain();
            });
        }
        else if (Handler.TryPurchaseWithGem(_slot, PurchaseLocation.ItemTree) == GemResult.Success)
            SuccessGain();
        else
        {
            PopupManager.DismissLatestPopupPreventAutoPopup();
            EventBus<PurchaseEvent.InsufficientGemOpenShopPopup>.Raise(
                new(null, false, _slot.GemCost, SpendTrigger(PurchaseLocation.ItemTree))
            );
        }
    }

    private void SuccessGain()
    {
        Initialize(_slot);
        // If no board item is found for the slot, the show is left out but the reward area is
        // still told to update.
        if (Live.MainBoard.GetBoardItemDataFallback(_slot.ItemInfo) is { } item)
            RewardsShowAreaRaiser.RaiseHotSalesItemTree(item);
        EventBusRaiser.RewardAreaUIUpdate();
    }
}

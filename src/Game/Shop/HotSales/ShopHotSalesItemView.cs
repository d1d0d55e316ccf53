/*
 * Draws one slot as a card and sells its item from the shop. Refresh reads everything from Slot,
 * so calling it again is enough to show a changed stock. A click leads to a rewarded purchase,
 * completed in a callback, or to an immediate one for gems.
 */
using static VevazAzovaz.Shop.HotSalesHandler;
using static VevazAzovaz.Shop.PurchaseResult;

namespace VevazAzovaz.Shop;

/// <summary>The card of one item on sale.</summary>
public sealed class ShopHotSalesItemView : ShelfCard<HotSalesSlot, HotSalesHandler>
{
    public override void Refresh() =>
        Show(
            new GameItemReward { SetIDLevel = StringUtils.ParseItemInfoSetIDAndLevel(Slot.ItemInfo), Quantity = 1 },
            Slot.IsRewarded() ? SupplyPriceType.Rewarded : SupplyPriceType.Gem,
            Slot.GemCost,
            Slot.RemainingCount
        );

    protected override void OnInfoClicked() => ShopHandler.ShowItemInfo(Slot.ItemInfo);

    protected override void OnClicked()
    {
        if (Slot.IsRewarded())
        {
            RewardedHandler.Follow(Node, Handler.TryPurchaseWithRewarded(Slot, PurchaseLocation.Shop), () =>
            {
                Handler.PurchaseWithRewarded(Slot, PurchaseLocation.Shop);
                SuccessGain();
            });
            return;
        }

        var result = Handler.TryPurchaseWithGem(Slot, PurchaseLocation.Shop);
        if (result == GemResult.Success)
            SuccessGain();
        // A lack of gems is the only failure followed up here; the others end the click without
        // further action.
        if (result != GemResult.FailNotEnoughGem)
            return;
        // The trigger is raised first, so that it is already set when the shop deals with the
        // missing gems.
        EventBus<ShopEvents.SetShopTrigger>.Raise(new(ShopTrigger));
        Shop.OnFailNotEnoughGem(Node);
    }

    private void SuccessGain()
    {
        if (Live.MainBoard.GetBoardItemDataFallback(Slot.ItemInfo) is { } item)
            RewardsShowAreaRaiser.Raise(item);
        ShowWonItems();
    }
}

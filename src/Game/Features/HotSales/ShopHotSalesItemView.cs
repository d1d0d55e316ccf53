/*
 * Shows one sale slot as a shop card and passes a click to the sale handler, together with one
 * callback for a completed purchase and one for too few gems.
 */
using static RibbonRoom.HotSalesHandler;

namespace RibbonRoom;

/// <summary>The card of one item on sale.</summary>
public sealed class ShopHotSalesItemView : ShelfCard<HotSalesSlot, HotSalesHandler>
{
    public override void Refresh() => Show(Prize.Item(Slot.ItemInfo, 1), Slot.SlotType, Slot.GemCost, Slot.RemainingCount);

    protected override void OnInfoClicked() => ShopHandler.ShowItemInfo(Slot.ItemInfo);

    protected override void OnClicked() => Handler.At(PurchaseLocation.Shop).Buy(Slot, Node, SuccessGain, LackGems);

    protected override void LackGems()
    {
        PopupManager.GetActivePopup<ShopPopup>()?.SetOrigin(ShopTrigger);
        base.LackGems();
    }

    private void SuccessGain()
    {
        // The reward display needs the board's data for exactly this item; without it only
        // ShowWonItems runs.
        if (Live.MainBoard.GetExactItemData(Slot.ItemInfo) is { } item)
            RewardsShowAreaRaiser.Raise(item);
        ShowWonItems();
    }
}

/*
 * Offers one sale slot for purchase in an item tree cell: Initialize must run before a click,
 * since Clicked reads the stored slot and hands it SuccessGain and OpenShop as the two outcomes.
 */
namespace RibbonRoom;

/// <summary>Sells an item that is on sale from its cell in the item tree.</summary>
public sealed class ItemInfoTreeCellButtonView : Component
{
    public PriceTag Price = null!;

    private HotSalesSlot _slot = null!;

    public void Initialize(HotSalesSlot slot)
    {
        _slot = slot;
        Price.Show(slot);
    }

    public void Clicked()
    {
        if (!_slot.HasCount())
            ShopHandler.Warn(Node, "key_out_of_stock");
        else
            _slot.Buy(Node, SuccessGain, OpenShop);
    }

    private void OpenShop()
    {
        PopupManager.Close<ItemTreePopup>();
        EventBus<PurchaseEvent.InsufficientGemOpenShopPopup>.Raise(new(_slot.GemCost, _slot.Trigger));
    }

    private void SuccessGain()
    {
        // Shows the same slot again, because its price tag was drawn before the purchase.
        Initialize(_slot);
        RewardsShowAreaRaiser.Raise(_slot);
        EventBusRaiser.RewardAreaUIUpdate();
    }
}

namespace RibbonRoom;

/// <summary>Sells an item that is on sale from its cell in the item tree.</summary>
public sealed class ItemTreeBuyButton : Component
{
    public PriceTag PriceTag = null!;

    private HotSalesSlot _slot = null!;

    public void Initialize(HotSalesSlot slot)
    {
        _slot = slot;
        PriceTag.ShowPrice(slot);
    }

    public void OnClicked()
    {
        if (!_slot.IsInStock())
            ShopHelper.ShowWarning(Node, "key_out_of_stock");
        else
            _slot.Buy(Node, OnBought, OpenShop);
    }

    private void OpenShop()
    {
        PopupManager.Close<ItemTreePopup>();
        EventBus<PurchaseEvents.OpenShopForMissingGems>.Raise(new(_slot.GemCost, _slot.ReportReason));
    }

    private void OnBought()
    {
        Initialize(_slot);
        RewardsShowOpener.OpenRewardsShow(_slot);
        EventBusRaiser.RaiseUpdateRewardsArea();
    }
}

namespace RibbonRoom;

/// <summary>The button on a cell of the item information that buys an item on sale.</summary>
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

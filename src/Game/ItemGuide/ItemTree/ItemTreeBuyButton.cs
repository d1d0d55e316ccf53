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
            ShopHelper.ShowWarningAtNode(Node, "key_out_of_stock");
        else
            _slot.BuyReward(Node, OnItemBought, OpenShop);
    }

    private void OpenShop()
    {
        PopupManager.Close<ItemTreePopup>();
        EventBus<PurchaseEvents.OpenShopForMissingGems>.Raise(new(_slot.GemCost, _slot.ReasonForReports));
    }

    private void OnItemBought()
    {
        Initialize(_slot);
        RewardsShowOpener.OpenRewardsShow(_slot);
        EventBusRaiser.RaiseUpdateRewardsArea();
    }
}

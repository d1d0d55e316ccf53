/*
 * Sells one hot sales slot, with the stock checked on each click before the purchase starts. The
 * slot reports back through two callbacks: one refreshes the button and presents the reward, the
 * other leads to the shop. Initialize must run before the first click.
 */
namespace RibbonRoom;

/// <summary>The button that buys an item on sale.</summary>
public sealed class ItemTreeBuyButton : Component
{
    public PriceButtonContent PriceButtonContent = null!;

    private HotSalesSlot _hotSalesSlot = null!;

    public void Initialize(HotSalesSlot slot)
    {
        _hotSalesSlot = slot;
        PriceButtonContent.ShowPrice(slot);
    }

    public void OnClicked()
    {
        if (!_hotSalesSlot.IsInStock())
            ShopHelper.ShowWarningAtNode(Node, "key_out_of_stock");
        else
            _hotSalesSlot.BuyReward(Node, OnItemBought, OpenShop);
    }

    private void OpenShop()
    {
        PopupManager.Close<ItemTreePopup>();
        EventBus<PurchaseEvents.OpenShopForMissingGems>.Raise(new(_hotSalesSlot.GemPrice, _hotSalesSlot.PurchaseReasonInReports));
    }

    private void OnItemBought()
    {
        // Shows the price again, since the purchase may have changed the slot.
        Initialize(_hotSalesSlot);
        RewardPresentationOpener.OpenRewardPresentation(_hotSalesSlot);
        EventBusRaiser.RequestRewardsAreaUpdate();
    }
}

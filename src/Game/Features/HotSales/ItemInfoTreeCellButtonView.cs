using static RibbonRoom.HotSalesHandler;

namespace RibbonRoom;

/// <summary>Sells an item that is on sale from its cell in the item tree.</summary>
public sealed class ItemInfoTreeCellButtonView : Component
{
    public PriceTag Price = null!;

    private HotSalesSlot _slot = null!;

    private static HotSalesHandler Handler => HotSalesHandler.Current!;

    public void Initialize(HotSalesSlot slot)
    {
        _slot = slot;
        Price.Show(slot.SlotType, slot.GemCost, slot.HasCount());
    }

    public void Clicked()
    {
        if (!_slot.HasCount())
            ShopHandler.Warn(Node, "key_out_of_stock");
        else
            Handler.At(PurchaseLocation.ItemTree).Buy(_slot, Node, SuccessGain, OpenShop);
    }

    private void OpenShop()
    {
        PopupManager.DismissLatestPopupPreventAutoPopup();
        EventBus<PurchaseEvent.InsufficientGemOpenShopPopup>.Raise(new(_slot.GemCost, SpendTrigger(PurchaseLocation.ItemTree)));
    }

    private void SuccessGain()
    {
        Initialize(_slot);
        if (Live.MainBoard.GetExactItemData(_slot.ItemInfo) is { } item)
            RewardsShowAreaRaiser.RaiseHotSalesItemTree(item);
        EventBusRaiser.RewardAreaUIUpdate();
    }
}

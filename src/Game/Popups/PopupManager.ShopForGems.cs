namespace RibbonRoom;

public static partial class PopupManager
{
    /// <summary>The player lacks gems for what a popup sells: it makes way for the shop and comes back afterwards.</summary>
    public static void CloseAndOpenShopForGems<T>(T popup, PurchaseEvents.OpenShopForMissingGems shopRequest)
        where T : BasePopup, IReopensAfterShop
    {
        popup.Close();
        popup.ReopenAfterShop();
        EventBus<PurchaseEvents.OpenShopForMissingGems>.Raise(shopRequest);
    }
}

namespace RibbonRoom;

public static partial class PopupManager
{
    /// <summary>
    /// Closes a popup in which the player could not pay because of too few gems, and opens the shop. After the shop, the popup opens again.
    /// </summary>
    public static void CloseAndOpenShopForGems<T>(T popup, PurchaseEvents.OpenShopForMissingGems shopRequest)
        where T : BasePopup, IReopensAfterShop
    {
        popup.Close();
        popup.ReopenAfterShop();
        EventBus<PurchaseEvents.OpenShopForMissingGems>.Raise(shopRequest);
    }
}

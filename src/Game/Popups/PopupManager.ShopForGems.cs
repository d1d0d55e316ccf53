namespace RibbonRoom;

public static partial class PopupManager
{
    /// <summary>Closes the popup and opens the shop, because the player has too few gems. The popup opens again afterwards.</summary>
    public static void CloseAndOpenShopForGems<T>(T popup, PurchaseEvents.OpenShopForMissingGems shopRequest)
        where T : BasePopup, IReopensAfterShop
    {
        popup.Close();
        popup.ReopenAfterShop();
        EventBus<PurchaseEvents.OpenShopForMissingGems>.Raise(shopRequest);
    }
}

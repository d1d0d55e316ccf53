namespace RibbonRoom;

public static partial class PopupManager
{
    /// <summary>Closes a popup for which the player has too few gems, and opens the shop. After the shop, the popup opens again.</summary>
    public static void ClosePopupAndOpenShop<T>(T popup, PurchaseEvents.OpenShopForMissingGems shopRequest)
        where T : BasePopup, IReopensAfterShop
    {
        popup.Close();
        popup.ScheduleReopeningAfterShop();
        EventBus<PurchaseEvents.OpenShopForMissingGems>.Raise(shopRequest);
    }
}

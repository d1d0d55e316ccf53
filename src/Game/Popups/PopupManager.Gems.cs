namespace VevazAzovaz.Popups;

public static partial class PopupManager
{
    /// <summary>The player lacks gems for what a popup sells: it makes way for the shop and comes back afterwards.</summary>
    public static void SendToShopForGems<T>(T popup, PurchaseEvent.InsufficientGemOpenShopPopup lack)
        where T : BasePopup, IReturnsAfterShop
    {
        popup.OpenAgainLater();
        DismissPopupPreventAutoPopup(popup);
        EventBus<PurchaseEvent.InsufficientGemOpenShopPopup>.Raise(lack);

        // Where no shop opened, no shop's closing will bring the popup back.
        InvokePopups();
    }
}

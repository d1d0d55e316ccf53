namespace VevazAzovaz.Popups;

public static partial class PopupManager
{
    /// <summary>The player lacks gems for what a popup sells: it makes way for the shop and comes back afterwards.</summary>
    public static void SendToShopForGems<T>(T popup, PopupType kind, PurchaseEvent.InsufficientGemOpenShopPopup lack)
        where T : BasePopup, IReturnsAfterShop
    {
        popup.EnqueueAgain();
        DismissPopupPreventAutoPopup(popup);
        EventBus<PurchaseEvent.InsufficientGemOpenShopPopup>.Raise(lack);

        // Where no shop opened, no shop's closing will bring the popup back.
        TriggerRequestIfExists(kind);
    }
}

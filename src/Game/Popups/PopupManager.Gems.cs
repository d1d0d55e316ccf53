namespace RibbonRoom;

public static partial class PopupManager
{
    /// <summary>The player lacks gems for what a popup sells: it makes way for the shop and comes back afterwards.</summary>
    public static void SendToShopForGems<T>(T popup, PurchaseEvent.InsufficientGemOpenShopPopup lack)
        where T : BasePopup, IReturnsAfterShop
    {
        popup.Close();
        popup.OpenAgainLater();
        EventBus<PurchaseEvent.InsufficientGemOpenShopPopup>.Raise(lack);
    }
}

namespace RibbonRoom;

// Popups that close when the player needs the shop, and open again after it.
public static partial class PopupManager
{
    /// <summary>Closes a popup for which the player has too few gems, and opens the shop. After the shop, the popup opens again.</summary>
    public static void ClosePopupAndOpenShop<T>(T popup, int requiredGems, bool isForInventorySlot = false)
        where T : BasePopup, IReopensAfterShop
    {
        popup.Close();
        popup.ScheduleReopeningAfterShop();
        ShopPopup.OpenForMissingGems(requiredGems, isForInventorySlot);
    }

    /// <summary>Removes queued popups that were closed when the shop opened, and that would open again after it.</summary>
    public static void RemovePopupsWaitingToReopen() => RemoveFromQueue<IReopensAfterShop>();
}

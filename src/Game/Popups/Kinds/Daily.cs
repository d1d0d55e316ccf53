/*
 * Opens the item collection popup with the live album, or does nothing when there is none.
 */
namespace VevazAzovaz.Popups;

public static partial class PopupManager
{
    public static void ShowItemCollection()
    {
        if (Live.Features?.GetItemCollectionHandler() is not { } album)
            return;
        ShowNow(() => Factory.Show<ItemCollectionPopup>(true, popup => popup.Initialize(album)));
    }
}

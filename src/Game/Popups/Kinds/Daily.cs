namespace VevazAzovaz.Popups;

public static partial class PopupManager
{
    public static void ShowItemCollection()
    {
        if (Live.Features?.GetItemCollectionHandler() is not { } album)
            return;
        ShowNow(PopupType.ItemCollection, () => Factory.Show<ItemCollectionPopup>(true, popup => popup.Initialize(album)));
    }
}

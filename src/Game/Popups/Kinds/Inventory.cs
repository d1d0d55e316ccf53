namespace VevazAzovaz.Popups;

public static partial class PopupManager
{
    public static void ShowInventoryClick(bool userClick) => ShowNow(PopupType.Inventory, () => OpenInventory(userClick));

    public static void EnqueueInventoryTriggered()
    {
        var request = PopupRequestFactory.CreateEnqueuePopupRequestForceTriggered(PopupType.Inventory, () => OpenInventory(false));
        request.PriorityData = request.PriorityData with { PriorityOrder = PriorityOrder.Min };
        Enqueue(request);
    }

    public static void ShowInventoryInfoPopup(bool userClick) =>
        ShowNow(PopupType.InventoryInfo, () => Factory.Show<InventoryInfoPopup>(userClick, popup => popup.Initialize()));

    private static void OpenInventory(bool userClick) => Factory.Show<InventoryPopup>(userClick, popup => popup.Initialize(Board!));
}

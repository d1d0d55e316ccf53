/*
 * Opens the inventory or its info popup at once, or queues the inventory as a force-triggered
 * request. Both ways to the inventory end in the same factory method, which hands the popup the
 * factory's board.
 */
namespace VevazAzovaz.Popups;

public static partial class PopupManager
{
    public static void ShowInventoryClick(bool userClick) => ShowNow(PopupType.Inventory, () => Factory.ShowInventoryPopup(userClick));

    public static void EnqueueInventoryTriggered()
    {
        var request = PopupRequestFactory.CreateEnqueuePopupRequestForceTriggered(PopupType.Inventory, () =>
            Factory.ShowInventoryPopup(false)
        );
        // Only the order changes, the rest of the priority data is kept. It is set before the
        // request enters the queue.
        request.PriorityData = request.PriorityData with { PriorityOrder = PriorityOrder.Min };
        Enqueue(request);
    }

    public static void ShowInventoryInfoPopup(bool userClick) =>
        ShowNow(PopupType.InventoryInfo, () => Factory.Show<InventoryInfoPopup>(userClick, popup => popup.Initialize()));
}

public sealed partial class PopupFactory
{
    public void ShowInventoryPopup(bool userClick) => Show<InventoryPopup>(userClick, popup => popup.Initialize(Board));
}

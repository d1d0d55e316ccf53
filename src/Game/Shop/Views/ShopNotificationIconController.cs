/*
 * Works out anew, after each of its four events, whether the daily supplies or the sales of the
 * active card collection hold a free filled slot, and sets the badge on its own node to match. It
 * keeps no state between events, so a repeated event does no more than set the same result again.
 */
namespace RibbonRoom;

/// <summary>Lies beside the badge of a shop button, and shows it while something can be had for free.</summary>
public sealed class ShopNotificationIconController
    : BaseSubscriber,
        IEventReceiver<BoardEvent.InitializeBoard>,
        IEventReceiver<ShelfEvents.Opened>,
        IEventReceiver<ShelfEvents.Restocked>,
        IEventReceiver<ShelfEvents.Sold>
{
    public void OnEvent(BoardEvent.InitializeBoard e) => Arrange();

    public void OnEvent(ShelfEvents.Opened e) => Arrange();

    public void OnEvent(ShelfEvents.Restocked e) => Arrange();

    public void OnEvent(ShelfEvents.Sold e) => Arrange();

    private void Arrange()
    {
        var badge = Node.Get<NotificationBadge>()!;
        // The comparison with true turns null, from a handler or sale that does not exist, into
        // false.
        if (
            DailySuppliesHandler.Current?.HasFreeFilledSlot() == true
            || CardCollectionHandlerManager.Current?.ActiveCardCollectionHandler?.CardSales?.HasFreeFilledSlot() == true
        )
            badge.StartNotification(isText: false);
        else
            badge.StopNotification();
    }
}

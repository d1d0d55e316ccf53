namespace RibbonRoom;

/// <summary>Lies beside the badge of a shop button, and shows it while something can be had for free.</summary>
public sealed class ShopNotificationIconController
    : BaseSubscriber,
        IEventReceiver<BoardEvent.InitializeBoard>,
        IEventReceiver<DailySuppliesEvents.Refresh>,
        IEventReceiver<DailySuppliesEvents.Activate>,
        IEventReceiver<DailySuppliesEvents.SlotGained>,
        IEventReceiver<CardSalesEvents.Refresh>,
        IEventReceiver<CardSalesEvents.SlotGained>,
        IEventReceiver<CardSalesEvents.ActivityChanged>
{
    public void OnEvent(BoardEvent.InitializeBoard e) => Arrange();

    public void OnEvent(DailySuppliesEvents.Refresh e) => Arrange();

    public void OnEvent(DailySuppliesEvents.Activate e) => Arrange();

    public void OnEvent(DailySuppliesEvents.SlotGained e) => Arrange();

    public void OnEvent(CardSalesEvents.Refresh e) => Arrange();

    public void OnEvent(CardSalesEvents.SlotGained e) => Arrange();

    public void OnEvent(CardSalesEvents.ActivityChanged e) => Arrange();

    private void Arrange()
    {
        var badge = Node.Get<NotificationBadge>()!;
        if (
            DailySuppliesHandler.Current?.HasFreeFilledSlot() == true
            || CardCollectionHandlerManager.Current?.ActiveCardCollectionHandler?.CardSales?.HasFreeFilledSlot() == true
        )
            badge.StartNotification(isText: false);
        else
            badge.StopNotification();
    }
}

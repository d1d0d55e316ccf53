namespace RibbonRoom;

public partial class CustomerTaskController
    : IEventReceiver<CustomerTaskEvents.UpdateTasksAfterItemChainChange>,
        IEventReceiver<CustomerTaskEvents.CustomerTaskCompleted>,
        IEventReceiver<CustomerTaskEvents.PlayerOrEventLevelUpFinished>,
        IEventReceiver<BoardEvents.ExpiredTasksAndOffersRestored>,
        IEventReceiver<ShopShelfEvents.ShelfItemSold>,
        IEventReceiver<ShopShelfEvents.ShelfRestocked>,
        IEventReceiver<ShopShelfEvents.ShelfAvailabilityChanged>
{
    public void OnEvent(CustomerTaskEvents.UpdateTasksAfterItemChainChange e)
    {
        UpdateTaskCards(TaskStripSortTiming.AtOnce);
        MarkRequiredItemsAsSeen();
        MarkRequiredItems();
    }

    public void OnEvent(CustomerTaskEvents.CustomerTaskCompleted e) => ShortTasks.OnTaskCompleted(e.Task);

    public void OnEvent(CustomerTaskEvents.PlayerOrEventLevelUpFinished e)
    {
        if (_board == null)
            return;
        // If no task is open after the level-up, the next designed tasks open.
        if (_board.Session.SavedTasks is { ActiveTasks: [], DynamicTaskEnabled: false })
            _board.Session.Tasks.AddTasksUpToLimit();
        UpdateTaskCards();
        ShowNewCustomers();
    }

    public void OnEvent(BoardEvents.ExpiredTasksAndOffersRestored e)
    {
        if (_board != null)
            ShowNewCustomers();
    }

    /// <summary>Adds tasks until the player has as many as possible, and shows them.</summary>
    public void RefillTasks()
    {
        // If the task cards are not initialized yet, this only adds the tasks, because the initialization will also create the cards of the
        // new tasks.
        CurrentGame.ShownBoard!.Session.Tasks.AddTasksUpToLimit();
        if (_board != null)
            InitializeTaskCards(null).FireAndForget();
    }

    public void OnEvent(ShopShelfEvents.ShelfItemSold e)
    {
        if (e.Slot is HotSalesSlot)
            UpdateTaskCards();
    }

    public void OnEvent(ShopShelfEvents.ShelfRestocked e) => UpdateHotSalesIcons();

    public void OnEvent(ShopShelfEvents.ShelfAvailabilityChanged e) => UpdateHotSalesIcons();

    private void UpdateHotSalesIcons()
    {
        if (HotSalesHandler.Current != null)
            UpdateTaskCards();
    }
}

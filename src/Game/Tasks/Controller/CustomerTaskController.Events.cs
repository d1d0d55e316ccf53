namespace RibbonRoom;

public partial class CustomerTaskController
    : IEventReceiver<TaskEvents.UpdateTasksAfterItemChainChange>,
        IEventReceiver<TaskEvents.BoardTaskCompleted>,
        IEventReceiver<TaskEvents.LevelUpFinished>,
        IEventReceiver<BoardEvents.RefillTasksAfterXpConfigChange>,
        IEventReceiver<BoardEvents.ExpiredEntitiesRestored>,
        IEventReceiver<CameraEvents.CameraChangeCompleted>,
        IEventReceiver<ShelfEvents.ShelfItemSold>,
        IEventReceiver<ShelfEvents.ShelfRestocked>,
        IEventReceiver<ShelfEvents.ShelfAvailabilityChanged>
{
    public void OnEvent(TaskEvents.UpdateTasksAfterItemChainChange e)
    {
        TaskCards.ForEach(card => card.UpdateGoals(TaskStripSortTiming.AtOnce));
        MarkRequiredItemsAsSeen();
    }

    public void OnEvent(TaskEvents.BoardTaskCompleted e)
    {
        if (_playerSave?.User.Level <= 1)
            DoneButtonHintHandler.ResetHint();
        BlockOrAllowShortTasks(e.Task);
    }

    public void OnEvent(TaskEvents.LevelUpFinished e)
    {
        if (_playerSave == null)
            return;
        // If no task is open after the level-up, the next designed tasks open.
        var state = GetSavedTasks();
        if (state is { ActiveTasks: [], DynamicTaskEnabled: false })
            state.AddTasksUpToLimit(_playerSave, _boardWeekEntity?.Step ?? _playerSave.User.Level, completedTask: null);
        UpdateTaskCards();
        ShowNewCustomers();
    }

    public void OnEvent(BoardEvents.ExpiredEntitiesRestored e)
    {
        if (_playerSave != null)
            ShowNewCustomers();
    }

    public void OnEvent(BoardEvents.RefillTasksAfterXpConfigChange e)
    {
        // If the task cards are not initialized yet, nothing needs to be done here, because their initialization will also show the new
        // tasks.
        var player = _playerSave ?? CurrentGame.Player;
        if (player == null)
            return;
        player.BoardTask.AddTasksUpToLimit(player, player.User.Level, completedTask: null);
        if (_playerSave != null)
            InitializeTaskCards(null).FireAndForget();
    }

    public void OnEvent(CameraEvents.CameraChangeCompleted e) => GetBoardController()?.HighlightDeliverableItems();

    public void OnEvent(ShelfEvents.ShelfItemSold e)
    {
        if (e.Slot is HotSalesSlot)
            UpdateTaskCards();
    }

    public void OnEvent(ShelfEvents.ShelfRestocked e) => UpdateHotSalesIcons();

    public void OnEvent(ShelfEvents.ShelfAvailabilityChanged e) => UpdateHotSalesIcons();

    private void UpdateHotSalesIcons()
    {
        if (_hotSalesHandler != null)
            UpdateTaskCards();
    }
}

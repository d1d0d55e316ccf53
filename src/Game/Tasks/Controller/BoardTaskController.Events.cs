namespace RibbonRoom;

public partial class BoardTaskController
    : IEventReceiver<TaskEvents.UpdateTasksAfterChainChange>,
        IEventReceiver<TaskEvents.TaskServed>,
        IEventReceiver<TaskEvents.LevelUpClosed>,
        IEventReceiver<BoardEvents.FillTasksAfterXpBalanceChange>,
        IEventReceiver<BoardEvents.ExpiredItemsRestored>,
        IEventReceiver<CameraEvents.CameraChangeCompleted>,
        IEventReceiver<ShelfEvents.ShelfItemSold>,
        IEventReceiver<ShelfEvents.ShelfRestocked>,
        IEventReceiver<ShelfEvents.ShelfOpenedOrClosed>
{
    public void OnEvent(TaskEvents.UpdateTasksAfterChainChange e)
    {
        TaskCards.ForEach(card => card.UpdateGoals(StripSortTiming.AtOnce));
        MarkGoalsAsSeen();
    }

    public void OnEvent(TaskEvents.TaskServed e)
    {
        if (_boardEntity?.User.Level <= 1)
            DoneButtonHintHandler.ResetHint();
        BlockOrAllowShortTasksAfterTask(e.Task);
    }

    public void OnEvent(TaskEvents.LevelUpClosed e)
    {
        if (_boardEntity == null)
            return;
        // If no task is open after the level-up, the next designed tasks open.
        var state = GetBoardTaskEntity();
        if (state is { ActiveTasks: [], DynamicTaskEnabled: false })
            state.FillFreeTaskPlaces(_boardEntity, _eventEntity?.Step ?? _boardEntity.User.Level, completedTask: null);
        UpdateTaskCards();
        ShowNewCustomers();
    }

    public void OnEvent(BoardEvents.ExpiredItemsRestored e)
    {
        if (_boardEntity != null)
            ShowNewCustomers();
    }

    public void OnEvent(BoardEvents.FillTasksAfterXpBalanceChange e)
    {
        // If the task cards are not initialized yet, their initialization will show the new tasks.
        var player = _boardEntity ?? CurrentGame.Player;
        if (player == null)
            return;
        player.BoardTask.FillFreeTaskPlaces(player, player.User.Level, completedTask: null);
        if (_boardEntity != null)
            InitializeTaskCards(null).FireAndForget();
    }

    public void OnEvent(CameraEvents.CameraChangeCompleted e) => GetBoard()?.HighlightDeliverableCells();

    public void OnEvent(ShelfEvents.ShelfItemSold e)
    {
        if (e.Slot is HotSalesSlot)
            UpdateTaskCards();
    }

    public void OnEvent(ShelfEvents.ShelfRestocked e) => UpdateHotSalesIcons();

    public void OnEvent(ShelfEvents.ShelfOpenedOrClosed e) => UpdateHotSalesIcons();

    private void UpdateHotSalesIcons()
    {
        if (_hotSalesHandler != null)
            UpdateTaskCards();
    }
}

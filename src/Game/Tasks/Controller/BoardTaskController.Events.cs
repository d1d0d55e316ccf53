/*
 * Keeps the task cards in step with changes elsewhere in the game. Most handlers redraw the
 * existing cards through UpdateTaskCards or bring in cards for tasks that have opened. Events can
 * arrive before Initialize has set _boardEntity, so the handlers that need it check for null
 * first. Hot sale changes matter only once a handler for them has been stored.
 */
namespace RibbonRoom;

public partial class BoardTaskController
    : IEventReceiver<TaskEvents.UpdateTasksAfterChainChange>,
        IEventReceiver<TaskEvents.BoardTaskCompleted>,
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
        MarkRequiredItemsAsSeen();
    }

    public void OnEvent(TaskEvents.BoardTaskCompleted e)
    {
        // Without a board entity the comparison with null is false, so the hint is reset only for
        // a known player at level 1 or below.
        if (_boardEntity?.User.Level <= 1)
            DoneButtonHintHandler.ResetHint();
        BlockOrAllowShortTasksAfterTask(e.Task);
    }

    public void OnEvent(TaskEvents.LevelUpClosed e)
    {
        if (_boardEntity == null)
            return;
        // If no task is open after the level-up, the next designed tasks open.
        var state = GetSavedTasks();
        // An event board passes its own step as the level; the main board has none and falls back
        // to the player's level.
        if (state is { ActiveTasks: [], DynamicTaskEnabled: false })
            state.AddTasksUpToLimit(_boardEntity, _boardWeekEntity?.Step ?? _boardEntity.User.Level, completedTask: null);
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
        // The tasks go into the save even before the board is initialized, because the player then
        // comes from CurrentGame.
        player.BoardTask.AddTasksUpToLimit(player, player.User.Level, completedTask: null);
        if (_boardEntity != null)
            InitializeTaskCards(null).FireAndForget();
    }

    public void OnEvent(CameraEvents.CameraChangeCompleted e) => GetBoardController()?.HighlightDeliverableCells();

    public void OnEvent(ShelfEvents.ShelfItemSold e)
    {
        if (e.Slot is HotSalesSlot)
            UpdateTaskCards();
    }

    public void OnEvent(ShelfEvents.ShelfRestocked e) => UpdateHotSalesIcons();

    public void OnEvent(ShelfEvents.ShelfOpenedOrClosed e) => UpdateHotSalesIcons();

    private void UpdateHotSalesIcons()
    {
        // Without a handler HasHotSale is false for each goal, so a redraw would change no hot
        // sale icon.
        if (_hotSalesHandler != null)
            UpdateTaskCards();
    }
}

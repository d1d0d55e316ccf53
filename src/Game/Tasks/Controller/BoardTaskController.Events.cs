namespace RibbonRoom;

public partial class BoardTaskController
    : IEventReceiver<TaskEvent.CheckTaskDiscoveryStatus>,
        IEventReceiver<TaskEvent.TaskServed>,
        IEventReceiver<TaskEvent.LevelUpDismissed>,
        IEventReceiver<BoardEvent.FillUpcomingTasksAfterXPRollout>,
        IEventReceiver<BoardEvent.RunOutBroughtBack>,
        IEventReceiver<CameraEvent.CameraChangeCompleted>,
        IEventReceiver<ShelfEvents.Sold>,
        IEventReceiver<ShelfEvents.Restocked>,
        IEventReceiver<ShelfEvents.Opened>
{
    public void OnEvent(TaskEvent.CheckTaskDiscoveryStatus e)
    {
        BoardTaskItemControllers.ForEach(card => card.UpdateGoalUI(Reorder.AtOnce));
        MarkAllGoalsSeen();
    }

    public void OnEvent(TaskEvent.TaskServed e)
    {
        if (_boardEntity?.User.Level <= 1)
            TaskDoneHintHandler.StopTutorialStep61();
        TimeShortTasks(e.Task);
    }

    public void OnEvent(TaskEvent.LevelUpDismissed e)
    {
        if (_boardEntity == null)
            return;
        // Where the level has left nobody, the written tasks go on.
        var state = GetBoardTaskEntity();
        if (state is { ActiveTasks: [], DynamicTaskEnabled: false })
            state.FillFromUpcomingTasks(_boardEntity, _eventEntity?.Step ?? _boardEntity.User.Level, completedTask: null);
        UpdateBoardTasks();
        ShowNewcomers();
    }

    public void OnEvent(BoardEvent.RunOutBroughtBack e)
    {
        if (_boardEntity != null)
            ShowNewcomers();
    }

    public void OnEvent(BoardEvent.FillUpcomingTasksAfterXPRollout e)
    {
        // Before the strip is bound there is nothing to redo: its own initialisation shows whatever is filled here.
        if ((_boardEntity ?? CurrentGame.Player) is not { } board)
            return;
        board.BoardTask.FillFromUpcomingTasks(board, board.User.Level, completedTask: null);
        if (_boardEntity != null)
            InitializeTasks(null).Forget();
    }

    public void OnEvent(CameraEvent.CameraChangeCompleted e) => GetBoard()?.LightDoneableCells();

    public void OnEvent(ShelfEvents.Sold e)
    {
        if (e.Slot is HotSalesSlot)
            UpdateBoardTasks();
    }

    public void OnEvent(ShelfEvents.Restocked e) => UpdateHotSalesMarks();

    public void OnEvent(ShelfEvents.Opened e) => UpdateHotSalesMarks();

    private void UpdateHotSalesMarks()
    {
        if (_hotSalesHandler != null)
            UpdateBoardTasks();
    }
}

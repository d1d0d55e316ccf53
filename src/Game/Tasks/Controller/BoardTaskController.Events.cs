namespace RibbonRoom.Tasks;

public partial class BoardTaskController
    : IEventReceiver<TaskEvent.CheckTaskDiscoveryStatus>,
        IEventReceiver<TaskEvent.LastBoardTaskMovementFinished>,
        IEventReceiver<TaskEvent.TaskServed>,
        IEventReceiver<TaskEvent.TaskDoneBoardTaskItemDisappearFinished>,
        IEventReceiver<TaskEvent.TaskDoneXPAndRewardAnimationsComplete>,
        IEventReceiver<TaskEvent.LevelUpDismissed>,
        IEventReceiver<TaskEvent.UpdateTaskUI>,
        IEventReceiver<BoardEvent.FillUpcomingTasksAfterXPRollout>,
        IEventReceiver<BoardEvent.RunOutBroughtBack>,
        IEventReceiver<BoardEvent.UpdateScrollableItemsClickableStatus>,
        IEventReceiver<EntityUpdateEvent.LevelUpdateEntity>,
        IEventReceiver<EntityUpdateEvent.LevelXPUpdate>,
        IEventReceiver<CameraEvent.CameraChangedRequest>,
        IEventReceiver<CameraEvent.CameraChangeCompleted>,
        IEventReceiver<MetaEvent.LastMetaAnimatedXPArrived>,
        IEventReceiver<HotSalesEvents.SlotPurchased>,
        IEventReceiver<HotSalesEvents.Refresh>,
        IEventReceiver<HotSalesEvents.Activate>
{
    public void OnEvent(TaskEvent.CheckTaskDiscoveryStatus e) => MarkAllGoalsSeen();

    public void OnEvent(TaskEvent.LastBoardTaskMovementFinished e) => IsSpawnReady = true;

    public void OnEvent(TaskEvent.TaskServed e)
    {
        IsSpawnReady = false;
        if (_boardEntity?.User.Level <= 1)
            TaskDoneHintHandler.StopTutorialStep61();
    }

    public void OnEvent(TaskEvent.TaskDoneBoardTaskItemDisappearFinished e) =>
        ProcessTaskDoneBoardItemDisappearFinish(e.CompletedTask).Forget();

    public void OnEvent(TaskEvent.TaskDoneXPAndRewardAnimationsComplete e) => SetInteractableScrollableItemsStatus(true);

    public void OnEvent(TaskEvent.LevelUpDismissed e) => ProcessLevelUpDismiss();

    public void OnEvent(TaskEvent.UpdateTaskUI e) => RefreshTaskViews();

    public void OnEvent(BoardEvent.RunOutBroughtBack e)
    {
        if (_boardEntity != null)
            ShowNewcomers();
    }

    public void OnEvent(BoardEvent.FillUpcomingTasksAfterXPRollout e)
    {
        // Before the strip is bound there is nothing to redo: its own initialisation shows whatever is filled here.
        if ((_boardEntity ?? Live.Player) is not { } board)
            return;
        board.BoardTask.FillFromUpcomingTasks(board, board.User.Level, null);
        if (_boardEntity != null)
            InitializeTasks(null).Forget();
    }

    /// <summary>The row stands still while a customer leaves, but nobody need wait: what lies in it answers, and who has what they want serves on.</summary>
    public void OnEvent(BoardEvent.UpdateScrollableItemsClickableStatus e)
    {
        if (e.Interactable && Node.IsActiveInTree)
            SetCardsClickable(true);
    }

    public void OnEvent(EntityUpdateEvent.LevelUpdateEntity e) => _levelUp = true;

    public void OnEvent(EntityUpdateEvent.LevelXPUpdate e) => _levelUp = false;

    public void OnEvent(CameraEvent.CameraChangedRequest e) => _cameraController = e.CameraController;

    public void OnEvent(CameraEvent.CameraChangeCompleted e) => GetBoard()?.ArrangeCells();

    public void OnEvent(MetaEvent.LastMetaAnimatedXPArrived e) => SetInteractableScrollableItemsStatus(true);

    public void OnEvent(HotSalesEvents.SlotPurchased e) => UpdateBoardTasks();

    public void OnEvent(HotSalesEvents.Refresh e) => UpdateHotSalesMarks();

    public void OnEvent(HotSalesEvents.Activate e) => UpdateHotSalesMarks();

    private void UpdateHotSalesMarks()
    {
        if (_hotSalesHandler != null)
            UpdateBoardTasks();
    }
}

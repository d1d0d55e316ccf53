namespace RibbonRoom;

/// <summary>Owns the task cards of the strip: it makes one for each open task and runs what follows a completion.</summary>
public partial class BoardTaskController : ScrollableItem
{
    private const float ShortTaskCheckTimePeriod = 0.5f;

    private BoardScrollableAreaController _strip = null!;
    private BoardEntity? _boardEntity;
    private EventEntity? _eventEntity;
    private BoardData _boardData = null!;
    private HotSalesHandler? _hotSalesHandler;
    private float _shortTaskTime;

    public TaskDoneHintHandler TaskDoneHintHandler { get; private set; } = null!;

    /// <summary>The cards in strip order.</summary>
    public List<BoardTaskItemController> BoardTaskItemControllers => _strip.GetBoardTaskItemControllers();

    public void Initialize(BoardEvent.InitializeBoard e, Action<bool>? callback)
    {
        _hotSalesHandler = HotSalesHandler.Current;
        (_boardEntity, _eventEntity, _boardData) = (e.BoardEntity, e.EventEntity, e.BoardData);
        TaskDoneHintHandler.BoardEntity = e.BoardEntity;
        if (_eventEntity == null && MasterController.Instance is { WaitingRolloutXPFix: true })
        {
            // The repair runs when the board is first shown, and the screens are shown only once the strip has answered.
            callback?.Invoke(true);
            return;
        }
        InitializeTasks(callback).Forget();
    }

    public BoardTaskEntity GetBoardTaskEntity() => _eventEntity?.BoardTask ?? _boardEntity!.BoardTask;

    public BoardController? GetBoard() => _strip.BoardController;

    public bool IsScrollable() => _strip.IsScrollable();

    public void RefreshScrollableArea(bool refreshImmediate, ScrollableItem? scrollableItem = null) =>
        _strip.Refresh(scrollableItem, refreshImmediate);

    public void UpdateBoardTasks() => BoardTaskItemControllers.ForEach(card => card.UpdateGoalUI());

    public bool IsItemInTask(ItemEntity itemEntity) => BoardTaskItemControllers.Exists(card => card.BoardTaskItem.Takes(itemEntity));

    public bool IsDoneable(ItemEntity item) => BoardTaskItemControllers.Exists(card => card.IsDoneable && card.BoardTaskItem.Takes(item));

    public bool IsOpenHotSalesIcon(BoardTaskGoal boardTaskGoal) =>
        _hotSalesHandler != null && _hotSalesHandler.TryGetHotSaleSlot(boardTaskGoal.AsHeld(), out var slot) && slot.HasCount();

    public TaskDoneHintHandler.TaskDoneTutorialHint ProcessTaskHandTapTutorialHint(float elapsedTime) =>
        CurrentGame.IsBoardShown ? TaskDoneHintHandler.Process(elapsedTime) : default;

    protected override void OnCreate()
    {
        base.OnCreate();
        _strip = Node.Get<BoardScrollableAreaController>()!;
        TaskDoneHintHandler = new(this);
    }

    protected override void UpdateTick()
    {
        if (_boardEntity == null || !GetBoard().IsAlive())
            return;
        if (ActiveTutorialStepConfig != null)
            TaskDoneHintHandler.StopTutorialStep61();
        if (_shortTaskTime > ShortTaskCheckTimePeriod)
        {
            _shortTaskTime = 0;
            CheckShortTaskSpawn();
        }
        else
        {
            _shortTaskTime += Time.Delta;
        }
    }

    private async Task InitializeTasks(Action<bool>? callback)
    {
        try
        {
            TaskServices.TaskHandler?.Initialize();
            await ShowOpenTasks(Entrance.WithBoard);
        }
        finally
        {
            if (!IsDestroyed)
                callback?.Invoke(true);
        }
    }

    private void MarkAllGoalsSeen() => BoardTaskItemControllers.ForEach(card => TaskServices.MarkGoalsSeen(card.BoardTaskItem));
}

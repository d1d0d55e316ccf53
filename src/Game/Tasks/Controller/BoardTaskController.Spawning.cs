namespace RibbonRoom.Tasks;

public partial class BoardTaskController
{
    private const float InitialSpawnDelay = 0.32f;

    private int _runningSpawns;

    /// <summary>False while a completed card leaves and the cards behind it slide up.</summary>
    public bool IsSpawnReady { get; private set; } = true;

    public bool TasksSpawnLocked => _runningSpawns > 0;

    /// <summary>Shows a task that was just appended to the open ones.</summary>
    public void SpawnTask(BoardTaskItem task) => SpawnAddedTask(task).Forget();

    /// <summary>Takes the cards of tasks that were dropped off the strip.</summary>
    public void WithdrawCards(List<BoardTaskItem> tasks)
    {
        BoardTaskItemControllers.FindAll(card => tasks.Contains(card.BoardTaskItem)).ForEach(_strip.PutAway);
        RefreshScrollableArea(true);
    }

    /// <summary>Places one card a frame. True when the rating prompt should first ask the ad layer.</summary>
    public async Task<bool> SpawnBoardTaskItems(IEnumerable<BoardTaskItem> taskList, bool isInitialize, bool triggerInterstitial)
    {
        // Waited outside the lock: a completion waits for the lock, and only a completion ends this wait.
        if (!isInitialize && !IsSpawnReady)
        {
            LogManager.Log($"[SpawnTask] Waiting for animation to complete before spawning {taskList.Count()} task(s)...");
            await Async.Until(() => IsSpawnReady, Life);
        }
        LogManager.Log(
            $"[SpawnBoardTaskItems] Starting. TaskCount={taskList.Count()}, isInit={isInitialize}, _tasksSpawnLocked={TasksSpawnLocked}"
        );
        _runningSpawns++;
        try
        {
            if (isInitialize)
            {
                // Behind the splash there is nothing to wait for, and the start waits for these cards.
                var isWatched = _eventEntity == null && MasterController.Instance is not { IsMainSceneStarted: false };
                await Async.Delay(isWatched ? InitialSpawnDelay : 0, Life);
                await _strip.InstantiateTaskItemPool(_eventEntity != null);
                RefreshScrollableArea(true);
                await Async.NextFrame(Life);
            }
            var added = new List<BoardTaskItemController>();
            foreach (var task in taskList.ToList())
            {
                if (MakeCard(task, isInitialize) is not { } card)
                    continue;
                LogManager.Log($"[SpawnBoardTaskItems] Got controller from pool for task {task.TaskNo}");
                _strip.AddToScrollableItems(card);
                if (task.BoardTaskType != BoardTaskType.Special)
                    added.Add(card);
                await Async.NextFrame(Life);
            }
            RefreshScrollableArea(true);
            EventBusRaiser.SaveBoard();
            bool tookPooledCard = added.Exists(card => card.BoardTaskType != BoardTaskType.TimeLimited);
            return FinalizeTaskAddition(added, isInitialize) || (tookPooledCard && !isInitialize && triggerInterstitial);
        }
        finally
        {
            _runningSpawns--;
        }
    }

    /// <summary>The card stays hidden until the customer has flown to it from the popup.</summary>
    public BoardTaskItemController InstantiateSpecialBoardTaskItemViaPopup(SpecialTaskInfo info)
    {
        var card = MakeSpecialCard(info.BoardTaskItem);
        card.SetOrder(info.Order, info.InternalOrder);
        _strip.AddToScrollableItems(card);
        card.SetVisibility(false);
        BeginCard(card, info.BoardTaskItem, isInitialize: true, isNewlyCreated: true, isFromPopup: true);
        EventBusRaiser.SaveBoard();
        return card;
    }

    /// <summary>The time begins to run at once; the card is still to be rung in.</summary>
    public BoardTimeLimitedTaskItemController AddTimeLimitedTask(BoardTaskItem task)
    {
        var state = GetBoardTaskEntity();
        var data = _boardData.TimeLimitedTaskData!;
        long start = DateUtils.CurrentMillisecond();
        state.ActiveTasks.Add(task);
        (state.TimeLimitedTaskEntity ??= new()).SetTimeVariables(start, start + data.ReturnTaskDuration, data.ReturnRandomness);
        TaskServices.MarkGoalsSeen(task);
        EventBusRaiser.SaveBoard();
        return (BoardTimeLimitedTaskItemController)_strip.AddItem(new TimeLimitedTaskInfo(task))!;
    }

    public BoardTaskItemController InstantiateTimeLimitedTaskItem(TimeLimitedTaskInfo info)
    {
        var card = MakeTimeLimitedCard(info.BoardTaskItem);
        _strip.AddToScrollableItems(card);
        BeginCard(card, info.BoardTaskItem, isInitialize: true, isNewlyCreated: true);
        EventBusRaiser.SaveBoard();
        return card;
    }

    private async Task SpawnAddedTask(BoardTaskItem task)
    {
        await SpawnBoardTaskItems([task], false, false);
        EventBusRaiser.BoardItemStatusChange(false);
    }

    private BoardTaskItemController? MakeCard(BoardTaskItem task, bool isInitialize)
    {
        var state = GetBoardTaskEntity();
        if (!state.ActiveTasks.Exists(task.IsSameTask))
            return null;
        if (BoardTaskItemControllers.Exists(card => !card.IsCompleted && card.BoardTaskItem.IsSameTask(task)))
        {
            LogManager.LogWarning($"[SpawnBoardTaskItems] Task {task.TaskNo} already has a visual controller - skipping duplicate spawn");
            return null;
        }
        if (
            task.BoardTaskType == BoardTaskType.TimeLimited
            && (_boardData.TimeLimitedTaskData == null || state.TimeLimitedTaskEntity?.IsTimeLimitedTaskExpired() != false)
        )
        {
            state.RemoveTask(task);
            return null;
        }
        LogManager.Log($"[SpawnBoardTaskItems] Spawning task {task.TaskNo}, Type={task.BoardTaskType}");
        var made = task.BoardTaskType switch
        {
            BoardTaskType.TimeLimited => MakeTimeLimitedCard(task),
            BoardTaskType.Special => MakeSpecialCard(task),
            _ => _strip.RemoveBoardTaskItemFromPool(task.TaskNo),
        };
        if (made == null)
        {
            LogManager.LogWarning($"[SpawnBoardTaskItems] Not enough board task item controller in pool for task {task.TaskNo}");
            return null;
        }
        BeginCard(made, task, isInitialize);
        if (_levelUp)
            SetCardsClickable(false);
        return made;
    }

    /// <summary>The one way onto the strip. Whatever brought the customer, what running features add is there before she is seen.</summary>
    private void BeginCard(
        BoardTaskItemController card,
        BoardTaskItem task,
        bool isInitialize,
        bool isNewlyCreated = false,
        bool isFromPopup = false
    )
    {
        if (task.BoardTaskType != BoardTaskType.Special)
            TaskServices.AddFeatureRewards([task]);
        card.InitializeTaskItem(
            this,
            task,
            _boardEntity!,
            _eventEntity,
            _boardData,
            isInitialize,
            isSpecialTask: isFromPopup,
            isNewlyCreated,
            isAddedFromPopup: isFromPopup
        );
    }

    private BoardTaskItemController MakeSpecialCard(BoardTaskItem task)
    {
        var card = _strip.InstantiateEmptyTaskItem();
        card.InitChar(0, _boardData.StoryData!.GetSpecialTaskData(task.SpecialTaskID)!.UI.CharAnimationData);
        return card;
    }

    private BoardTaskItemController MakeTimeLimitedCard(BoardTaskItem task)
    {
        var card = _strip.InstantiateTimeLimitedTaskItem();
        card.InitChar(task.TaskNo, _boardData.TimeLimitedTaskData!.TimeLimitedTaskDataUI!.CharAnimationData);
        return card;
    }

    private static bool FinalizeTaskAddition(List<BoardTaskItemController> cards, bool isInitialize)
    {
        if (cards.Find(card => card.IsDoneable) is { } finishable)
            EventBus<TaskEvent.FocusScrollableItem>.Raise(new(finishable.Node));
        bool triggered = false;
        foreach (var card in cards.Where(card => card.IsAlive()))
        {
            card.SetVisibility(true);
            triggered |= card.TriggerTutorialSteps(isInitialize);
        }
        return triggered;
    }
}

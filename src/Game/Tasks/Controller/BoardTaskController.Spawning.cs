/*
 * Gives each open task a card on the strip. ActiveTasks in the save decides who belongs there:
 * ShowOpenTasks repeatedly looks for a task without a card, MakeCard and BeginCard build one, and
 * Welcome finally reveals the new cards. Because tasks with a card are skipped, the search can be
 * repeated at any time, and a request that is turned down is made up for by a later one. Chapter
 * cards and new time-limited tasks come in singly through AddCard instead.
 */
namespace RibbonRoom;

public partial class BoardTaskController
{
    private const float InitialSpawnDelay = 0.32f;

    /// <summary>
    /// A counter rather than a flag, because ShowOpenTasks waits between frames and a second run
    /// can start meanwhile. IsAtRest must stay false until the last run has ended.
    /// </summary>
    private int _looks;

    public bool IsSomebodyLeaving => _strip.IsSomebodyLeaving;

    public bool IsAtRest => _looks == 0 && !IsSomebodyLeaving;

    /// <summary>
    /// On an event board this also stays true once all its levels are completed, so nobody walks in
    /// there any more.
    /// </summary>
    private bool IsChestWaiting =>
        _eventEntity is { } boardWeek
            ? boardWeek.TempLevelUpGameplayPopupInfo.Set || boardWeek.IsAllLevelsCompleted
            : _boardEntity!.User.TempLevelUpPopupInfo.Set;

    /// <summary>Somebody new is open in the record. While a customer leaves, or a level's chest waits, she comes in afterwards.</summary>
    public void ShowNewcomers()
    {
        // Returning early loses nothing, since the task stays in ActiveTasks. Before the pool is
        // filled, the run that comes with the board will find it; during settling or leaving, the
        // search at the end of the serving does.
        if (_strip.IsPoolFilled && !_isSettling && !IsSomebodyLeaving && !IsChestWaiting)
            ShowOpenTasks(Entrance.Walking).Forget();
    }

    /// <summary>Takes the cards of tasks that were dropped off the strip.</summary>
    public void WithdrawCards(List<BoardTaskItem> tasks)
    {
        // FindAll returns a list of its own, so putting cards away cannot disturb the loop. The
        // tasks must already be gone from ActiveTasks, or the next search would give them cards
        // again.
        BoardTaskItemControllers.FindAll(card => tasks.Contains(card.BoardTaskItem)).ForEach(_strip.PutAway);
        RefreshScrollableArea(refreshImmediate: true);
    }

    /// <summary>The card stays hidden until the customer has flown to it from the popup.</summary>
    public BoardTaskItemController AddChapterCard(BoardTaskItem task)
    {
        var card = MakeSpecialCard(task);
        _strip.PlaceLast(card);
        card.SetVisibility(false);
        AddCard(card, task, Entrance.OutOfStory);
        return card;
    }

    /// <summary>The time begins to run at once; the card is still to be rung in.</summary>
    public BoardTimeLimitedTaskItemController AddTimeLimitedTask(BoardTaskItem task)
    {
        var state = GetBoardTaskEntity();
        var data = _boardData.TimeLimitedTaskData!;
        // The end is start plus duration, so a start of 1000000 with a duration of 600000 ends at
        // 1600000. MakeCard later uses this entity to recognise an expired task.
        long start = DateUtils.CurrentMillisecond();
        state.ActiveTasks.Add(task);
        (state.TimeLimitedTaskEntity ??= new()).SetTimeVariables(start, start + data.ReturnTaskDuration, data.ReturnRandomness);
        TaskServices.MarkGoalsSeen(task);
        var card = MakeTimeLimitedCard(task);
        AddCard(card, task, Entrance.RungIn);
        _strip.ReturnToStart().Forget();
        return card;
    }

    /// <summary>Whoever is open in the record and has no card comes in, one a frame.</summary>
    /// <returns>Whether anybody came, and nobody with a lesson.</returns>
    private async Task<bool> ShowOpenTasks(Entrance entrance)
    {
        // Raised before the first await, so IsAtRest is false as soon as the call returns to its
        // caller.
        _looks++;
        try
        {
            if (entrance == Entrance.WithBoard)
                await PrepareCards();
            // A task can stay in the record without getting a card, for example when the pool is
            // empty. Without this list the search would find it again forever.
            List<BoardTaskItem> seen = [];
            List<BoardTaskItemController> newcomers = [];
            // The record is searched afresh each time, so tasks that open or vanish during the
            // frame's wait are respected. A completed card does not count as a task's card.
            while (FindNewcomer() is { } task)
            {
                seen.Add(task);
                if (MakeCard(task, entrance) is not { } card)
                    continue;
                _strip.AddToScrollableItems(card);
                // Special cards are left out of Welcome, so they neither draw the focus nor count
                // as arrivals in the result.
                if (task.BoardTaskType != BoardTaskType.Special)
                    newcomers.Add(card);
                await Async.NextFrame(Life);
            }
            RefreshScrollableArea(refreshImmediate: true);
            // Making cards can change the record: expired tasks are removed and feature rewards
            // added.
            EventBusRaiser.SaveBoard();
            return Welcome(newcomers, entrance);

            // Later on, a chapter's customer comes out of her story.
            BoardTaskItem? FindNewcomer() =>
                GetBoardTaskEntity()
                    .ActiveTasks.Find(task =>
                        (entrance == Entrance.WithBoard || task.BoardTaskType != BoardTaskType.Special)
                        && !seen.Contains(task)
                        && !BoardTaskItemControllers.Exists(card => !card.IsCompleted && card.BoardTaskItem.IsSameTask(task))
                    );
        }
        finally
        {
            _looks--;
        }
    }

    /// <summary>
    /// Runs only for the entrance with the board and fills the pool that ordinary cards are taken
    /// from, so it must finish before the first MakeCard.
    /// </summary>
    private async Task PrepareCards()
    {
        // Behind the splash there is nothing to wait for, and the start waits for these cards.
        var isWatched = _eventEntity == null && MasterController.Instance is not { IsMainSceneStarted: false };
        await Async.Delay(isWatched ? InitialSpawnDelay : 0, Life);
        await _strip.InstantiateTaskItemPool(_eventEntity != null);
        RefreshScrollableArea(refreshImmediate: true);
        await Async.NextFrame(Life);
    }

    private BoardTaskItemController? MakeCard(BoardTaskItem task, Entrance entrance)
    {
        var state = GetBoardTaskEntity();
        // A missing TimeLimitedTaskEntity yields null, which is also "not false", so a task
        // without a running time counts as expired.
        if (
            task.BoardTaskType == BoardTaskType.TimeLimited
            && (_boardData.TimeLimitedTaskData == null || state.TimeLimitedTaskEntity?.IsTimeLimitedTaskExpired() != false)
        )
        {
            state.RemoveTask(task);
            return null;
        }
        LogManager.Log($"[SpawnBoardTaskItems] Spawning task {task.TaskNo}, Type={task.TypeName}");
        var made = task.BoardTaskType switch
        {
            BoardTaskType.TimeLimited => MakeTimeLimitedCard(task),
            BoardTaskType.Special => MakeSpecialCard(task),
            _ => _strip.RemoveBoardTaskItemFromPool(task.TaskNo),
        };
        // Unlike an expired task, this one stays in the record, and a later search tries it again.
        if (made == null)
        {
            LogManager.LogWarning($"[SpawnBoardTaskItems] Not enough board task item controller in pool for task {task.TaskNo}");
            return null;
        }
        BeginCard(made, task, entrance);
        return made;
    }

    /// <summary>The one way onto the strip. Whatever brought the customer, what running features add is there before she is seen.</summary>
    private void BeginCard(BoardTaskItemController card, BoardTaskItem task, Entrance entrance)
    {
        if (task.BoardTaskType != BoardTaskType.Special)
            TaskServices.AddFeatureRewards([task]);
        card.InitializeTaskItem(this, task, _boardEntity!, _eventEntity, _boardData, entrance);
    }

    /// <summary>
    /// For a single card outside ShowOpenTasks, which is why it saves and refreshes the strip
    /// itself.
    /// </summary>
    private void AddCard(BoardTaskItemController card, BoardTaskItem task, Entrance entrance)
    {
        _strip.AddToScrollableItems(card);
        BeginCard(card, task, entrance);
        EventBusRaiser.SaveBoard();
        _strip.Refresh(card);
    }

    private BoardTaskItemController MakeSpecialCard(BoardTaskItem task)
    {
        var card = _strip.InstantiateEmptyTaskItem();
        card.InitChar(0, _boardData.StoryData!.GetSpecialTaskData(task.SpecialTaskID)!.UI.CharAnimationData);
        return card;
    }

    private BoardTimeLimitedTaskItemController MakeTimeLimitedCard(BoardTaskItem task)
    {
        var card = _strip.InstantiateTimeLimitedTaskItem();
        card.InitChar(task.TaskNo, _boardData.TimeLimitedTaskData!.TimeLimitedTaskDataUI!.CharAnimationData);
        return card;
    }

    private static bool Welcome(List<BoardTaskItemController> newcomers, Entrance entrance)
    {
        // Only the first finishable newcomer, in the order they were added, gets the focus.
        if (newcomers.Find(card => card.IsDoneable) is { } finishable)
            EventBus<TaskEvent.FocusScrollableItem>.Raise(new(finishable.Node));
        bool teaches = false;
        // Frames have passed since the first cards were made, so some may be gone by now.
        foreach (var card in newcomers.Where(card => card.IsAlive()))
        {
            card.SetVisibility(true);
            // The |= still evaluates its right side after a first lesson was found, so each
            // walking newcomer gets to trigger its steps.
            teaches |= entrance == Entrance.Walking && card.TriggerTutorialSteps();
        }
        if (newcomers.Count > 0)
            EventBusRaiser.BoardItemStatusChange(updateBoardTask: false);
        // Two newcomers without a lesson give true; no newcomers, or one with a lesson, give
        // false.
        return newcomers.Count > 0 && !teaches;
    }
}

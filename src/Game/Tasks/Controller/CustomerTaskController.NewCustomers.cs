namespace RibbonRoom;

public partial class CustomerTaskController
{
    private const float SecondsBeforeFirstCustomers = 0.32f;

    private int _runningCardAdditionCount;

    public bool IsCustomerLeaving => _taskStrip.IsCustomerLeaving;

    public bool AreTaskCardsIdle => _runningCardAdditionCount == 0 && !IsCustomerLeaving;

    private bool IsLevelUpChestUnopened => _board!.SavedBoard.PendingLevelUp.Set || _board.EventEntity is { IsAllLevelsCompleted: true };

    /// <summary>
    /// Adds the cards of new tasks. If a customer is still leaving, or if the player must first open a level-up chest, the cards are added
    /// later.
    /// </summary>
    public void ShowNewCustomers()
    {
        if (_taskStrip.IsTaskCardPoolFilled && !_isSavingTaskCompletion && !IsCustomerLeaving && !IsLevelUpChestUnopened)
            AddAndRevealMissingTaskCards(CustomerArrivalType.Walking).FireAndForget();
    }

    /// <summary>Removes the cards of tasks that no longer exist.</summary>
    public void RemoveCardsOfTasks(List<CustomerTask> tasks)
    {
        TaskCards.FindAll(card => tasks.Contains(card.CustomerTask)).ForEach(_taskStrip.RemoveCard);
        SortTaskStrip(isImmediate: true);
    }

    /// <summary>
    /// Adds the card of a special task. It stays hidden until the customer has flown to it from the special task's popup.
    /// </summary>
    public TaskCardController AddHiddenSpecialTaskCard(CustomerTask task)
    {
        var card = CreateSpecialTaskCard(task);
        _taskStrip.MoveCardToEnd(card);
        card.SetCardVisible(false);
        AddCardToStrip(card, task, CustomerArrivalType.OutOfStory);
        return card;
    }

    /// <summary>Adds a timed task. Its time starts at once, but its card stays hidden until the alarm clock has announced it.</summary>
    public TimeLimitedTaskCardController AddTimeLimitedTaskCard(CustomerTask task)
    {
        var state = _board!.SavedTasks;
        var data = _board.BoardData.TimeLimitedTaskData!;
        long start = DateUtils.GetCurrentUnixMilliseconds();
        state.ActiveTasks.Add(task);
        (state.TimeLimitedTaskEntity ??= new()).SetTimesAndWhetherPickedRandomly(
            start,
            start + data.TaskDurationMs,
            data.PicksTasksRandomly
        );
        FeaturesUsedByTasks.MarkRequiredItemsAsSeen(task);
        var card = CreateTimeLimitedTaskCard(task);
        AddCardToStrip(card, task, CustomerArrivalType.RungIn);
        _taskStrip.ScrollBackToStart().FireAndForget();
        return card;
    }

    /// <summary>Adds a card for each open task that has none, one per frame.</summary>
    /// <returns>True if the player can be asked for a rating at once: cards were added, and none of them opened a tutorial step.</returns>
    private async Task<bool> AddAndRevealMissingTaskCards(CustomerArrivalType entrance)
    {
        _runningCardAdditionCount++;
        try
        {
            if (entrance == CustomerArrivalType.WithBoard)
                await PrepareTaskCardPool();
            var newRegularCards = await AddMissingTaskCardsOnePerFrame(entrance);
            SortTaskStrip(isImmediate: true);
            EventRaiser.RequestPlayerDataSave();
            _taskStrip.ScrollToReadyCustomerIfNoneIsVisible();
            bool isTutorialOpened = RevealCardsAndTryOpenTutorial(newRegularCards, entrance);
            bool canAskForRatingAtOnce = newRegularCards.Count > 0 && !isTutorialOpened;
            return canAskForRatingAtOnce;
        }
        finally
        {
            _runningCardAdditionCount--;
        }
    }

    /// <returns>The new cards, without those of special tasks.</returns>
    private async Task<List<TaskCardController>> AddMissingTaskCardsOnePerFrame(CustomerArrivalType entrance)
    {
        List<CustomerTask> handledTasks = [];
        List<TaskCardController> newRegularCards = [];
        // Searches again for each card, because the open tasks may have changed while this method waited for the next frame.
        while (FindTaskWithoutCard(entrance, handledTasks) is { } task)
        {
            handledTasks.Add(task);
            var card = CreateCard(task, entrance);
            if (card == null)
                continue;
            _taskStrip.AddEntry(card);
            if (task.BoardTaskType != BoardTaskType.Special)
                newRegularCards.Add(card);
            await Async.WaitForNextFrame(DestroyToken);
        }
        return newRegularCards;
    }

    private CustomerTask? FindTaskWithoutCard(CustomerArrivalType entrance, List<CustomerTask> tasksToIgnore)
    {
        // Special tasks only get their cards here when the board opens. Later, the special task's popup adds the card.
        bool includesSpecialTasks = entrance == CustomerArrivalType.WithBoard;
        return _board!.SavedTasks.ActiveTasks.Find(task =>
            (includesSpecialTasks || task.BoardTaskType != BoardTaskType.Special) && !tasksToIgnore.Contains(task) && !HasTaskCard(task)
        );
    }

    private bool HasTaskCard(CustomerTask task) => TaskCards.Exists(card => !card.IsCompleted && card.CustomerTask.IsSameTaskAs(task));

    private async Task PrepareTaskCardPool()
    {
        // Skips the delay while the splash screen hides the board, because the game only starts when the cards exist.
        var isWatched = !_board!.IsEventBoard && GameRoot.Instance is not { IsMainSceneStarted: false };
        await Async.Delay(isWatched ? SecondsBeforeFirstCustomers : 0, DestroyToken);
        await _taskStrip.FillTaskCardPool(isSpreadOverFrames: !_board.IsEventBoard);
        SortTaskStrip(isImmediate: true);
        await Async.WaitForNextFrame(DestroyToken);
    }

    private TaskCardController? CreateCard(CustomerTask task, CustomerArrivalType entrance)
    {
        if (IsExpiredTimeLimitedTask(task))
        {
            _board!.SavedTasks.RemoveTask(task);
            return null;
        }
        LogManager.Log($"[SpawnBoardTaskItems] Spawning task {task.TaskNo}, Type={task.TaskTypeNameForAnalytics}");
        var card = task.BoardTaskType switch
        {
            BoardTaskType.TimeLimited => CreateTimeLimitedTaskCard(task),
            BoardTaskType.Special => CreateSpecialTaskCard(task),
            _ => _taskStrip.TakeCardFromPool(task.TaskNo),
        };
        if (card == null)
        {
            LogManager.LogWarning($"[SpawnBoardTaskItems] Not enough board task item controller in pool for task {task.TaskNo}");
            return null;
        }
        InitializeCard(card, task, entrance);
        return card;
    }

    private bool IsExpiredTimeLimitedTask(CustomerTask task)
    {
        if (task.BoardTaskType != BoardTaskType.TimeLimited)
            return false;
        bool isRunning = _board!.BoardData.TimeLimitedTaskData != null && _board.SavedTasks.TimeLimitedTaskEntity?.IsExpired() == false;
        return !isRunning;
    }

    /// <summary>
    /// All new cards must be initialized here, so that the rewards of running features are added to the task before its card appears.
    /// </summary>
    private void InitializeCard(TaskCardController card, CustomerTask task, CustomerArrivalType entrance)
    {
        if (task.BoardTaskType != BoardTaskType.Special)
            FeaturesUsedByTasks.AddFeatureRewards([task]);
        card.Initialize(this, task, _board!, entrance);
    }

    private void AddCardToStrip(TaskCardController card, CustomerTask task, CustomerArrivalType entrance)
    {
        _taskStrip.AddEntry(card);
        InitializeCard(card, task, entrance);
        EventRaiser.RequestPlayerDataSave();
        _taskStrip.SortEntries(card);
    }

    private TaskCardController CreateSpecialTaskCard(CustomerTask task)
    {
        var card = _taskStrip.CreateSpecialTaskCard();
        card.SetCharacter(0, _board!.BoardData.StoryData!.GetSpecialTaskData(task.SpecialTaskID)!.UI.CharAnimationData);
        return card;
    }

    private TimeLimitedTaskCardController CreateTimeLimitedTaskCard(CustomerTask task)
    {
        var card = _taskStrip.CreateTimeLimitedTaskCard();
        card.SetCharacter(task.TaskNo, _board!.BoardData.TimeLimitedTaskData!.TimeLimitedTaskDataUI!.CharAnimationData);
        return card;
    }

    /// <returns>True if a card opened a tutorial step.</returns>
    private static bool RevealCardsAndTryOpenTutorial(List<TaskCardController> newCards, CustomerArrivalType entrance)
    {
        if (newCards.Count == 0)
            return false;
        bool isTutorialOpened = false;
        foreach (var card in newCards.Where(card => card.IsAlive()))
        {
            card.SetCardVisible(true);
            if (entrance == CustomerArrivalType.Walking)
                isTutorialOpened |= card.TryOpenTaskCardTutorial();
        }
        EventRaiser.RaiseBoardItemsChanged(shouldUpdateTaskCards: false);
        return isTutorialOpened;
    }
}

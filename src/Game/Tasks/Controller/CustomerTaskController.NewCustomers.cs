namespace RibbonRoom;

public partial class CustomerTaskController
{
    private const float SecondsBeforeFirstCustomers = 0.32f;

    private int _runningCardAdditionCount;

    public bool IsCustomerLeaving => _taskStrip.Cards.IsCustomerLeaving;

    public bool AreTaskCardsIdle => _runningCardAdditionCount == 0 && !IsCustomerLeaving;

    public bool IsLevelUpChestUnopened => _board!.SavedBoard.IsCurrentLevelCompleted();

    /// <summary>
    /// Adds the cards of new tasks. If a customer is still leaving, or if the player must first open a level-up chest, the cards are added
    /// later.
    /// </summary>
    public void ShowNewCustomers()
    {
        if (_taskStrip.Cards.IsPoolFilled && Completion is not { IsSaving: true } && !IsCustomerLeaving && !IsLevelUpChestUnopened)
            AddAndRevealMissingTaskCards(CustomerArrivalType.Walking).FireAndForget();
    }

    /// <summary>Removes the cards of tasks that no longer exist.</summary>
    public void RemoveCardsOfTasks(List<CustomerTask> tasks)
    {
        TaskCards.FindAll(card => tasks.Contains(card.CustomerTask)).ForEach(_taskStrip.Cards.Remove);
        _taskStrip.Sorting.Sort(entryToScrollTo: null, isImmediate: true);
        MarkRequiredItems();
    }

    /// <summary>Adds a card for each open task that has none, one per frame.</summary>
    /// <returns>True if the player can be asked for a rating at once: cards were added, and none of them opened a tutorial step.</returns>
    public async Task<bool> AddAndRevealMissingTaskCards(CustomerArrivalType entrance)
    {
        _runningCardAdditionCount++;
        try
        {
            if (entrance == CustomerArrivalType.WithBoard)
                await PrepareTaskCardPool();
            var newRegularCards = await AddMissingTaskCardsOnePerFrame(entrance);
            _taskStrip.Sorting.Sort(entryToScrollTo: null, isImmediate: true);
            EventRaiser.RequestPlayerDataSave();
            _taskStrip.Scrolling.ScrollToReadyCustomerIfNoneIsVisible();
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
            var card = CardFactory.CreateCard(task, entrance);
            if (card == null)
                continue;
            _taskStrip.Row.Add(card);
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
        return _board!.Session.SavedTasks.ActiveTasks.Find(task =>
            (includesSpecialTasks || task.BoardTaskType != BoardTaskType.Special) && !tasksToIgnore.Contains(task) && !HasTaskCard(task)
        );
    }

    private bool HasTaskCard(CustomerTask task) => TaskCards.Exists(card => !card.IsCompleted && card.CustomerTask.IsSameTaskAs(task));

    private async Task PrepareTaskCardPool()
    {
        // Skips the delay while the splash screen hides the board, because the game only starts when the cards exist.
        var isWatched = !_board!.IsEventBoard && GameRoot.Instance is not { Progress.IsMainSceneStarted: false };
        await Async.Delay(isWatched ? SecondsBeforeFirstCustomers : 0, DestroyToken);
        await _taskStrip.Cards.FillPool(isSpreadOverFrames: !_board.IsEventBoard);
        _taskStrip.Sorting.Sort(entryToScrollTo: null, isImmediate: true);
        await Async.WaitForNextFrame(DestroyToken);
    }

    /// <returns>True if a card opened a tutorial step.</returns>
    private bool RevealCardsAndTryOpenTutorial(List<TaskCardController> newCards, CustomerArrivalType entrance)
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
        MarkRequiredItems();
        return isTutorialOpened;
    }
}

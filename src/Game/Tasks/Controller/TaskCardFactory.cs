namespace RibbonRoom;

/// <summary>Creates the cards of tasks.</summary>
public sealed class TaskCardFactory(BoardSession board, TaskStripController strip, CustomerTaskController customers)
{
    /// <summary>Returns null if the task has expired, or if there is no card left in the pool.</summary>
    public TaskCardController? CreateCard(CustomerTask task, CustomerArrivalType entrance)
    {
        if (IsExpiredTimeLimitedTask(task))
        {
            board.SavedTasks.RemoveTask(task);
            return null;
        }
        LogManager.Log($"[SpawnBoardTaskItems] Spawning task {task.TaskNo}, Type={task.TaskTypeNameForAnalytics}");
        var card = task.BoardTaskType switch
        {
            BoardTaskType.TimeLimited => CreateTimeLimitedTaskCard(task),
            BoardTaskType.Special => CreateSpecialTaskCard(task),
            _ => strip.Cards.TakeFromPool(task.TaskNo, board.SavedTasks.ActiveTasks, GetFiguresOfSpecialAndTimedTasks()),
        };
        if (card == null)
        {
            LogManager.LogWarning($"[SpawnBoardTaskItems] Not enough board task item controller in pool for task {task.TaskNo}");
            return null;
        }
        InitializeCard(card, task, entrance);
        return card;
    }

    /// <summary>
    /// Adds the card of a special task. It stays hidden until the customer has flown to it from the special task's popup.
    /// </summary>
    public TaskCardController AddHiddenSpecialTaskCard(CustomerTask task)
    {
        var card = CreateSpecialTaskCard(task);
        // The same figure should not appear twice on the strip.
        var cardWithSameFigure = strip.Row.TaskCards.Find(other => other.Customer.CharacterFigure.Art == card.Customer.CharacterFigure.Art);
        if (cardWithSameFigure is { IsCompleted: false })
            strip.TaskCardPool.ReplaceCustomer(cardWithSameFigure, board.SavedTasks.ActiveTasks);
        SortBehindOtherCards(card);
        card.SetCardVisible(false);
        AddCardToStrip(card, task, CustomerArrivalType.OutOfStory);
        return card;
    }

    /// <summary>Adds the card of a timed task. It stays hidden until the alarm clock has announced it.</summary>
    public TimeLimitedTaskCardController AddTimeLimitedTaskCard(CustomerTask task)
    {
        var card = CreateTimeLimitedTaskCard(task);
        AddCardToStrip(card, task, CustomerArrivalType.RungIn);
        strip.Sorting.ScrollBackToStart().FireAndForget();
        return card;
    }

    private bool IsExpiredTimeLimitedTask(CustomerTask task)
    {
        if (task.BoardTaskType != BoardTaskType.TimeLimited)
            return false;
        bool isRunning = board.BoardData.TimeLimitedTaskData != null && board.SavedTasks.TimeLimitedTaskEntity?.IsExpired() == false;
        return !isRunning;
    }

    /// <summary>
    /// All new cards must be initialized here, so that the rewards of running features are added to the task before its card appears.
    /// </summary>
    private void InitializeCard(TaskCardController card, CustomerTask task, CustomerArrivalType entrance)
    {
        if (task.BoardTaskType != BoardTaskType.Special)
            FeaturesUsedByTasks.AddFeatureRewards([task]);
        card.Initialize(strip, task, board, entrance);
    }

    private void AddCardToStrip(TaskCardController card, CustomerTask task, CustomerArrivalType entrance)
    {
        strip.Row.Add(card);
        InitializeCard(card, task, entrance);
        customers.MarkRequiredItems();
        EventRaiser.RequestPlayerDataSave();
        strip.Sorting.Sort(card);
    }

    private TaskCardController CreateSpecialTaskCard(CustomerTask task)
    {
        var card = strip.EntryFactory.Create<TaskCardController>("TaskCard", TaskStripEntryType.SpecialTask);
        card.Customer.SetCharacter(0, board.BoardData.StoryData!.GetSpecialTaskData(task.SpecialTaskID)!.UI.CharAnimationData);
        return card;
    }

    private TimeLimitedTaskCardController CreateTimeLimitedTaskCard(CustomerTask task)
    {
        var card = strip.EntryFactory.Create<TimeLimitedTaskCardController>("TimedTaskCard", TaskStripEntryType.TimeLimitedTask);
        card.Customer.SetCharacter(task.TaskNo, board.BoardData.TimeLimitedTaskData!.TimeLimitedTaskDataUI!.CharAnimationData);
        return card;
    }

    private void SortBehindOtherCards(TaskCardController card)
    {
        var lastCard = strip.Row.TaskCards.OrderBy(other => other.SortOrderWithinType).LastOrDefault();
        if (lastCard == null)
            card.SetSortOrder(strip.EntryFactory.GetSortOrderOfType(TaskStripEntryType.DefaultTask), 0);
        else
            card.SetSortOrder(lastCard.SortOrderOfType, lastCard.SortOrderWithinType + 1);
    }

    // Returns the figures of the current special and timed tasks, which ordinary customers should not use. No figures are reserved for
    // later tasks, so that the player recognizes most tasks by their customer.
    private List<string?> GetFiguresOfSpecialAndTimedTasks() =>
        board.SavedTasks.ActiveTasks.ConvertAll(task =>
            task.BoardTaskType switch
            {
                BoardTaskType.Special => board.BoardData.StoryData?.GetSpecialTaskData(task.SpecialTaskID)?.UI.CharAnimationData,
                BoardTaskType.TimeLimited => board.BoardData.TimeLimitedTaskData?.TimeLimitedTaskDataUI?.CharAnimationData,
                _ => null,
            }
        );
}

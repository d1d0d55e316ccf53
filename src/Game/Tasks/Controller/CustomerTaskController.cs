namespace RibbonRoom;

/// <summary>The customers above the board: adds their task cards, and keeps them up to date.</summary>
public partial class CustomerTaskController : GameComponent, ITaskCustomers
{
    private const float SecondsBetweenChecksForShortTask = 0.5f;

    private TaskStripController _taskStrip = null!;
    private BoardController? _board;
    private float _secondsSinceCheckForShortTask;

    public ShortTasks ShortTasks { get; private set; } = null!;

    public TaskCardFactory CardFactory { get; private set; } = null!;

    /// <summary>Null until the board is initialized.</summary>
    public TaskCompletionSequence? Completion { get; private set; }

    /// <summary>The task cards in the order of the strip.</summary>
    public List<TaskCardController> TaskCards => _taskStrip.Row.TaskCards;

    public void Initialize(BoardController board, Action<bool>? onBoardCanBeShown)
    {
        _board = board;
        ShortTasks = new(board.Session, board.Grid, this);
        CardFactory = new(board.Session, _taskStrip, this);
        Completion = new(board, _taskStrip, this);
        bool mustTasksWaitForXpCorrection = !board.IsEventBoard && CurrentGame.IsXpCorrectionPending;
        if (mustTasksWaitForXpCorrection)
        {
            // The task cards can only be added after the player's XP was corrected. This happens when the board is shown, so the board must
            // not wait for the cards.
            onBoardCanBeShown?.Invoke(true);
            return;
        }
        InitializeTaskCards(onBoardCanBeShown).FireAndForget();
    }

    /// <summary>Compares all cards with the player's items now, and not only at the end of the frame.</summary>
    public void UpdateTaskCards(TaskStripSortTiming sortTiming = TaskStripSortTiming.No) =>
        TaskCards.ForEach(card => card.UpdateGoalViewsAndSortOrder(sortTiming));

    /// <summary>Marks the items on the board that the open tasks require.</summary>
    public void MarkRequiredItems() => _board?.ItemMarks.UpdateItemsRequiredByTasks();

    public bool IsItemNeededForTask(ItemEntity itemEntity) => TaskCards.Exists(card => card.CustomerTask.RequiresItem(itemEntity));

    protected override void OnCreate()
    {
        base.OnCreate();
        _taskStrip = Node.GetComponent<TaskStripController>()!;
    }

    protected override void UpdateEveryFrame()
    {
        if (!_board.IsAlive())
            return;
        if (_secondsSinceCheckForShortTask > SecondsBetweenChecksForShortTask)
        {
            _secondsSinceCheckForShortTask = 0;
            ShortTasks.AddTaskIfDue();
        }
        else
        {
            _secondsSinceCheckForShortTask += Time.DeltaSeconds;
        }
    }

    private async Task InitializeTaskCards(Action<bool>? onBoardCanBeShown)
    {
        try
        {
            CurrentGame.GeneratedTasks?.Initialize(_board is { IsEventBoard: false } ? _board : null);
            await AddAndRevealMissingTaskCards(CustomerArrivalType.WithBoard);
        }
        finally
        {
            if (!IsDestroyed)
                onBoardCanBeShown?.Invoke(true);
        }
    }

    private void MarkRequiredItemsAsSeen() => TaskCards.ForEach(card => FeaturesUsedByTasks.MarkRequiredItemsAsSeen(card.CustomerTask));
}

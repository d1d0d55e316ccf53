namespace RibbonRoom;

public partial class CustomerTaskController : TaskStripEntry, ITaskCustomers
{
    private const float SecondsBetweenChecksForShortTask = 0.5f;

    private TaskStripController _taskStrip = null!;
    private BoardSession? _board;
    private HotSalesHandler? _hotSalesHandler;
    private float _secondsSinceCheckForShortTask;

    public DoneButtonHintHandler DoneButtonHintHandler { get; private set; } = null!;

    /// <summary>The task cards in the order of the strip.</summary>
    public List<TaskCardController> TaskCards => _taskStrip.GetTaskCards();

    public void Initialize(BoardSession board, Action<bool>? onBoardCanBeShown)
    {
        _hotSalesHandler = HotSalesHandler.Current;
        _board = board;
        DoneButtonHintHandler.PlayerSave = board.PlayerSave;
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

    public BoardController? GetBoardController() => _taskStrip.BoardController;

    public bool CanPlayerScrollTaskStrip() => _taskStrip.CanPlayerScrollTaskStrip();

    public TaskCardController? FindCardMeantByTap(TaskCardController tappedCard) => _taskStrip.FindCardMeantByTap(tappedCard);

    public void SortTaskStrip(bool isImmediate, TaskStripEntry? entryToScrollTo = null) =>
        _taskStrip.SortEntries(entryToScrollTo, isImmediate);

    public void UpdateTaskCards() => TaskCards.ForEach(card => card.UpdateGoalViewsAndSortOrder());

    public bool IsItemNeededForTask(ItemEntity itemEntity) => TaskCards.Exists(card => card.CustomerTask.RequiresItem(itemEntity));

    public bool IsItemDeliverable(ItemEntity item) =>
        TaskCards.Exists(card => card.AreGoalsSatisfied && card.CustomerTask.RequiresItem(item));

    public bool IsGoalItemOnHotSale(TaskGoal goal) =>
        _hotSalesHandler != null && _hotSalesHandler.TryFindSlotWithItem(goal.ToSavedItem(), out var slot) && slot.IsInStock();

    public DoneButtonHintHandler.DoneButtonHint UpdateDoneButtonHint(float elapsedSeconds) =>
        CurrentGame.IsBoardShown ? DoneButtonHintHandler.UpdateHint(elapsedSeconds) : default;

    protected override void OnCreate()
    {
        base.OnCreate();
        _taskStrip = Node.GetComponent<TaskStripController>()!;
        DoneButtonHintHandler = new(this);
    }

    protected override void UpdateEveryFrame()
    {
        if (_board == null || !GetBoardController().IsAlive())
            return;
        if (ActiveTutorialStepConfig != null)
            DoneButtonHintHandler.ResetHint();
        if (_secondsSinceCheckForShortTask > SecondsBetweenChecksForShortTask)
        {
            _secondsSinceCheckForShortTask = 0;
            AddShortTaskIfDue();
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
            FeaturesUsedByTasks.GeneratedTaskHandler?.Initialize(CurrentGame.ShownBoard is { IsEventBoard: false } board ? board : null);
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

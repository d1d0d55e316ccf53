/*
 * Holds the board data that the task code shares, starts the creation of the cards and answers
 * questions about them. OnCreate must run before Initialize, which already uses the hint handler
 * made there. Initialize stores the entities and normally starts InitializeTaskCards in the
 * background. From then on UpdateEveryFrame resets hints during tutorials and polls for short
 * tasks.
 */
namespace RibbonRoom;

/// <summary>Owns the task cards: creates a card for each open task, and runs the completion of tasks.</summary>
public partial class BoardTaskController : TaskStripElement
{
    private const float ShortTaskCheckSeconds = 0.5f;

    private TaskStripController _taskStrip = null!;
    /// <summary>
    /// Null until Initialize has run, so it also tells the other methods whether there is a board
    /// to work with.
    /// </summary>
    private BoardEntity? _boardEntity;
    /// <summary>
    /// Null on the main board. When set, its tasks replace the player's in GetBoardTaskEntity.
    /// </summary>
    private EventEntity? _eventEntity;
    private BoardData _boardData = null!;
    private HotSalesHandler? _hotSalesHandler;
    private float _secondsSinceShortTaskCheck;

    public DoneButtonHintHandler DoneButtonHintHandler { get; private set; } = null!;

    /// <summary>The task cards in the order of the strip.</summary>
    public List<TaskCardController> TaskCards => _taskStrip.GetTaskCards();

    public void Initialize(BoardEvents.BoardInitialized e, Action<bool>? callback)
    {
        _hotSalesHandler = HotSalesHandler.Current;
        _boardEntity = e.BoardEntity;
        _eventEntity = e.EventEntity;
        _boardData = e.BoardData;
        DoneButtonHintHandler.BoardEntity = e.BoardEntity;
        if (_eventEntity == null && MasterController.Instance is { IsRolloutXpFixPending: true })
        {
            // The XP fix runs when the board is first shown, and the screens appear only after this callback. So the callback cannot wait
            // for the cards.
            callback?.Invoke(true);
            // No cards exist yet on this path. The handler of FillTasksAfterXpBalanceChange starts
            // InitializeTaskCards, with a null callback because this one has already been called.
            return;
        }
        InitializeTaskCards(callback).FireAndForget();
    }

    public BoardTaskEntity GetBoardTaskEntity() => _eventEntity?.BoardTask ?? _boardEntity!.BoardTask;

    public BoardController? GetBoard() => _taskStrip.BoardController;

    public bool CanPlayerScroll() => _taskStrip.CanPlayerScroll();

    public void SortTaskStrip(bool isImmediate, TaskStripElement? elementToFocus = null) =>
        _taskStrip.SortElements(elementToFocus, isImmediate);

    public void UpdateTaskCards() => TaskCards.ForEach(card => card.UpdateGoals());

    public bool IsNeededForTask(ItemEntity itemEntity) => TaskCards.Exists(card => card.BoardTaskItem.AcceptsItem(itemEntity));

    /// <summary>
    /// Stricter than IsNeededForTask: the card that accepts the item must itself be deliverable.
    /// </summary>
    public bool IsDeliverable(ItemEntity item) => TaskCards.Exists(card => card.IsDeliverable && card.BoardTaskItem.AcceptsItem(item));

    public bool HasHotSale(BoardTaskGoal goal) =>
        _hotSalesHandler != null && _hotSalesHandler.TryFindSlot(goal.ToSavedItemInfo(), out var slot) && slot.IsInStock();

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
        // SpawnShortTaskIfDue relies on this check, as it reads _boardEntity without testing it.
        if (_boardEntity == null || !GetBoard().IsAlive())
            return;
        // Resetting in each frame of a tutorial step keeps a hint from building up beside it.
        if (ActiveTutorialStepConfig != null)
            DoneButtonHintHandler.ResetHint();
        // Time is added only in frames without a check, and exactly 0.5 is not enough. With frames
        // of 0.25 seconds the sum goes 0.25, 0.5, 0.75, and the fourth frame checks.
        if (_secondsSinceShortTaskCheck > ShortTaskCheckSeconds)
        {
            _secondsSinceShortTaskCheck = 0;
            SpawnShortTaskIfDue();
        }
        else
        {
            _secondsSinceShortTaskCheck += Time.DeltaSeconds;
        }
    }

    /// <summary>
    /// The callback sits in the finally block, so whoever waits for it continues even if creating
    /// the cards fails. It gets true in either case, and is skipped only when this controller has
    /// been destroyed.
    /// </summary>
    private async Task InitializeTaskCards(Action<bool>? callback)
    {
        try
        {
            TaskServices.GeneratedTaskHandler?.Initialize();
            await AddMissingCards(CustomerEntrance.WithBoard);
        }
        finally
        {
            if (!IsDestroyed)
                callback?.Invoke(true);
        }
    }

    private void MarkGoalsAsSeen() => TaskCards.ForEach(card => TaskServices.MarkGoalsAsSeen(card.BoardTaskItem));
}

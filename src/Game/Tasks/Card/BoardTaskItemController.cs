/*
 * Binds a reusable card to one task and keeps it up to date. InitializeTaskItem replaces _data,
 * builds the goal views and the pay, then counts the goals or plays the entry, as the Entrance
 * asks. After that, events from the bus redraw the pay or recount the goals, but only while
 * IsShowingTask holds. The other parts of the class share _data: goal counting writes IsDoneable,
 * serving writes IsCompleted, and the animations write the customer's state.
 */
namespace RibbonRoom;

/// <summary>A task's card: the customer, the items wanted, the rewards and the done button.</summary>
public partial class BoardTaskItemController
    : ScrollableItem,
        IEventReceiver<EntityUpdateEvent.BoardItemStatusChange>,
        IEventReceiver<TaskEvent.PayChanged>,
        IEventReceiver<MetaEvent.ActiveSeasonStatusChange>,
        IEventReceiver<ItemRewardConvertEvent.UpdateRewardImages>
{
    private const int CardToRead = 3;

    public Node TaskContainerRect = null!;
    public Node GoalParent = null!;
    public Picture TaskStandImage = null!;
    public Node DoneFrame = null!;
    public Node DoneUI = null!;
    public Button DoneButton = null!;
    public Node CoinAppearParent = null!;
    public Group Visibility = null!;
    public DebugLayer DebugLayer = null!;
    public BoardTaskItemCurrencyPanelView BoardTaskItemCurrencyPanelView = null!;

    /// <summary>What the card grows by for each goal beyond the second.</summary>
    public float GoalPitch;

    private BoardTaskItemControllerData _data = new();
    private BoardTaskController _boardTaskController = null!;
    /// <summary>
    /// Null off the event boards. When set, goals are counted on it instead of on BoardEntity, and
    /// tasks that can be done rank by XP instead of coins.
    /// </summary>
    private EventEntity? _eventEntity;

    /// <summary>
    /// Grows and is not cut back, so it may hold hidden views from an earlier task; its count is
    /// not the number of goals.
    /// </summary>
    public List<TaskGoalView> GoalUIList { get; private set; } = [];

    public BoardTaskItem BoardTaskItem => _data.Task;

    public BoardTaskType BoardTaskType => _data.Task.BoardTaskType;

    public int ActiveCharAnimationIndex { get; private set; }

    public bool IsCompleted => _data.IsCompleted;

    /// <summary>
    /// The stored flag stays true after serving, because a completed card is not counted again;
    /// hence the second test.
    /// </summary>
    public bool IsDoneable => _data.IsDoneable && !_data.IsCompleted;

    protected BoardEntity BoardEntity { get; private set; } = null!;

    protected BoardData BoardData { get; private set; } = null!;

    /// <summary>
    /// Needs story data that knows the task's SpecialTaskID, so ask for it on special tasks only.
    /// </summary>
    private SpecialTaskData Chapter => BoardData.StoryData!.GetSpecialTaskData(BoardTaskItem.SpecialTaskID)!;

    // Cards in the pool hear the bus too.
    private bool IsShowingTask => _data.IsParametersInitialized && Node.Active;

    public void InitializeTaskItem(
        BoardTaskController boardTaskController,
        BoardTaskItem boardTaskItem,
        BoardEntity boardEntity,
        EventEntity? eventEntity,
        BoardData boardData,
        Entrance entrance
    )
    {
        (_boardTaskController, BoardEntity, _eventEntity, BoardData) = (boardTaskController, boardEntity, eventEntity, boardData);
        // Comes before the calls below, which read the task from it. The fresh object also drops
        // the former task's done, completed and animation states, so the new one starts from
        // CharState.None.
        _data = new() { Task = boardTaskItem, IsParametersInitialized = true };
        (DebugLayer.Text.Text, DebugLayer.Text.Color) = Describe(boardTaskItem);
        ShowGoalViews(BoardTaskType == BoardTaskType.Special ? 1 : boardTaskItem.GetGoals().Count);
        ShowPay();
        if (entrance != Entrance.OutOfStory)
            TaskAnalytics.SendShown(boardTaskItem, boardEntity, eventEntity);
        // The two hidden entrances start no animation here. AppearAnimFinished stays false for
        // them, so the customer cannot go to rest until an entry has played or PlayIdleAnimation
        // is called. The other two run the entry, but the stand rises from flat only for Walking
        // off an event board.
        if (entrance == Entrance.OutOfStory)
            UpdateGoalUI(Reorder.AtOnce);
        else if (entrance == Entrance.RungIn)
            UpdateGoalUI();
        else
            PerformInitAnimations(eventEntity == null && entrance == Entrance.Walking);
        OnTaskInitialized(entrance);
    }

    /// <summary>
    /// Clears IsParametersInitialized, so a card in the pool ignores events until it gets its next
    /// task.
    /// </summary>
    public void ResetData() => _data = new();

    public void SetVisibility(bool isVisible) => (Visibility.Alpha, Visibility.BlocksPointer) = (isVisible ? 1 : 0, isVisible);

    public bool IsEvent() => BoardData.IsEvent();

    /// <summary>
    /// True means that this is the card the tutorial waits for and a step was asked for, not that
    /// one has opened.
    /// </summary>
    public bool TriggerTutorialSteps()
    {
        if (IsEvent() || BoardTaskItem.TaskNo != CardToRead)
            return false;
        TutorialController.OpenTutorialStepIfAny(delay: 0.6f);
        return true;
    }

    private void ShowPay()
    {
        if (BoardTaskType == BoardTaskType.Special)
            BoardTaskItemCurrencyPanelView.ShowChapterReward(Chapter);
        else
            BoardTaskItemCurrencyPanelView.ShowRewards(BoardTaskItem, BoardData);
    }

    public void OnEvent(EntityUpdateEvent.BoardItemStatusChange e)
    {
        if (e.UpdateBoardTask)
            ArrangeAllUIAndAnimations();
    }

    public void OnEvent(TaskEvent.PayChanged e)
    {
        // Who has been served takes away what she has promised.
        if (IsShowingTask && !IsCompleted)
            ShowPay();
    }

    /// <summary>
    /// Calls the handler directly instead of raising the event, so this card alone redraws and the
    /// bus hears nothing.
    /// </summary>
    public void OnEvent(MetaEvent.ActiveSeasonStatusChange e) => OnEvent(new TaskEvent.PayChanged());

    public void OnEvent(ItemRewardConvertEvent.UpdateRewardImages e) => OnEvent(new TaskEvent.PayChanged());

    protected override void OnCreate()
    {
        base.OnCreate();
        // Subscribed here and not in InitializeTaskItem, which runs for each task and would add
        // another handler every time.
        DoneButton.Clicked += DoneClicked;
        TopMask.Enabled = false;
    }

    /// <summary>The card shows its new task.</summary>
    protected virtual void OnTaskInitialized(Entrance entrance) { }

    /// <summary>The card's label for testers.</summary>
    private static (string Text, Color Color) Describe(BoardTaskItem task) =>
        task.BoardTaskType switch
        {
            BoardTaskType.Sweeper => ($"SW{task.TaskNo}", Color.Parse("#FFEB04")),
            BoardTaskType.Short => ($"DT{task.TaskNo}", Color.Parse("#0000FF")),
            BoardTaskType.GemIndex => ($"GI{task.TaskNo}", Color.Parse("#00FFFF")),
            _ => ($"{task.TaskNo}", Color.Parse(task.PreCondition ? "#FF0000" : "#FF00FF")),
        };

    private void ArrangeAllUIAndAnimations()
    {
        if (!IsShowingTask)
            return;
        // Must run first: RestingState reads the IsDoneable that this count sets, and would
        // otherwise choose between Idle and Happy from the old result.
        UpdateGoalUI(Reorder.WhenFree);
        SetCharAnim(RestingState);
    }

    /// <summary>What a card knows about its present task; it is replaced whole when the card goes back to the pool.</summary>
    private sealed class BoardTaskItemControllerData
    {
        public BoardTaskItem Task = new();
        public bool IsParametersInitialized;
        public bool IsDoneable;
        public bool IsCompleted;
        public CharState AnimationState;
        /// <summary>
        /// Set by PlayIdleAnimation at the end of an entry; until then SetCharAnim refuses Idle and
        /// Happy.
        /// </summary>
        public bool AppearAnimFinished;
    }
}

/// <summary>How a customer comes onto the strip.</summary>
public enum Entrance
{
    /// <summary>She stands there as the board opens.</summary>
    WithBoard,
    Walking,

    /// <summary>Hidden, until a clock has rung for her.</summary>
    RungIn,

    /// <summary>Hidden, until she has flown here from the popup with her story.</summary>
    OutOfStory,
}

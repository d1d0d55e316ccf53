namespace RibbonRoom;

public partial class TaskCardController
    : TaskStripEntry,
        IEventReceiver<BoardEvents.BoardItemsChanged>,
        IEventReceiver<PlayerDataEvents.InventoryUpdated>,
        IEventReceiver<CustomerTaskEvents.TaskRewardsChanged>,
        IEventReceiver<HomeScreenEvents.ActiveSeasonChanged>,
        IEventReceiver<ItemRewardConversionEvents.UpdateRewardImages>
{
    private const int TaskNumberWithCardTutorial = 3;

    public Node ContentNode = null!;
    public Node GoalParent = null!;
    public Picture GoalsPanelImage = null!;
    public Node TaskReadyFrame = null!;
    public Node DoneButtonNode = null!;
    public Button DoneButton = null!;
    public Node RewardFlightOrigin = null!;
    public Group CardContentGroup = null!;
    public DebugOnlyText DebugLabel = null!;
    public TaskCardRewardsPanel RewardsPanel = null!;

    /// <summary>The additional width of the card for each goal after the second.</summary>
    public float WidthPerExtraGoal;

    private CardState _cardState = new();
    private CustomerTaskController _customerTaskController = null!;

    public List<TaskGoalView> GoalViews { get; private set; } = [];

    public CustomerTask CustomerTask => _cardState.Task;

    public BoardTaskType BoardTaskType => _cardState.Task.BoardTaskType;

    public int CharacterIndex { get; private set; }

    public bool IsCompleted => _cardState.IsCompleted;

    public bool AreGoalsSatisfied => _cardState.AreGoalsSatisfied && !_cardState.IsCompleted;

    protected BoardSession BoardSession { get; private set; } = null!;

    private BoardData BoardData => BoardSession.BoardData;

    private SpecialTaskData SpecialTask => BoardData.StoryData!.GetSpecialTaskData(CustomerTask.SpecialTaskID)!;

    // True if the card shows a task. The unused cards in the pool receive events too, but must ignore them.
    private bool IsTaskShown => _cardState.IsInitialized && Node.Active;

    public void Initialize(
        CustomerTaskController customerTaskController,
        CustomerTask task,
        BoardSession boardSession,
        CustomerArrivalType entrance
    )
    {
        _customerTaskController = customerTaskController;
        BoardSession = boardSession;
        _cardState = new() { Task = task, IsInitialized = true };
        (DebugLabel.Text.Text, DebugLabel.Text.Color) = GetDebugTextAndColor(task);
        ShowGoalViews(BoardTaskType == BoardTaskType.Special ? 1 : task.SplitIntoSingleItemGoals().Count);
        UpdateShownRewards();
        ShowGoalsAndCustomer(entrance);
        OnCardInitialized(entrance);
    }

    private void ShowGoalsAndCustomer(CustomerArrivalType entrance)
    {
        if (entrance == CustomerArrivalType.OutOfStory)
        {
            UpdateGoalViewsAndSortOrder(TaskStripSortTiming.AtOnce);
            return;
        }
        TaskAnalytics.ReportTaskShown(CustomerTask, BoardSession);
        if (entrance == CustomerArrivalType.RungIn)
            UpdateGoalViewsAndSortOrder();
        else
            UpdateGoalsAndPlayAppearAnimations(
                animatesGoalsPanelAndRewards: !BoardSession.IsEventBoard && entrance == CustomerArrivalType.Walking
            );
    }

    public void ResetCardState() => _cardState = new();

    public void SetCardVisible(bool isVisible)
    {
        CardContentGroup.Alpha = isVisible ? 1 : 0;
        CardContentGroup.BlocksPointer = isVisible;
    }

    public bool TryOpenTaskCardTutorial()
    {
        if (BoardSession.IsEventBoard || CustomerTask.TaskNo != TaskNumberWithCardTutorial)
            return false;
        TutorialController.RequestNextIntroStep(delaySeconds: 0.6f);
        return true;
    }

    private void UpdateShownRewards()
    {
        if (BoardTaskType == BoardTaskType.Special)
            RewardsPanel.ShowSpecialTaskReward(SpecialTask);
        else
            RewardsPanel.ShowRewards(CustomerTask, BoardData);
    }

    public void OnEvent(BoardEvents.BoardItemsChanged e) => UpdateGoalsAndCharacter();

    public void OnEvent(PlayerDataEvents.InventoryUpdated e)
    {
        if (IsTaskShown)
            UpdateGoalViewsAndSortOrder(TaskStripSortTiming.WhenFree);
    }

    public void OnEvent(CustomerTaskEvents.TaskRewardsChanged e)
    {
        // Does not update the rewards on the card of a completed task, which must keep showing what the player gets.
        if (IsTaskShown && !IsCompleted)
            UpdateShownRewards();
    }

    public void OnEvent(HomeScreenEvents.ActiveSeasonChanged e) => OnEvent(new CustomerTaskEvents.TaskRewardsChanged());

    public void OnEvent(ItemRewardConversionEvents.UpdateRewardImages e) => OnEvent(new CustomerTaskEvents.TaskRewardsChanged());

    protected override void OnCreate()
    {
        base.OnCreate();
        DoneButton.Clicked += OnDoneButtonClicked;
        MaskOfLeavingCharacter.Enabled = false;
    }

    /// <summary>Called when the card shows a new task.</summary>
    protected virtual void OnCardInitialized(CustomerArrivalType entrance) { }

    /// <summary>Returns the text and color of the card's label for testers.</summary>
    private static (string Text, Color Color) GetDebugTextAndColor(CustomerTask task) =>
        task.BoardTaskType switch
        {
            BoardTaskType.Sweeper => ($"SW{task.TaskNo}", Color.Parse("#FFEB04")),
            BoardTaskType.Short => ($"DT{task.TaskNo}", Color.Parse("#0000FF")),
            BoardTaskType.GemIndex => ($"GI{task.TaskNo}", Color.Parse("#00FFFF")),
            _ => ($"{task.TaskNo}", Color.Parse(task.PreCondition ? "#FF0000" : "#FF00FF")),
        };

    private void UpdateGoalsAndCharacter()
    {
        if (!IsTaskShown)
            return;
        UpdateGoalViewsAndSortOrder(TaskStripSortTiming.WhenFree);
        SetCharacterState(CharacterStateWhileWaiting);
    }

    /// <summary>The card's state for its current task. It is replaced as a whole when the card returns to the pool.</summary>
    private sealed class CardState
    {
        public CustomerTask Task = new();
        public bool IsInitialized;
        public bool AreGoalsSatisfied;
        public bool IsCompleted;
        public CharacterState CharacterState;
        public bool IsAppearAnimationFinished;
    }
}

/// <summary>How a customer appears on the strip.</summary>
public enum CustomerArrivalType
{
    /// <summary>The customer is already there when the board opens.</summary>
    WithBoard,
    Walking,

    /// <summary>For timed tasks: the card is hidden until an alarm clock has announced the customer.</summary>
    RungIn,

    /// <summary>For special tasks: the card is hidden until the customer has flown to it from the special task's popup.</summary>
    OutOfStory,
}

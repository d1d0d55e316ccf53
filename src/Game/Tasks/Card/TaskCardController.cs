namespace RibbonRoom;

/// <summary>A card on the task strip: the customer of a task, the goals and rewards of the task, and its done button.</summary>
public partial class TaskCardController
    : TaskStripEntry,
        IAnimatedOnScreenChange,
        IEventReceiver<CustomerTaskEvents.TaskRewardsChanged>,
        IEventReceiver<HomeScreenEvents.ActiveSeasonChanged>,
        IEventReceiver<ItemRewardConversionEvents.UpdateRewardImages>
{
    private const int TaskNumberWithCardTutorial = 3,
        MaxGoalsOnNarrowCard = 2;
    private const float FadeOutSeconds = 0.2f;

    public Node ContentNode = null!;
    public Picture GoalsPanelImage = null!;
    public Node TaskReadyFrame = null!;
    public Node DoneButtonNode = null!;
    public Button DoneButton = null!;
    public Node RewardFlightOrigin = null!;
    public Group CardContentGroup = null!;
    public DebugOnlyText DebugLabel = null!;
    public TaskCardCustomer Customer = null!;
    public TaskCardGoals Goals = null!;
    public TaskCardRewardsPanel RewardsPanel = null!;
    public AnimationPreset GoalsPanelAppearAnimation = null!;

    /// <summary>The additional width of the card for each goal after the second.</summary>
    public float WidthPerExtraGoal;

    private readonly OwnedItemChanges _itemChanges = new();
    private Tween? _fadeOut;
    private bool _isInitialized;

    public CustomerTask CustomerTask { get; private set; } = new();

    public BoardTaskType BoardTaskType => CustomerTask.BoardTaskType;

    public bool IsCompleted { get; private set; }

    public bool AreGoalsSatisfied => Goals.AreAllSatisfied && !IsCompleted;

    /// <summary>Only for the card of a special task.</summary>
    public SpecialTaskData SpecialTask => BoardData.StoryData!.GetSpecialTaskData(CustomerTask.SpecialTaskID)!;

    protected BoardSession BoardSession { get; private set; } = null!;

    protected TaskStripController Strip { get; private set; } = null!;

    private BoardData BoardData => BoardSession.BoardData;

    // True if the card shows a task. The unused cards in the pool receive events too, but must ignore them.
    private bool IsTaskShown => _isInitialized && Node.Active;

    private Node GoalsPanelNode => GoalsPanelImage.Node;

    public void Initialize(TaskStripController strip, CustomerTask task, BoardSession boardSession, CustomerArrivalType entrance)
    {
        Strip = strip;
        BoardSession = boardSession;
        ForgetTask();
        (CustomerTask, _isInitialized) = (task, true);
        (DebugLabel.Text.Text, DebugLabel.Text.Color) = GetDebugTextAndColor(task);
        ShowGoalsAndFitWidth();
        UpdateShownRewards();
        ShowGoalsAndCustomer(entrance);
        OnCardInitialized(entrance);
    }

    private void ShowGoalsAndFitWidth()
    {
        int goalViewCount = Goals.ShowGoals(CustomerTask, BoardSession);
        RestoreDefaultSize();
        Node.SizeRelativeToAnchors += new Vector2(Math.Max(0, goalViewCount - MaxGoalsOnNarrowCard) * WidthPerExtraGoal, 0);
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

    /// <summary>Prepares the card for a new task, or for the pool.</summary>
    public void ForgetTask()
    {
        (CustomerTask, _isInitialized, IsCompleted) = (new(), false, false);
        Customer.ForgetTask();
        Goals.ForgetTask();
    }

    public void ResetCardView()
    {
        MaskOfLeavingCharacter.Enabled = false;
        Customer.HideAtOnce();
        Goals.ResetViews();
        UpdateReadyFrameAndDoneButton(isReady: false);
        DoneButtonNode.SetActive(false);
        GoalsPanelNode.KillTweens();
        GoalsPanelNode.AnchoredPosition = Vector2.Zero;
        GoalsPanelNode.SetScale(1);
    }

    public void PlayScreenChangeAnimation(bool isAppearing)
    {
        if (ContentNode.Active)
            Customer.AppearOrHideOnScreenChange(isAppearing);
    }

    public void FadeOut()
    {
        CardContentGroup.BlocksPointer = false;
        _fadeOut = CardContentGroup.Fade(0, FadeOutSeconds);
    }

    public void SetCardVisible(bool isVisible)
    {
        _fadeOut?.Kill();
        CardContentGroup.Alpha = isVisible ? 1 : 0;
        CardContentGroup.BlocksPointer = isVisible;
    }

    public bool TryOpenTaskCardTutorial()
    {
        if (BoardSession.IsEventBoard || CustomerTask.TaskNo != TaskNumberWithCardTutorial)
            return false;
        Tutorials.RequestNextIntroStep(delaySeconds: 0.6f);
        return true;
    }

    private void UpdateShownRewards()
    {
        if (BoardTaskType == BoardTaskType.Special)
            RewardsPanel.ShowSpecialTaskReward(SpecialTask);
        else
            RewardsPanel.ShowRewards(CustomerTask, BoardData);
    }

    /// <summary>
    /// Compares the goals with the player's items. The card of a completed task stays unchanged while the items fly to it.
    /// </summary>
    public void UpdateGoalViewsAndSortOrder(TaskStripSortTiming sortTiming = TaskStripSortTiming.No)
    {
        if (!_isInitialized || IsCompleted)
            return;
        bool wasDeliverable = Goals.AreAllSatisfied;
        Goals.UpdateGoals();
        Customer.SetMood(isHappy: Goals.AreAllSatisfied);
        UpdateSortOrder(wasDeliverable, sortTiming);
        UpdateReadyFrameAndDoneButton(Goals.AreAllSatisfied);
    }

    private void UpdateSortOrder(bool wasDeliverable, TaskStripSortTiming sortTiming)
    {
        int oldOrder = SortOrderWithinType;
        bool isDeliverable = Goals.AreAllSatisfied;
        SortOrderWithinType = TaskCardSortOrder.Calculate(CustomerTask, isDeliverable, Goals.SatisfiedCount, BoardSession.IsEventBoard);

        bool hasBecomeDeliverable = isDeliverable && !wasDeliverable;
        bool hasChanged = isDeliverable != wasDeliverable || SortOrderWithinType != oldOrder;
        if (hasBecomeDeliverable)
            CurrentGame.SoundController?.PlayTaskReadySound();
        if (hasChanged && sortTiming != TaskStripSortTiming.No)
            Strip.Sorting.Sort(entryToScrollTo: hasBecomeDeliverable ? this : null, sortTiming == TaskStripSortTiming.AtOnce);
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

    /// <summary>The card shows each change of the player's items in the same frame, whatever has caused it.</summary>
    protected override void LateUpdate()
    {
        if (IsTaskShown && _itemChanges.HaveItemsChanged(BoardSession.SavedBoard))
            UpdateGoalViewsAndSortOrder(TaskStripSortTiming.WhenFree);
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

    protected void UpdateGoalsAndPlayAppearAnimations(bool animatesGoalsPanelAndRewards)
    {
        ResetCardView();
        GoalsPanelNode.Scale = new Vector2(1, animatesGoalsPanelAndRewards ? 0 : 1);
        UpdateGoalViewsAndSortOrder();
        RewardsPanel.SetPanelVisible(isVisible: true, animatesGoalsPanelAndRewards);
        GoalsPanelAppearAnimation.StartAnimation(GoalsPanelNode).OnComplete(Customer.Appear);
    }
}

/// <summary>Determines when the strip is sorted again after the position of a card has changed.</summary>
public enum TaskStripSortTiming
{
    No,

    /// <summary>Sort the strip as soon as nothing locks it.</summary>
    WhenFree,
    AtOnce,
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

/*
 * Finds out where the item for each goal of a task lies and turns that into check marks, inventory
 * and sale icons, the card's place on the strip and its ready state. UpdateGoalViewsAndSortOrder
 * does one full pass and needs an initialized card that is not completed. It draws the goals
 * first, then UpdateSortOrderAndHighlights compares the new result with the one in _cardState
 * before replacing it. ShowGoalViews supplies the views and connects their clicks to
 * OnGoalClicked.
 */
namespace RibbonRoom;

public partial class TaskCardController
{
    /// <summary>
    /// Has to be larger than any reward, because a reward is subtracted from the group's value and
    /// must not carry a task into the group before it.
    /// </summary>
    public const int SortOrderGapBetweenProgressGroups = 10000;
    private const int MaxGoalsOnNarrowCard = 2;
    private const float MinGoalImageScale = 0.7f;

    /// <summary>
    /// Returns the position of the task among the cards on the strip. Tasks that can be completed come first, starting with the highest
    /// reward. They are followed by the tasks with the most satisfied goals.
    /// </summary>
    public static int CalculateSortOrderAmongCards(CustomerTask task, bool isSatisfied, int satisfiedGoalCount, bool isEventBoard)
    {
        const int maxGoalCount = 3,
            groupOfSatisfiedTasks = 1,
            groupWithoutProgress = 10,
            groupOfOpenSpecialTasks = 11;
        // Special tasks take the two ends: 0 when satisfied, ahead of satisfied tasks with rewards
        // below 10000, and 110000 while open.
        if (task.BoardTaskType == BoardTaskType.Special)
            return isSatisfied ? 0 : groupOfOpenSpecialTasks * SortOrderGapBetweenProgressGroups;
        if (isSatisfied)
        {
            int reward = isEventBoard ? task.XP : task.CoinReward;
            return groupOfSatisfiedTasks * SortOrderGapBetweenProgressGroups - reward;
        }
        if (satisfiedGoalCount > 0)
        {
            // With one of three goals satisfied the group is 1 + (3 - 1) = 3, with two it is 2. A
            // reward of 500 coins then gives 29500 or 19500.
            int group = groupOfSatisfiedTasks + (maxGoalCount - satisfiedGoalCount);
            return group * SortOrderGapBetweenProgressGroups - task.CoinReward;
        }
        // Coins play no role without progress: these tasks share 100000, and a timed one gets
        // 99999 to stand before them.
        int orderWithoutProgress = groupWithoutProgress * SortOrderGapBetweenProgressGroups;
        return task.BoardTaskType == BoardTaskType.TimeLimited ? orderWithoutProgress - 1 : orderWithoutProgress;
    }

    /// <summary>
    /// Updates the goals after the items on the board have changed. The card of a completed task stays unchanged while the items fly to it.
    /// </summary>
    public void UpdateGoalViewsAndSortOrder(TaskStripSortTiming sortTiming = TaskStripSortTiming.No)
    {
        if (!_cardState.IsInitialized || IsCompleted)
            return;
        var goals = CustomerTask.FindItemsForGoals(BoardSession.SavedBoard);
        // Zip stops at the shorter list, so a card with one view draws only the first goal. The
        // count below therefore uses the goals, not the views.
        foreach (var ((goal, itemPlace), view) in goals.Zip(GoalViews))
            UpdateGoalView(view, goal, itemPlace);
        // Only items accessible on the board count. One in the inventory gets an icon but does not
        // make the task ready.
        int satisfiedGoalCount = goals.Count(goal => goal.Place == ItemPlaces.AccessibleOnBoard);
        bool areGoalsSatisfied = satisfiedGoalCount == goals.Count;
        UpdateSortOrderAndHighlights(areGoalsSatisfied, satisfiedGoalCount, sortTiming);
        UpdateReadyFrameAndDoneButton(areGoalsSatisfied);
    }

    /// <summary>
    /// A null place means neither a check mark nor an inventory icon.
    /// </summary>
    private void UpdateGoalView(TaskGoalView view, TaskGoal goal, ItemPlaces? itemPlace)
    {
        bool isSatisfied = itemPlace == ItemPlaces.AccessibleOnBoard;
        view.ShowWhetherSatisfied(isSatisfied);
        view.InventoryIcon.SetActive(itemPlace == ItemPlaces.Inventory);
        // A sale is only pointed out for a goal that still lacks its item on the board.
        view.SetHotSalesIconVisible(!isSatisfied && IsOnHotSale(goal.ToSavedItem()));
        UpdateGoalImage(goal, view);
    }

    /// <summary>
    /// False without a current sale, without a slot for the item, or when that slot is sold out.
    /// </summary>
    private static bool IsOnHotSale(ItemInfo item) =>
        HotSalesHandler.Current is { } hotSales && hotSales.TryFindSlotWithItem(item, out var slot) && slot.IsInStock();

    public void OnGoalClicked(int goalIndex)
    {
        var activeStep = TutorialController.ActiveStep;
        // Without a tutorial the click is handled normally; of the tutorial steps, only a goal
        // step lets it through.
        if (activeStep is not (null or TaskGoalTutorialStep))
            return;
        var goal = CustomerTask.SplitIntoSingleItemGoals().ElementAtOrDefault(goalIndex);
        if (goal == null)
        {
            LogManager.LogWarning("invalid goal click index");
            return;
        }
        SoundEffects.Play(SoundController.Sounds.ButtonPress);
        if (activeStep != null)
        {
            // Reports the step before the popup opens. The popup then gets only the item, whereas
            // a normal click also passes the goal.
            Tutorials.NotifyOfStepActionDone(activeStep.Id);
            ItemTreePopup.Open(new(goal.ItemSet, goal.ItemLevel));
        }
        else
            ItemTreePopup.Open(new(goal.ItemSet, goal.ItemLevel), goal: goal);
    }

    private void ShowGoalViews(int goalCount)
    {
        while (GoalViews.Count < goalCount)
        {
            // Declared inside the loop so that each handler captures its own index instead of a
            // shared one.
            int index = GoalViews.Count;
            GoalViews.Add(ViewFactory.Create<TaskGoalView>("TaskGoal", GoalParent));
            GoalViews[index].Button.Clicked += () => OnGoalClicked(index);
        }
        foreach (var (index, view) in GoalViews.Index())
        {
            view.Node.SetActive(index < goalCount);
        }
        // Needed before the addition below, which would otherwise widen a reused card again and
        // again. Four goals add two extra widths.
        RestoreDefaultSize();
        Node.SizeRelativeToAnchors += new Vector2(Math.Max(0, goalCount - MaxGoalsOnNarrowCard) * WidthPerExtraGoal, 0);
    }

    private void UpdateSortOrderAndHighlights(bool areGoalsSatisfied, int satisfiedGoalCount, TaskStripSortTiming sortTiming)
    {
        int oldOrder = SortOrderWithinType;
        bool wasDeliverable = _cardState.AreGoalsSatisfied;
        SortOrderWithinType = CalculateSortOrderAmongCards(CustomerTask, areGoalsSatisfied, satisfiedGoalCount, BoardSession.IsEventBoard);
        // Replaced only after the old value has been read. The customer's waiting animation and
        // the glow follow from this value.
        _cardState.AreGoalsSatisfied = areGoalsSatisfied;

        bool hasBecomeDeliverable = areGoalsSatisfied && !wasDeliverable;
        // The order can change while the ready state does not, for example when a second of three
        // goals is satisfied, and that also calls for sorting.
        bool hasChanged = areGoalsSatisfied != wasDeliverable || SortOrderWithinType != oldOrder;
        if (hasBecomeDeliverable)
            CurrentGame.SoundController?.PlayTaskReadySound();
        if (hasChanged && sortTiming != TaskStripSortTiming.No)
            _customerTaskController.SortTaskStrip(
                sortTiming == TaskStripSortTiming.AtOnce,
                entryToScrollTo: hasBecomeDeliverable ? this : null
            );
        // A ready card marks its items again on each update. A card that has just lost its
        // readiness hands the marks back to the deliverable items in general.
        if (areGoalsSatisfied)
            _customerTaskController.GetBoardController()?.ItemMarks.HighlightItemsForTask(this);
        else if (wasDeliverable)
            _customerTaskController.GetBoardController()?.ItemMarks.HighlightDeliverableItems();
    }

    private void UpdateGoalImage(TaskGoal goal, TaskGoalView view)
    {
        // Without data for the item, the view keeps the picture it had.
        if (BoardData.GetItemData(goal.ItemSet, goal.ItemLevel) is not { } item)
            return;
        float ownScale = item.OptionalGoalImageScale > MinGoalImageScale ? item.OptionalGoalImageScale : 1;
        view.SetItemSprite(item.Image, CurrentGame.GameConfig.BoardTaskGoalScaler * ownScale);
    }
}

/// <summary>Determines when the strip is sorted again after the position of a card has changed.</summary>
public enum TaskStripSortTiming
{
    No,

    /// <summary>Sort the strip as soon as nothing locks it.</summary>
    WhenFree,
    /// <summary>
    /// Passed to the strip as true, whereas WhenFree passes false.
    /// </summary>
    AtOnce,
}

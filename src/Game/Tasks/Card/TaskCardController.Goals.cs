/*
 * Compares the goals of a card's task with the items on the board and derives the goal views, the
 * card's place on the strip and the done button from the result. UpdateGoals is the entry point:
 * it hands out the counted items goal by goal, then UpdateDeliverableState stores the result,
 * sorts the strip if asked and refreshes the item highlights. ShowGoalViews has to create the
 * views beforehand, as goals without a view are counted but not drawn. Clicks on a view lead to
 * OnGoalClicked, which opens the item tree.
 */
namespace RibbonRoom;

public partial class TaskCardController
{
    /// <summary>
    /// Rewards are subtracted within a group, so the groups stay apart only while a reward is
    /// smaller than this number.
    /// </summary>
    public const int SortOrdersPerTaskGroup = 10000;
    private const int MaxGoalsOnNarrowCard = 2;
    private const float MinGoalImageScale = 0.7f;

    /// <summary>
    /// Returns the position of the task among the cards on the strip. Tasks that can be completed come first, starting with the highest
    /// reward. They are followed by the tasks with the most satisfied goals.
    /// </summary>
    public static int CalculateSortOrderAmongCards(CustomerTask task, bool isSatisfied, int progress, bool isEventBoard)
    {
        // Lower values come first. A satisfied task with a reward of 250 gets 10000 - 250 = 9750,
        // and an open special task gets 110000, behind the rest.
        const int groupOfSatisfiedTasks = 1,
            groupLimitOfTasksWithProgress = 4,
            groupWithoutProgress = 10,
            groupOfOpenSpecialTasks = 11;
        if (task.BoardTaskType == BoardTaskType.Special)
            return isSatisfied ? 0 : groupOfOpenSpecialTasks * SortOrdersPerTaskGroup;
        if (isSatisfied)
        {
            // XP ranks only the satisfied tasks of an event board; tasks in progress are ranked by
            // coins on both kinds of board.
            int reward = isEventBoard ? task.XP : task.CoinReward;
            return groupOfSatisfiedTasks * SortOrdersPerTaskGroup - reward;
        }
        if (progress > 0)
        {
            // Two satisfied goals give group 2 and one gives group 3. With a reward of 100 coins
            // that is 19900 and 29900.
            int group = groupLimitOfTasksWithProgress - progress;
            return group * SortOrdersPerTaskGroup - task.CoinReward;
        }
        int orderWithoutProgress = groupWithoutProgress * SortOrdersPerTaskGroup;
        // The 1 puts a timed task at 99999, just ahead of the other tasks without progress at
        // 100000.
        return task.BoardTaskType == BoardTaskType.TimeLimited ? orderWithoutProgress - 1 : orderWithoutProgress;
    }

    /// <summary>
    /// Updates the goals after the items on the board have changed. The card of a completed task stays unchanged while the items fly to it.
    /// </summary>
    public void UpdateGoals(TaskStripSortTiming sortTiming = TaskStripSortTiming.No)
    {
        if (!_cardState.IsInitialized || IsCompleted)
            return;
        var goals = CustomerTask.SplitIntoSingleItemGoals();
        // Shared by all goals of this one pass and built anew each time, so that no item is
        // counted for two goals.
        var remainingItemCounts = new Dictionary<(int ItemSet, int ItemLevel), int>();
        int satisfiedGoalCount = 0;
        foreach (var (index, goal) in goals.Index())
        {
            bool isSatisfied = TryTakeRemainingItem(goal, remainingItemCounts);
            if (isSatisfied)
                satisfiedGoalCount++;
            // Null if the card has fewer views than the task has goals. Such a goal still counts
            // towards the total.
            var view = GoalViews.ElementAtOrDefault(index);
            if (view != null)
                UpdateGoalView(view, goal, isSatisfied);
        }
        // Must run before the done button is updated, because it stores the IsDeliverable value
        // that the button reads.
        UpdateDeliverableState(satisfiedGoalCount == goals.Count, satisfiedGoalCount, sortTiming);
        SetDoneButtonShown(_cardState.IsDeliverable);
    }

    // If two goals require the same item, the board must contain two of them.
    private bool TryTakeRemainingItem(TaskGoal goal, Dictionary<(int ItemSet, int ItemLevel), int> remainingItemCounts)
    {
        var kind = (goal.ItemSet, goal.ItemLevel);
        // The board is counted only for the first goal of a kind. With one item and two equal
        // goals, the first sees 1 and leaves 0, and the second sees 0 and fails.
        if (!remainingItemCounts.TryGetValue(kind, out int itemCount))
            itemCount = CountGoalItemsOnBoard(goal);
        remainingItemCounts[kind] = itemCount - 1;
        return itemCount > 0;
    }

    private void UpdateGoalView(TaskGoalView view, TaskGoal goal, bool isSatisfied)
    {
        view.ShowWhetherSatisfied(isSatisfied);
        view.SetHotSalesIconVisible(!isSatisfied && _boardTaskController.IsGoalItemOnHotSale(goal));
        UpdateGoalImage(goal, view);
    }

    public void OnGoalClicked(int goalIndex)
    {
        bool isTutorialStepOpen = ActiveTutorialStepConfig != null;
        // During a tutorial, goal clicks work only in the goal chain step.
        if (isTutorialStepOpen && ActiveTutorialStepId != TutorialStepId.GoalChain)
            return;
        // The goals are read at the time of the click, because the views are kept when the card
        // gets another task. An index past the end gives null.
        var goal = CustomerTask.SplitIntoSingleItemGoals().ElementAtOrDefault(goalIndex);
        if (goal == null)
        {
            LogManager.LogWarning("invalid goal click index");
            return;
        }
        SoundEffects.Play(SoundController.Sounds.ButtonPress);
        if (isTutorialStepOpen)
        {
            Tutorials.NotifyStepDone(TutorialStepId.GoalChain);
            ItemTreePopup.Open(new(goal.ItemSet, goal.ItemLevel));
        }
        else
            ItemTreePopup.Open(new(goal.ItemSet, goal.ItemLevel), goal: goal);
    }

    /// <summary>
    /// Counts on the event's board if there is one, otherwise on the player's own board.
    /// </summary>
    private int CountGoalItemsOnBoard(TaskGoal goal) =>
        _boardWeekEntity != null
            ? _boardWeekEntity.GetUncoveredBoardItemCount(goal.ItemLevel, goal.ItemSet)
            : PlayerSave.GetUncoveredBoardItemCount(goal.ItemLevel, goal.ItemSet);

    private void ShowGoalViews(int count)
    {
        while (GoalViews.Count < count)
        {
            // A separate variable for each round, so that each click handler keeps the number of
            // its own view.
            int index = GoalViews.Count;
            GoalViews.Add(ViewFactory.Create<TaskGoalView>("TaskGoal", GoalParent));
            GoalViews[index].Button.Clicked += () => OnGoalClicked(index);
        }
        // Surplus views from a task with more goals are hidden rather than removed, which keeps
        // index and view matched.
        foreach (var (index, view) in GoalViews.Index())
        {
            view.Node.SetActive(index < count);
        }
        // The width below is added to the current size, so without this reset the card would grow
        // with each task. Three goals add one extra width, two or fewer add none.
        RestoreDefaultSize();
        Node.SizeDelta += new Vector2(Math.Max(0, count - MaxGoalsOnNarrowCard) * WidthPerExtraGoal, 0);
    }

    private void UpdateDeliverableState(bool isDeliverable, int progress, TaskStripSortTiming sortTiming)
    {
        // The old order and state must be read before they are overwritten, as sound, sorting and
        // highlights depend on the difference.
        int oldOrder = SortOrderWithinType;
        bool wasDeliverable = _cardState.IsDeliverable;
        SortOrderWithinType = CalculateSortOrderAmongCards(CustomerTask, isDeliverable, progress, _boardWeekEntity != null);
        _cardState.IsDeliverable = isDeliverable;

        bool hasBecomeDeliverable = isDeliverable && !wasDeliverable;
        bool hasChanged = isDeliverable != wasDeliverable || SortOrderWithinType != oldOrder;
        if (hasBecomeDeliverable)
            CurrentGame.SoundController?.PlayTaskReadySound();
        if (hasChanged && sortTiming != TaskStripSortTiming.No)
            _boardTaskController.SortTaskStrip(
                sortTiming == TaskStripSortTiming.AtOnce,
                elementToFocus: hasBecomeDeliverable ? this : null
            );
        // Repeated on each update while the task is deliverable, not just on the change. A card
        // that was not deliverable before either leaves the highlights alone.
        if (isDeliverable)
            _boardTaskController.GetBoardController()?.HighlightItemsForTask(this);
        else if (wasDeliverable)
            _boardTaskController.GetBoardController()?.HighlightDeliverableItems();
    }

    private void UpdateGoalImage(TaskGoal goal, TaskGoalView view)
    {
        if (BoardData.GetItemDataWithExactSetId(goal.ItemSet, goal.ItemLevel) is not { } item)
            return;
        // A scale of 0.7 or less, including an unset 0, counts as not given and becomes 1, while
        // 0.8 is used as it is.
        float ownScale = item.OptionalGoalImageScale > MinGoalImageScale ? item.OptionalGoalImageScale : 1;
        view.SetItemSprite(item.Image, MasterController.Instance!.GameConfig.BoardTaskGoalScaler * ownScale);
    }
}

/// <summary>Determines when the strip is sorted again after the position of a card has changed.</summary>
public enum TaskStripSortTiming
{
    /// <summary>
    /// The card's new order is still stored, but the strip is not asked to sort.
    /// </summary>
    No,

    /// <summary>Sort the strip as soon as nothing locks it.</summary>
    WhenFree,
    AtOnce,
}

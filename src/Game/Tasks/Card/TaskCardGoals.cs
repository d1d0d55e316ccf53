/*
 * Matches the items a task asks for with what lies on the board and shows the result on a row of
 * goal views. ShowGoals must come first, because it stores the task and board that UpdateGoals and
 * the click handlers read. UpdateGoals can then run after each board change to refresh the views
 * and both satisfaction properties. Views are kept and reused from task to task, so their number
 * can exceed the number of goals shown.
 */
namespace RibbonRoom;

/// <summary>The goals on a task card: the items that the customer wants, and which of them the player has.</summary>
public class TaskCardGoals : Component
{
    private const float MinGoalImageScale = 0.7f;

    private CustomerTask _task = new();
    private BoardSession _board = null!;

    /// <summary>The views of the goals. The card of a special task uses only the first one for all goals of the task.</summary>
    public List<TaskGoalView> Views { get; } = [];

    public int SatisfiedCount { get; private set; }

    public bool AreAllSatisfied { get; private set; }

    /// <summary>Shows the goals of a new task, all of them still open.</summary>
    /// <returns>The number of views.</returns>
    public int ShowGoals(CustomerTask task, BoardSession board)
    {
        // Clears the counts of the previous task, which would otherwise stay readable until the
        // next UpdateGoals.
        ForgetTask();
        (_task, _board) = (task, board);
        int viewCount = task.BoardTaskType == BoardTaskType.Special ? 1 : task.SplitIntoSingleItemGoals().Count;
        // The list grows but does not shrink. A card that had three goals and now has two keeps
        // its third view, which the loop below hides.
        while (Views.Count < viewCount)
        {
            // A separate variable per pass, so that each click handler keeps its own index. The
            // handler is added once, at creation, and reads the current task when clicked.
            int index = Views.Count;
            Views.Add(ViewFactory.Create<TaskGoalView>("TaskGoal", Node));
            Views[index].Button.Clicked += () => OnGoalClicked(index);
        }
        foreach (var (index, view) in Views.Index())
            view.Node.SetActive(index < viewCount);
        return viewCount;
    }

    /// <summary>Shows which of the required items are on the board now.</summary>
    public void UpdateGoals()
    {
        var goals = _task.FindItemsForGoals(_board.SavedBoard);
        // Zip stops at the shorter list, so goals without a view are skipped here but still
        // counted below.
        foreach (var ((goal, itemPlace), view) in goals.Zip(Views))
            UpdateView(view, goal, itemPlace);
        // An item in the inventory does not count. With three goals, two of them on the board and
        // one in the inventory, the count is 2 and AreAllSatisfied is false.
        SatisfiedCount = goals.Count(goal => goal.Place == ItemPlaces.AccessibleOnBoard);
        AreAllSatisfied = SatisfiedCount == goals.Count;
    }

    public void ForgetTask() => (_task, SatisfiedCount, AreAllSatisfied) = (new(), 0, false);

    public void ResetViews() => Views.ForEach(view => view.ResetGoalView());

    public void HideCheckMarks() => Views.ForEach(view => AnimationPreset.HideWithPop(view.CheckMark));

    /// <summary>
    /// An index past the end gives the last view: with one view, goal 2 maps to view 0. At least
    /// one view must exist.
    /// </summary>
    public TaskGoalView GetView(int goalIndex) => Views[Math.Min(goalIndex, Views.Count - 1)];

    public void PlayGoalDeliveredAnimation(int goalIndex)
    {
        var view = GetView(goalIndex);
        view.PlayItemDeliveredAnimation();
        VisualEffects.Play("HitBurst", view.ItemImage.Node.WorldPosition);
    }

    private void UpdateView(TaskGoalView view, TaskGoal goal, ItemPlaces? itemPlace)
    {
        bool isSatisfied = itemPlace == ItemPlaces.AccessibleOnBoard;
        view.ShowWhetherSatisfied(isSatisfied);
        view.InventoryIcon.SetActive(itemPlace == ItemPlaces.Inventory);
        view.SetHotSalesIconVisible(!isSatisfied && IsOnHotSale(goal.ToSavedItem()));
        if (_board.BoardData.GetItemData(goal.ItemSet, goal.ItemLevel) is not { } item)
            return;
        // A scale of 0.7 or less, including an unset 0, counts as 1. A scale of 0.8 is used as it
        // is.
        float ownScale = item.OptionalGoalImageScale > MinGoalImageScale ? item.OptionalGoalImageScale : 1;
        view.SetItemSprite(item.Image, CurrentGame.GameConfig.BoardTaskGoalScaler * ownScale);
    }

    private static bool IsOnHotSale(ItemInfo item) =>
        HotSalesHandler.Current is { } hotSales && hotSales.TryFindSlotWithItem(item, out var slot) && slot.IsInStock();

    private void OnGoalClicked(int goalIndex)
    {
        // During a tutorial, clicks count only in the step about task goals. That step is reported
        // as done, and the popup opens without the goal.
        var activeStep = Tutorials.ActiveStep;
        if (activeStep is not (null or TaskGoalTutorialStep))
            return;
        var goal = _task.SplitIntoSingleItemGoals().ElementAtOrDefault(goalIndex);
        if (goal == null)
        {
            LogManager.LogWarning("invalid goal click index");
            return;
        }
        SoundEffects.Play(SoundController.Sounds.ButtonPress);
        if (activeStep != null)
        {
            Tutorials.NotifyOfStepActionDone(activeStep.Id);
            ItemTreePopup.Open(new(goal.ItemSet, goal.ItemLevel));
        }
        else
            ItemTreePopup.Open(new(goal.ItemSet, goal.ItemLevel), goal: goal);
    }
}

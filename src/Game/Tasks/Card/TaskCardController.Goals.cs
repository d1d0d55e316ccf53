namespace RibbonRoom;

public partial class TaskCardController
{
    public const int SortOrderStep = 10000;
    private const int GoalCountOfNarrowCard = 2;
    private const float MinGoalImageScale = 0.7f;

    /// <summary>
    /// The strip sorts by this: tasks that can be done come first, the richest ahead, then those that are furthest along.
    /// Among those that have nothing yet, the customer in a hurry stands in front.
    /// </summary>
    public static int CalculateOrderWithinType(BoardTaskItem task, bool isSatisfied, int progress, bool isEventBoard) =>
        task.BoardTaskType == BoardTaskType.Special ? (isSatisfied ? 0 : 11 * SortOrderStep)
        : isSatisfied ? SortOrderStep - (isEventBoard ? task.XP : task.CoinReward)
        : progress > 0 ? SortOrderStep * (4 - progress) - task.CoinReward
        : 10 * SortOrderStep - (task.BoardTaskType == BoardTaskType.TimeLimited ? 1 : 0);

    /// <summary>Counts the board's items again. A completed card stays as it is while they fly into it.</summary>
    public void UpdateGoals(StripSortTiming reorder = StripSortTiming.No)
    {
        if (!_state.IsInitialized || IsCompleted)
            return;
        var goals = BoardTaskItem.GetSingleItemGoals();
        var remaining = new Dictionary<(int, int), int>();
        int progress = 0;
        foreach (var (index, goal) in goals.Index())
        {
            var kind = (goal.ItemSet, goal.ItemLevel);
            int held = remaining.TryGetValue(kind, out int left)
                ? left
                : _eventEntity?.GetActiveBoardItemCount(goal.ItemLevel, goal.ItemSet)
                    ?? BoardEntity.GetActiveBoardItemCount(goal.ItemLevel, goal.ItemSet);
            remaining[kind] = held - 1;
            progress += held > 0 ? 1 : 0;
            if (GoalViews.ElementAtOrDefault(index) is not { } view)
                continue;
            view.SetSatisfied(held > 0);
            view.ShowHotSalesIcon(held <= 0 && _boardTaskController.HasHotSale(goal));
            UpdateGoalImage(goal, view);
        }
        UpdateDeliverableState(progress == goals.Count, progress, reorder);
        ShowDoneButton(_state.IsDeliverable);
    }

    public void OnGoalClicked(int goalIndex)
    {
        bool inLesson = ActiveTutorialStepConfig != null;
        if (inLesson && ActiveTutorialStepId != TutorialStepId.GoalChain)
            return;
        if (BoardTaskItem.GetSingleItemGoals().ElementAtOrDefault(goalIndex) is not { } goal)
        {
            LogManager.LogWarning("invalid goal click index");
            return;
        }
        SoundEffects.Play(SoundController.Sounds.ButtonPress);
        if (inLesson)
        {
            Lessons.NotifyStepDone(TutorialStepId.GoalChain);
            ItemTreePopup.Open(new(goal.ItemSet, goal.ItemLevel));
        }
        else
            ItemTreePopup.Open(new(goal.ItemSet, goal.ItemLevel), goal: goal);
    }

    private void ShowGoalViews(int count)
    {
        while (GoalViews.Count < count)
        {
            int index = GoalViews.Count;
            GoalViews.Add(Views.Create<TaskGoalView>("TaskGoal", GoalParent));
            GoalViews[index].Button.Clicked += () => OnGoalClicked(index);
        }
        foreach (var (index, view) in GoalViews.Index())
        {
            view.Node.SetActive(index < count);
        }
        RestoreDefaultSize();
        Node.SizeDelta += new Vector2(Math.Max(0, count - GoalCountOfNarrowCard) * WidthPerExtraGoal, 0);
    }

    private void UpdateDeliverableState(bool isSatisfied, int progress, StripSortTiming reorder)
    {
        var (oldOrder, wasSatisfied) = (OrderWithinType, _state.IsDeliverable);
        OrderWithinType = CalculateOrderWithinType(BoardTaskItem, isSatisfied, progress, _eventEntity != null);
        _state.IsDeliverable = isSatisfied;
        if (isSatisfied && !wasSatisfied)
        {
            CurrentGame.SoundController?.PlayTaskReadySound();
            if (reorder != StripSortTiming.No)
                _boardTaskController.SortTaskStrip(reorder == StripSortTiming.AtOnce, this);
        }
        else if (reorder != StripSortTiming.No && (OrderWithinType != oldOrder || wasSatisfied != isSatisfied))
        {
            _boardTaskController.SortTaskStrip(reorder == StripSortTiming.AtOnce);
        }
        if (isSatisfied)
            _boardTaskController.GetBoard()?.HighlightItemsForTask(this);
        else if (wasSatisfied)
            _boardTaskController.GetBoard()?.HighlightDeliverableCells();
    }

    private void UpdateGoalImage(BoardTaskGoal goal, TaskGoalView view)
    {
        if (BoardData.GetExactItemData(goal.ItemSet, goal.ItemLevel) is not { } item)
            return;
        float ownScale = item.OptionalGoalImageScale > MinGoalImageScale ? item.OptionalGoalImageScale : 1;
        view.SetItemSprite(item.Image, MasterController.Instance!.GameConfig.BoardTaskGoalScaler * ownScale);
    }
}

/// <summary>Whether the strip sorts itself anew when a card has another rank.</summary>
public enum StripSortTiming
{
    No,

    /// <summary>Not while something holds the strip still.</summary>
    WhenFree,
    AtOnce,
}

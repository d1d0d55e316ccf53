/*
 * Compares a task's goals with the items on the board and turns the result into ticks, a done
 * state and a place in the strip. ShowGoalViews prepares the views when a card gets its task;
 * UpdateGoalUI then counts and passes the totals to ArrangeTaskDoneStatus. That method stores
 * _data.IsDoneable and InternalOrder, and asks the board task controller for a new sort and the
 * board for new lighting. Clicks on a goal open the item tree.
 */
namespace RibbonRoom;

public partial class BoardTaskItemController
{
    /// <summary>
    /// Width of one band of ranks, where a lower rank stands further ahead. For a pay of 300 coins,
    /// a task that can be done gets 9700, one with two goals met but not done 19700, with one goal
    /// met 29700. With nothing met it is 100000, or 99999 if time-limited. A special task gets 0 or
    /// 110000. Pay must stay below this width, or a task slips into the band ahead.
    /// </summary>
    public const int TaskPoint = 10000;
    private const int GoalsOfNarrowCard = 2;
    private const float SmallestGoalImageScale = 0.7f;

    /// <summary>
    /// The strip sorts by this: tasks that can be done come first, the richest ahead, then those that are furthest along.
    /// Among those that have nothing yet, the customer in a hurry stands in front.
    /// </summary>
    public static int GetOrderingValue(BoardTaskItem task, bool isSatisfied, int progress, bool isEventBoard) =>
        task.BoardTaskType == BoardTaskType.Special ? (isSatisfied ? 0 : 11 * TaskPoint)
        : isSatisfied ? TaskPoint - (isEventBoard ? task.XP : task.CoinReward)
        : progress > 0 ? TaskPoint * (4 - progress) - task.CoinReward
        : 10 * TaskPoint - (task.BoardTaskType == BoardTaskType.TimeLimited ? 1 : 0);

    /// <summary>Counts the board's items again. A completed card stays as it is while they fly into it.</summary>
    public void UpdateGoalUI(Reorder reorder = Reorder.No)
    {
        if (!_data.IsParametersInitialized || IsCompleted)
            return;
        var goals = BoardTaskItem.GetGoals();
        // Items left for each kind, so that one item cannot meet two goals. If two goals want the
        // same kind and the board has one, the first reads 1 and leaves 0, and the second is not
        // met. The board is asked once per kind.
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
            // Comes after the progress is added, because a special card has one view for all its
            // goals and those without a view must still count.
            if (GoalUIList.ElementAtOrDefault(index) is not { } view)
                continue;
            view.SetSatisfied(held > 0);
            view.SetHotSalesIcon(held <= 0 && _boardTaskController.IsOpenHotSalesIcon(goal));
            ArrangeGoalUIScale(goal, view);
        }
        // Sets the _data.IsDoneable that the next line reads, so the order matters.
        ArrangeTaskDoneStatus(progress == goals.Count, progress, reorder);
        ArrangeDoneUIActiveNess(_data.IsDoneable);
    }

    public void GoalUIClicked(int goalIndex)
    {
        // During a tutorial step clicks are ignored, except in the GoalChain step, which is
        // finished before the popup opens.
        bool inLesson = ActiveTutorialStepConfig != null;
        if (inLesson && ActiveIndex != TutorialIndex.GoalChain)
            return;
        if (BoardTaskItem.GetGoals().ElementAtOrDefault(goalIndex) is not { } goal)
        {
            LogManager.LogWarning("invalid goal click index");
            return;
        }
        SoundRaiser.Raise(SoundController.Sounds.ButtonPress);
        if (inLesson)
        {
            Lessons.Finish(TutorialIndex.GoalChain);
            ItemTreePopup.Open(new(goal.ItemSet, goal.ItemLevel));
        }
        else
            ItemTreePopup.Open(new(goal.ItemSet, goal.ItemLevel), goal: goal);
    }

    private void ShowGoalViews(int count)
    {
        while (GoalUIList.Count < count)
        {
            // A local copy for the click handler: reading GoalUIList.Count inside it would give
            // the count at the time of the click. Views are kept and hidden when not needed, so
            // each index stays true and each handler is added once.
            int index = GoalUIList.Count;
            GoalUIList.Add(Views.Create<TaskGoalView>("TaskGoal", GoalParent));
            GoalUIList[index].Button.Clicked += () => GoalUIClicked(index);
        }
        foreach (var (index, view) in GoalUIList.Index())
        {
            view.Node.SetActive(index < count);
        }
        // The next line adds to the present size, so a reused card would grow with each task
        // without this. Four goals add two pitches; one or two add none.
        SetDefaultSize();
        Node.SizeDelta += new Vector2(Math.Max(0, count - GoalsOfNarrowCard) * GoalPitch, 0);
    }

    private void ArrangeTaskDoneStatus(bool isSatisfied, int progress, Reorder reorder)
    {
        // The old values are taken before they are overwritten, since what follows depends on the
        // change and not on the new state alone.
        var (oldOrder, wasSatisfied) = (InternalOrder, _data.IsDoneable);
        InternalOrder = GetOrderingValue(BoardTaskItem, isSatisfied, progress, _eventEntity != null);
        _data.IsDoneable = isSatisfied;
        if (isSatisfied && !wasSatisfied)
        {
            CurrentGame.Sound?.PlayTaskGoSound();
            if (reorder != Reorder.No)
                _boardTaskController.RefreshScrollableArea(reorder == Reorder.AtOnce, this);
        }
        else if (reorder != Reorder.No && (InternalOrder != oldOrder || wasSatisfied != isSatisfied))
        {
            _boardTaskController.RefreshScrollableArea(reorder == Reorder.AtOnce);
        }
        // Lights the items at each count while the task can be done, as they may have moved. When
        // it has just stopped being so, the lighting is worked out again for the board.
        if (isSatisfied)
            _boardTaskController.GetBoard()?.LightItemsFor(this);
        else if (wasSatisfied)
            _boardTaskController.GetBoard()?.LightDoneableCells();
    }

    private void ArrangeGoalUIScale(BoardTaskGoal goal, TaskGoalView view)
    {
        if (BoardData.GetExactItemData(goal.ItemSet, goal.ItemLevel) is not { } item)
            return;
        // A scale of 0.7 or less counts as not set and becomes 1, while 0.85 is used as it is.
        float ownScale = item.OptionalGoalImageScale > SmallestGoalImageScale ? item.OptionalGoalImageScale : 1;
        view.InitSprite(item.Image, MasterController.Instance!.GameConfig.BoardTaskGoalScaler * ownScale);
    }
}

/// <summary>Whether the strip sorts itself anew when a card has another rank.</summary>
public enum Reorder
{
    No,

    /// <summary>Not while something holds the strip still.</summary>
    WhenFree,
    AtOnce,
}

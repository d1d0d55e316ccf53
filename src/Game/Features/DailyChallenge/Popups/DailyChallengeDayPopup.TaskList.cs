using State = RibbonRoom.DailyChallengeTaskState;

namespace RibbonRoom;

// The list of the day's tasks: its order, and how it appears.
public sealed partial class DailyChallengeDayPopup
{
    private void AddTaskRows()
    {
        foreach (var task in Day.DayConfig.GetAllTasks())
            AddTaskRow(task);
        SortTaskRowsAndUpdateVisibility();
    }

    private void AddTaskRow(DailyChallengeTaskConfig task)
    {
        var row = ViewFactory.Create<DailyChallengeTaskRow>(nameof(DailyChallengeTaskRow), TaskList.Node);
        row.Initialize(Day, task);
        row.ClaimButton.Clicked += () => ClaimTaskReward(row).FireAndForget();
        _taskRows.Add(row);
    }

    /// <summary>Sorts the rows: tasks that are ready to claim, open tasks, one lock for all extra tasks, and claimed tasks.</summary>
    private void SortTaskRowsAndUpdateVisibility()
    {
        _taskRows.Sort((one, other) => GetTaskSortKey(one).CompareTo(GetTaskSortKey(other)));
        var firstLockedRow = _taskRows.Find(row => row.ShownTaskState == State.Locked);
        foreach (var (index, row) in _taskRows.Index())
        {
            row.Node.SiblingIndex = index;
            row.Node.SetActive(row.ShownTaskState != State.Locked || row == firstLockedRow);
        }
        TaskList.PlaceChildren();
    }

    // A row that still has to show its new progress already has its final place. Otherwise, it would move while the player reaches for its
    // button.
    private (State, int, int) GetTaskSortKey(DailyChallengeTaskRow row)
    {
        var state = row.ShownTaskState == State.Default ? row.Entity.TaskState : row.ShownTaskState;
        return (state, _claimedRowsInListOrder.IndexOf(row), row.Config.TaskID);
    }

    private async Task AnimateTaskRowsEntrance()
    {
        await ShowRowsOneByOne();
        await Async.Delay(0.3f, DestroyToken);
        await Task.WhenAll(_taskRows.ConvertAll(row => row.AnimateNewProgress()));
        if (_isClaimingReward)
            return;
        // If the game was closed before the extra tasks were shown as unlocked, the popup shows this now.
        using var hold = InputBlocker.Block(this);
        await ShowUnlockedExtraTasks();
    }

    private async Task ShowRowsOneByOne()
    {
        var visibleRows = _taskRows.FindAll(row => row.Node.Active);
        visibleRows.ForEach(row => row.AnimatedRowContent.SetScale(0));
        await WaitUntilOpeningAnimationFinished();
        foreach (var row in visibleRows)
        {
            _ = AnimationPreset.GetByName("PopIn").StartAnimation(row.AnimatedRowContent);
            await Async.Delay(SecondsBetweenTaskRowEntrances, DestroyToken);
        }
    }
}

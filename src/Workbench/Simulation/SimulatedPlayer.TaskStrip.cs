namespace Workbench;

public sealed partial class SimulatedPlayer
{
    private const float MinButtonDistanceFromScreenEdge = 90;
    private const float MaxSwipeDistance = 600;

    private List<TaskCardController> TaskCards => Board.ScreenParts.TaskStripController.GetTaskCards();

    private IEnumerable<CustomerTask> UncompletedTasks => TaskCards.Where(card => !card.IsCompleted).Select(card => card.CustomerTask);

    private bool TryDeliverTaskItems()
    {
        var card = TaskCards.Find(card => card.CanCompleteTask);
        if (card == null)
            return false;
        TapOrScrollToButton(card.DoneButton.Node, SecondsToReadScreen);
        return true;
    }

    /// <summary>Starts a special task, or trades in an archived item chain that no task needs any more.</summary>
    private bool TryTapTaskStripIcon()
    {
        var strip = Board.ScreenParts.TaskStripController.Node;
        var button = strip.GetComponentInChildren<SpecialTaskIcon>()?.Button ?? FindArchiveTaskButton();
        if (button is not { Node.IsActiveInTree: true })
            return false;
        TapOrScrollToButton(button.Node, SecondsBetweenTaps);
        return true;

        Button? FindArchiveTaskButton()
        {
            var mightTradeInNeededItem = UncompletedTasks
                .SelectMany(GetRequiredItems)
                .Any(goal => ItemChainManager.IsItemSetArchived(goal.SetID));
            return mightTradeInNeededItem ? null : strip.GetComponentInChildren<ArchiveTaskIcon>()?.Button;
        }
    }

    private bool TryPutRewardOnBoard()
    {
        var rewards = Board.EventEntity?.ActiveRewards ?? User.ActiveRewards;
        if (rewards.Count == 0)
            return false;
        var rewardsButton = Board.ScreenParts.TaskStripController.RewardsAreaController?.Button.Node;
        if (rewardsButton is not { IsActiveInTree: true })
            return false;
        if (FreeCellCount <= MinFreeCellCount)
            return TryMakeRoomOnBoard();
        TapOrScrollToButton(rewardsButton, SecondsBetweenTaps);
        return true;
    }

    /// <summary>Taps the button, or scrolls the task strip towards it if it is not visible yet.</summary>
    private void TapOrScrollToButton(Node button, float secondsToWaitAfterwards)
    {
        Wait(SecondsToDecide);
        if (!CanPlayOnBoard || !button.IsAlive())
            return;
        var position = GetScreenPosition(button);
        var isVisible = position.X is > MinButtonDistanceFromScreenEdge and < Screen.Width - MinButtonDistanceFromScreenEdge;
        if (isVisible)
            Tap(position, secondsToWaitAfterwards);
        else
            ScrollToTaskStripButton(button, position);
    }

    private void ScrollToTaskStripButton(Node button, Vector2 position)
    {
        var middle = position with { X = Screen.Width / 2 };
        var distanceToMiddle = middle.X - position.X;
        var swipe = new Vector2(Math.Clamp(distanceToMiddle, -MaxSwipeDistance, MaxSwipeDistance), 0);
        var swipeStart = middle - swipe / 2;
        var swipeEnd = middle + swipe / 2;
        LogTouch(DescribeSwipe(button, position, swipeStart));
        game.PressPointer(swipeStart);
        game.MovePointerTo(swipeEnd);
        Wait(0.2f);
        game.ReleasePointer();
        // If the strip did not move, another element in front of it may be waiting for a tap.
        var hasStripMoved = !button.IsAlive() || GetScreenPosition(button).X != position.X;
        if (!hasStripMoved)
            Tap(swipeStart);
    }

    private string DescribeSwipe(Node button, Vector2 buttonPosition, Vector2 swipeStart) =>
        $"swipe to {button.Parent?.Name}/{button.Name} at {buttonPosition.X:0} from {Pointer.HitTest(swipeStart)?.Name}, "
        + $"strip {(Board.ScreenParts.TaskStripController.CanPlayerScrollTaskStrip() ? "free" : "held")}, lesson {TutorialController.Instance.ActiveTutorialStepId}";
}

namespace Workbench;

public sealed partial class SimulatedPlayer
{
    private const float TaskStripMargin = 90;
    private const float MaxSwipeDistance = 600;

    private List<TaskCardController> TaskCards => Board.TaskStripController.GetTaskCards();

    private IEnumerable<BoardTaskItem> OpenTasks => TaskCards.Where(card => !card.IsCompleted).Select(card => card.BoardTaskItem);

    private bool TryDeliver()
    {
        if (TaskCards.Find(card => card.CanCompleteTask) is not { } card)
            return false;
        TapOnTaskStrip(card.DoneButton.Node, SecondsToRead);
        return true;
    }

    /// <summary>Accepts a story chapter, and trades in an outgrown chain once no task needs it.</summary>
    private bool TryUseTaskStripIcon()
    {
        var strip = Board.TaskStripController.Node;
        var button = strip.GetComponentInChildren<SpecialTaskIconPresenter>()?.Button
            ?? (
                OpenTasks.SelectMany(GetGoals).Any(goal => ItemChainManager.IsItemArchived(goal.SetID))
                    ? null
                    : strip.GetComponentInChildren<ArchiveTaskIcon>()?.Button
            );
        if (button is not { Node.IsActiveInTree: true })
            return false;
        TapOnTaskStrip(button.Node, SecondsBetweenTaps);
        return true;
    }

    private bool TryTakeReward()
    {
        if (
            (Board.EventEntity?.ActiveRewards ?? User.ActiveRewards).Count == 0
            || Board.TaskStripController.RewardsAreaController?.Button.Node is not { IsActiveInTree: true } tray
        )
            return false;
        if (FreeCellCount > MinFreeCells)
            TapOnTaskStrip(tray, SecondsBetweenTaps);
        else
            return TryFreeCell();
        return true;
    }

    /// <summary>Swipes the strip until the button is in view.</summary>
    private void TapOnTaskStrip(Node button, float secondsAfter)
    {
        Wait(SecondsToDecide);
        if (!CanPlayBoard || !button.IsAlive())
            return;
        var place = GetScreenPosition(button);
        if (place.X is > TaskStripMargin and < Screen.Width - TaskStripMargin)
        {
            Tap(place, secondsAfter);
            return;
        }
        var swipe = new Vector2(Math.Clamp(Screen.Width / 2 - place.X, -MaxSwipeDistance, MaxSwipeDistance), 0);
        var middle = place with { X = Screen.Width / 2 };
        LogTouch(
            $"swipe to {button.Parent?.Name}/{button.Name} at {place.X:0} from {Pointer.HitTest(middle - swipe / 2)?.Name}, "
                + $"strip {(Board.TaskStripController.CanPlayerScroll() ? "free" : "held")}, lesson {TutorialController.Instance.ActiveTutorialStepId}"
        );
        game.Press(middle - swipe / 2);
        game.MoveTo(middle + swipe / 2);
        Wait(0.2f);
        game.Release();
        // Whatever lies above the strip and waits for a tap gets one.
        if (button.IsAlive() && GetScreenPosition(button).X == place.X)
            Tap(middle - swipe / 2);
    }
}

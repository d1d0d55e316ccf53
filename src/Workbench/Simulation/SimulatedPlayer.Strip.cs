/*
 * Works the strip of task cards: delivers a finished task, taps a special icon or fetches a
 * waiting reward. Each of these finds its button and hands it to TapOnStrip, which either taps it
 * or makes a single swipe towards it. A button far outside the view can therefore take several
 * turns, and the callers report a move each time. The cards are read from the board's controller
 * on each access, so they follow its changes.
 */
namespace Workbench;

public sealed partial class SimulatedPlayer
{
    private const float StripMargin = 90;
    private const float LongestSwipe = 600;

    private List<BoardTaskItemController> Cards => Board.BoardScrollableAreaController.GetBoardTaskItemControllers();

    private IEnumerable<BoardTaskItem> OpenTasks => Cards.Where(card => !card.IsCompleted).Select(card => card.BoardTaskItem);

    private bool Deliver()
    {
        if (Cards.Find(card => card.IsTaskReadyToDone) is not { } card)
            return false;
        TapOnStrip(card.DoneButton.Node, SecondsToRead);
        return true;
    }

    /// <summary>Accepts a story chapter, and trades in an outgrown chain once no task needs it.</summary>
    private bool UseStripIcon()
    {
        var strip = Board.BoardScrollableAreaController.Node;
        // A special task's button wins. The archive button is only considered if no open task asks
        // for an item of an archived set, because trading the chain in would take away what that
        // task needs.
        var button = strip.GetInChildren<SpecialTaskIconPresenter>()?.Button
            ?? (
                OpenTasks.SelectMany(GoalsOf).Any(goal => ItemChainManager.IsItemArchived(goal.SetID))
                    ? null
                    : strip.GetInChildren<ArchiveTaskScrollableIconPresenter>()?.Button
            );
        if (button is not { Node.IsActiveInTree: true })
            return false;
        TapOnStrip(button.Node, SecondsBetweenTaps);
        return true;
    }

    private bool TakeReward()
    {
        // An event board has its own list of rewards; otherwise the user's list counts. An empty
        // list or a hidden button means that there is no move.
        if (
            (Board.EventEntity?.ActiveRewards ?? User.ActiveRewards).Count == 0
            || Board.BoardScrollableAreaController.RewardsController?.Button.Node is not { IsActiveInTree: true } tray
        )
            return false;
        if (FreeCells > Elbowroom)
            TapOnStrip(tray, SecondsBetweenTaps);
        else
            return MakeRoom();
        return true;
    }

    /// <summary>Swipes the strip until the button is in view.</summary>
    private void TapOnStrip(Node button, float secondsAfter)
    {
        Wait(SecondsToDecide);
        // The wait lets the game run on, which may cover the board or destroy the button, so both
        // are checked before its position is read.
        if (!IsAtBoard || !button.IsAlive())
            return;
        var place = PlaceOf(button);
        if (place.X is > StripMargin and < Screen.Width - StripMargin)
        {
            Tap(place, secondsAfter);
            return;
        }
        // The swipe goes against the button's offset and is limited in length: a button 1000 to
        // the right of the middle gives -600, a drag to the left.
        var swipe = new Vector2(Math.Clamp(Screen.Width / 2 - place.X, -LongestSwipe, LongestSwipe), 0);
        var middle = place with { X = Screen.Width / 2 };
        Remember(
            $"swipe to {button.Parent?.Name}/{button.Name} at {place.X:0} from {Pointer.HitTest(middle - swipe / 2)?.Name}, "
                + $"strip {(Board.BoardScrollableAreaController.IsScrollable() ? "free" : "held")}, lesson {TutorialController.Instance.ActiveIndex}"
        );
        // The stroke is centered on the middle of the screen, so a swipe of -600 runs from 300
        // right of it to 300 left of it, at the button's height.
        game.Press(middle - swipe / 2);
        game.MoveTo(middle + swipe / 2);
        Wait(0.2f);
        game.Release();
        // Whatever lies above the strip and waits for a tap gets one.
        if (button.IsAlive() && PlaceOf(button).X == place.X)
            Tap(middle - swipe / 2);
    }
}

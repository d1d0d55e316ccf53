/*
 * Handles the task strip for PlayMoveOnBoard: completed tasks, special or archive icons, and
 * waiting rewards. Buttons are reached with TapOrScrollToButton, and true is returned whatever
 * came of it, so the next turn starts from a fresh look at the strip.
 */
namespace Workbench;

public sealed partial class SimulatedPlayer
{
    private bool TryDeliverTaskItems()
    {
        var card = _overview.TaskCards.Find(card => card.CanCompleteTask);
        if (card == null)
            return false;
        _pointer.TapOrScrollToButton(card.DoneButton.Node, SimulatedPointer.SecondsToReadScreen);
        return true;
    }

    /// <summary>Starts a special task, or trades in an archived item chain that no task needs any more.</summary>
    private bool TryTapTaskStripIcon()
    {
        var strip = CurrentGame.TaskStrip!.Node;
        // The archive button is only looked up if there is no special task button.
        var button = strip.GetComponentInChildren<SpecialTaskIcon>()?.Button ?? FindArchiveTaskButton();
        if (button is not { Node.IsActiveInTree: true })
            return false;
        _pointer.TapOrScrollToButton(button.Node, SimulatedPointer.SecondsBetweenTaps);
        return true;

        Button? FindArchiveTaskButton()
        {
            // One required item from an archived set, in any uncompleted task, is enough to hold
            // back the trade.
            var mightTradeInNeededItem = _overview
                .UncompletedTasks.SelectMany(task => task.GetRequiredItems())
                .Any(goal => CurrentGame.ItemChains.IsItemSetArchived(goal.SetID));
            return mightTradeInNeededItem ? null : strip.GetComponentInChildren<ArchiveTaskIcon>()?.Button;
        }
    }

    private bool TryPutRewardOnBoard()
    {
        var rewards = Board.EventEntity?.ActiveRewards ?? User.ActiveRewards;
        if (rewards.Count == 0)
            return false;
        var rewardsButton = CurrentGame.TaskStrip!.RewardsAreaController?.Button.Node;
        if (rewardsButton is not { IsActiveInTree: true })
            return false;
        // With exactly 3 free cells room is made first, so a reward only comes out when at least 4
        // are free and it can't use up the reserve.
        if (_overview.FreeCellCount <= MinFreeCellCount)
            return TryMakeRoomOnBoard();
        _pointer.TapOrScrollToButton(rewardsButton, SimulatedPointer.SecondsBetweenTaps);
        return true;
    }
}

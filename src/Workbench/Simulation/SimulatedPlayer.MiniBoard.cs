/*
 * Plays a run of moves for as long as the mini board's popup is in the top layer. Each move looks
 * up the popup and its items anew, then tries a merge, an item that can be opened, and the reward
 * bubble, in this order. The loop waits for the animations after each move, so that the next one
 * sees the settled board. The caller learns whether at least one move was made.
 */
namespace Workbench;

// Plays the mini board, which is inside its event's popup.
public sealed partial class SimulatedPlayer
{
    private const int MaxMiniBoardMoves = 150;
    private const float MaxMiniBoardAnimationSeconds = 30;

    /// <summary>Takes items from the reward bubble, merges them and opens the results until no move is left.</summary>
    private bool TryPlayMiniBoard()
    {
        var moveCount = 0;
        // A tap counts as a move even if it changes nothing, so the limit is what ends a run that
        // gets nowhere.
        while (moveCount < MaxMiniBoardMoves && !IsInTutorial)
        {
            var popup = PopupManager.FindPopupInTopLayer<MiniBoardProgressionMainPopup>();
            if (popup == null || !TryPlayMoveOnMiniBoard(popup))
                break;
            moveCount++;
            WaitUntilGameAcceptsInput(MaxMiniBoardAnimationSeconds);
        }
        return moveCount > 0;
    }

    private bool TryPlayMoveOnMiniBoard(MiniBoardProgressionMainPopup popup)
    {
        var items = popup.MiniBoard.Items.ToList();
        var isFull = popup.MiniBoard.GetFreePositionsNear(default).Count == 0;
        if (TryMergeOnMiniBoard(items) || TryTapUsableItemOnMiniBoard(popup.MiniBoard, items, isFull))
            return true;
        var rewardInBubble = popup.RewardBubble.VisibleRewardNode;
        // A reward from the bubble needs a free cell, so with a full board and nothing to merge or
        // open, the run ends.
        if (isFull || rewardInBubble == null)
            return false;
        Tap(GetScreenPosition(rewardInBubble));
        return true;
    }

    private bool TryMergeOnMiniBoard(List<MiniBoardItemController> items)
    {
        var pairs =
            from item in items
            from target in items
            where item.GetMergeOutcome(target) == MergeOutcome.Merge
            orderby target.Entity.IsJelly descending, item.Entity.Level descending
            select (Item: item, Target: target);
        var (bestItem, bestTarget) = pairs.FirstOrDefault();
        if (bestItem == null)
            return false;
        var from = GetScreenPosition(bestItem.Node);
        var to = GetScreenPosition(bestTarget.Node);
        Wait(SecondsToFindMergePair);
        Drag(from, to);
        return true;
    }

    private bool TryTapUsableItemOnMiniBoard(MiniBoardProgressionController board, List<MiniBoardItemController> items, bool isFull)
    {
        var itemToOpen = items.Find(item =>
        {
            // Only the spawner needs a free cell for what it gives; the other two kinds can be
            // opened on a full board.
            var canOpen =
                item.Data is CollectableBoardItem or RewardDisplayBoardItem || (item.Data is PerishableSpawnerBoardItem && !isFull);
            return canOpen && !item.Entity.IsInJellyOrBubbleOrBox();
        });
        if (itemToOpen == null)
            return false;
        // The first tap only selects an item and the second opens it, so an item that is already
        // selected gets just one.
        if (board.SelectedItem != itemToOpen)
            Tap(GetScreenPosition(itemToOpen.Node));
        Tap(GetScreenPosition(itemToOpen.Node));
        return true;
    }
}

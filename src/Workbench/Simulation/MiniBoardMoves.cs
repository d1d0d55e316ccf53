/*
 * Makes one move at a time on the mini board and waits for its animation before it looks at the
 * board again. Merges come first, then items that can be opened, and only then a new item from the
 * reward bubble. The round ends without a move, without the popup, in a tutorial or at the limit
 * of moves.
 */
namespace Workbench;

/// <summary>Plays the mini board, which is inside its event's popup.</summary>
internal sealed class MiniBoardMoves(SimulatedPointer pointer)
{
    private const int MaxMiniBoardMoves = 150;
    private const float MaxMiniBoardAnimationSeconds = 30;

    /// <summary>Takes items from the reward bubble, merges them and opens the results until no move is left.</summary>
    public bool TryPlayMiniBoard()
    {
        var moveCount = 0;
        while (moveCount < MaxMiniBoardMoves && !PopupMoves.IsInTutorial)
        {
            var popup = PopupManager.FindPopupInTopLayer<MiniBoardProgressionMainPopup>();
            if (popup == null || !TryPlayMoveOnMiniBoard(popup))
                break;
            moveCount++;
            pointer.WaitUntilGameAcceptsInput(MaxMiniBoardAnimationSeconds);
        }
        return moveCount > 0;
    }

    private bool TryPlayMoveOnMiniBoard(MiniBoardProgressionMainPopup popup)
    {
        var items = popup.MiniBoard.Grid.Items.ToList();
        var isFull = popup.MiniBoard.Grid.IsFull;
        // The order matters: merging and opening are tried before the bubble adds another item to
        // the board.
        if (TryMergeOnMiniBoard(items) || TryTapUsableItemOnMiniBoard(popup.MiniBoard, items, isFull))
            return true;
        var rewardInBubble = popup.RewardBubble.VisibleRewardNode;
        // A full board has no room for the reward, so it counts as having no move left.
        if (isFull || rewardInBubble == null)
            return false;
        pointer.Tap(SimulatedPointer.GetScreenPosition(rewardInBubble));
        return true;
    }

    private bool TryMergeOnMiniBoard(List<MiniBoardItemController> items)
    {
        // Pairs are ordered by jelly on the target first, then by the level of the dragged item. A
        // level 2 item with a jelly target thus comes before a level 5 item without one.
        var pairs =
            from item in items
            from target in items
            where item.Drag.GetMergeOutcome(target) == MergeOutcome.Merge
            orderby target.Entity.IsJelly descending, item.Entity.Level descending
            select (Item: item, Target: target);
        // Without a pair, the default tuple holds two nulls, which the next check relies on.
        var (bestItem, bestTarget) = pairs.FirstOrDefault();
        if (bestItem == null)
            return false;
        var from = SimulatedPointer.GetScreenPosition(bestItem.Node);
        var to = SimulatedPointer.GetScreenPosition(bestTarget.Node);
        pointer.Wait(SimulatedPointer.SecondsToFindMergePair);
        pointer.Drag(from, to);
        return true;
    }

    private bool TryTapUsableItemOnMiniBoard(MiniBoardProgressionController board, List<MiniBoardItemController> items, bool isFull)
    {
        var itemToOpen = items.Find(item =>
        {
            // A perishable spawner is left alone on a full board, while the other two kinds can be
            // opened even then.
            var canOpen =
                item.Data is CollectableBoardItem or RewardDisplayBoardItem || (item.Data is PerishableSpawnerBoardItem && !isFull);
            return canOpen && !item.Entity.IsInJellyOrBubbleOrBox();
        });
        if (itemToOpen == null)
            return false;
        // An item that is not selected yet gets an extra tap to select it before the tap that
        // opens it.
        if (board.SelectedItem != itemToOpen)
            pointer.Tap(SimulatedPointer.GetScreenPosition(itemToOpen.Node));
        pointer.Tap(SimulatedPointer.GetScreenPosition(itemToOpen.Node));
        return true;
    }
}

namespace Workbench;

// The doll's house, which is played in its popup.
public sealed partial class SimulatedPlayer
{
    private const int MaxMiniBoardMoves = 150;
    private const float MaxMiniBoardAnimationSeconds = 30;

    /// <summary>Lays out what waits in the bubble, merges it and takes what that brings, until nothing is left to do.</summary>
    private bool TryPlayMiniBoard()
    {
        var moves = 0;
        while (
            moves < MaxMiniBoardMoves
            && PopupManager.FindTopLayerPopup<BasePopup>() is MiniBoardProgressionMainPopup popup
            && !IsInTutorial
            && TryMiniBoardMove(popup)
        )
        {
            moves++;
            for (var due = game.PlayedSeconds + MaxMiniBoardAnimationSeconds; !game.AcceptsInput && game.PlayedSeconds < due; )
                Wait(SecondsBetweenTaps);
        }
        return moves > 0;
    }

    private bool TryMiniBoardMove(MiniBoardProgressionMainPopup popup)
    {
        var room = popup.MiniBoard;
        var (items, isFull) = (room.Items.ToList(), room.GetFreePositionsNear(default).Count == 0);
        var pairs =
            from item in items
            from target in items
            where MergeRules.GetOutcome(item, target) == MergeOutcome.Merge
            orderby target.Entity.IsJelly descending, item.Entity.Level descending
            select (From: GetScreenPosition(item.Node), To: GetScreenPosition(target.Node));
        if (pairs.Take(1).ToList() is [var pair])
        {
            Wait(SecondsToFindAPair);
            Drag(pair.From, pair.To);
            return true;
        }
        if (
            items.Find(item =>
                !item.Entity.IsInactiveItem()
                && (item.Data is BoardItemCollectable or BoardItemRewardHolder || (item.Data is BoardItemPerishableSpawner && !isFull))
            ) is
            { } prize
        )
        {
            if (room.SelectedItem != prize)
                Tap(GetScreenPosition(prize.Node));
            Tap(GetScreenPosition(prize.Node));
            return true;
        }
        if (isFull || popup.RewardBubble.VisibleRewardNode is not { } bubble)
            return false;
        Tap(GetScreenPosition(bubble));
        return true;
    }
}

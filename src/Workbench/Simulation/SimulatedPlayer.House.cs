namespace Workbench;

// The doll's house, which is played in its popup.
public sealed partial class SimulatedPlayer
{
    private const int MostMoves = 150;
    private const float LongestShow = 30;

    /// <summary>Lays out what waits in the bubble, merges it and takes what that brings, until nothing is left to do.</summary>
    private bool PlayHouse()
    {
        var moves = 0;
        while (
            moves < MostMoves
            && PopupManager.GetLastActivePopup<BasePopup>() is MiniBoardProgressionMainPopup popup
            && !IsInLesson
            && Furnish(popup)
        )
        {
            moves++;
            for (var due = game.PlayedSeconds + LongestShow; !game.TakesInput && game.PlayedSeconds < due; )
                Wait(SecondsBetweenTaps);
        }
        return moves > 0;
    }

    private bool Furnish(MiniBoardProgressionMainPopup popup)
    {
        var room = popup.MiniBoard;
        var (items, isFull) = (room.Items.ToList(), room.FreeNear(default).Count == 0);
        var pairs =
            from item in items
            from target in items
            where MergeRules.Judge(item, target) == MergeOutcome.Merge
            orderby target.Entity.IsJelly descending, item.Entity.Level descending
            select (From: PlaceOf(item.Node), To: PlaceOf(target.Node));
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
                Tap(PlaceOf(prize.Node));
            Tap(PlaceOf(prize.Node));
            return true;
        }
        if (isFull || popup.RewardArea.Target is not { } bubble)
            return false;
        Tap(PlaceOf(bubble));
        return true;
    }
}

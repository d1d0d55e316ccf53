/*
 * Decides whether the scissors have room and which items they accept. FindTargetPositions checks
 * the room first and returns null if it is short, whereas an empty list means that no item fits.
 */
namespace RibbonRoom;

/// <summary>The scissors, which split an item into items of the level below.</summary>
public sealed class SplitItemBoosterData : BoosterData
{
    public override TutorialStepId ButtonTutorialStep => TutorialStepId.Scissors;

    public override List<BoardPositionEntity>? FindTargetPositions(ISavedBoard board, BoardData boardData, out string reasonKeySuffix)
    {
        reasonKeySuffix = "";
        // One piece takes the place of the split item, so three pieces need only two free
        // positions.
        bool hasRoom = board.Positions.Count(position => position.IsUnlockedAndEmpty()) >= Config.GetScissorsPieceCount() - 1;
        return hasRoom ? base.FindTargetPositions(board, boardData, out reasonKeySuffix) : null;
    }

    private bool CanSplitItem(BoardData? boardData, BoardItemData? itemData) =>
        itemData is PlainBoardItem { Level: > 1 }
        && !BlockedIds.Contains(itemData.SetID)
        && boardData?.IsSpecialTaskItemSet(itemData.SetID) != true
        && !itemData.BelongsToMainBoard();

    protected override bool IsUsableOnItem(ItemEntity item, BoardItemData data, BoardData boardData)
    {
        if (!CanSplitItem(boardData, data))
            return false;
        var itemSet = boardData.GetItemSet(item.SetID);
        // The last item of the set must be plain too, unless the set belongs to the board week.
        return itemSet != null && (itemSet.Items[^1] is PlainBoardItem || itemSet.BelongsToBoardWeek());
    }
}

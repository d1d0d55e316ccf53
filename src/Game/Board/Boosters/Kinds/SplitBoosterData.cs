/*
 * Offers items for splitting if the board has room for the pieces. Room is checked first;
 * IsUsableOn then adds a condition on the whole item set to the rules of CanSplitItem.
 */
namespace RibbonRoom;

/// <summary>The scissors, which split an item into items of the level below.</summary>
public sealed class SplitBoosterData : BoosterItemData
{
    public override TutorialStepId ButtonTutorialStep => TutorialStepId.Scissors;

    public override List<BoardPositionEntity>? FindTargetPositions(
        BoardEntity boardEntity,
        EventEntity? eventEntity,
        BoardData boardData,
        out string keySuffix
    )
    {
        keySuffix = "";
        // With a split count of 2, one free position is enough. Too little room gives null instead
        // of a list.
        bool hasRoom = GetBoardPositions(boardEntity, eventEntity).Count(position => position.IsFree()) >= Config.AxeSplitCount - 1;
        return hasRoom ? base.FindTargetPositions(boardEntity, eventEntity, boardData, out keySuffix) : null;
    }

    /// <summary>
    /// Level 1 is excluded because no level lies below it. Without board data the special task
    /// condition counts as met, since null is not true.
    /// </summary>
    public bool CanSplitItem(BoardData? boardData, BoardItemData? itemData) =>
        itemData is BoardItemPlain { Level: > 1 }
        && !BlockedIds.Contains(itemData.SetID)
        && boardData?.IsSpecialTaskItem(itemData.SetID) != true
        && !itemData.BelongsToMainBoard();

    protected override bool IsUsableOn(ItemEntity item, BoardItemData data, BoardData boardData)
    {
        if (!CanSplitItem(boardData, data))
            return false;
        var itemSet = boardData.GetExactItemSet(item.SetID);
        return itemSet != null && (itemSet.Items[^1] is BoardItemPlain || itemSet.BelongsToBoardWeek());
    }

    public override void ApplyToItem(BoardController board, ItemController target) => board.SplitItemWithScissors(target);
}

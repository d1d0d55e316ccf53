/*
 * Offers bubbled items in unlocked cells as targets, holds back those of a special task, and
 * reports through the suffix that some were held back.
 */
namespace RibbonRoom;

/// <summary>The dart, which pops a bubble and leaves the item on the board.</summary>
public sealed class BubbleBoosterData : BoosterItemData
{
    public const string SpecialTaskWarningSuffix = "_special";

    public override TutorialStepId ButtonTutorialStep => TutorialStepId.Dart;

    public override List<BoardPositionEntity> FindTargetPositions(
        BoardEntity boardEntity,
        EventEntity? eventEntity,
        BoardData boardData,
        out string keySuffix
    )
    {
        var bubbles = GetBoardPositions(boardEntity, eventEntity)
            .FindAll(position => position is { Cell.IsLocked: false, Item.IsBubbled: true });
        // RemoveAll returns how many it removed: of three bubbles with one special task item, two
        // stay targets and the suffix is still "_special".
        var specialTaskBubbleCount = bubbles.RemoveAll(position => position.Item!.IsSpecialTaskItem(boardData));
        keySuffix = specialTaskBubbleCount > 0 ? SpecialTaskWarningSuffix : "";
        return bubbles;
    }

    public override void ApplyToItem(BoardController board, ItemController target) => board.PopBubbleWithDart(target);
}

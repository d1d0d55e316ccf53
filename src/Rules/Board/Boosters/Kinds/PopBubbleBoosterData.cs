/*
 * Finds the bubbles that the dart can pop, with a search of its own because the inherited one
 * rejects items in bubbles.
 */
namespace RibbonRoom;

/// <summary>The dart, which pops a bubble and leaves the item on the board.</summary>
public sealed class PopBubbleBoosterData : BoosterData
{
    public const string SpecialTaskWarningTextKeySuffix = "_special";

    public override TutorialStepId ButtonTutorialStep => TutorialStepId.Dart;

    public override List<BoardPositionEntity> FindTargetPositions(ISavedBoard board, BoardData boardData, out string reasonKeySuffix)
    {
        var bubbles = board.Positions.FindAll(position => position is { Cell.IsLocked: false, Item.IsBubbled: true });
        // Removing and counting in one step lets the suffix report special task bubbles even when
        // other bubbles remain as targets.
        var specialTaskBubbleCount = bubbles.RemoveAll(position => position.Item!.IsSpecialTaskItem(boardData));
        reasonKeySuffix = specialTaskBubbleCount > 0 ? SpecialTaskWarningTextKeySuffix : "";
        return bubbles;
    }
}

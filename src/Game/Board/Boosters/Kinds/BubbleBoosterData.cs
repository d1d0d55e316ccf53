namespace RibbonRoom;

/// <summary>The dart: it pops a bubble and leaves the item.</summary>
public sealed class BubbleBoosterData : BoosterItemData
{
    public const string BubbleBoosterWarningSuffix = "_special";

    public override TutorialIndex ButtonStep => TutorialIndex.Dart;

    public override List<BoardPositionEntity> GetAvailablePositions(
        BoardEntity boardEntity,
        EventEntity? eventEntity,
        BoardData boardData,
        out string keySuffix
    )
    {
        var bubbles = PositionsOf(boardEntity, eventEntity).FindAll(position => position is { Cell.IsLocked: false, Item.IsBubbled: true });
        keySuffix = bubbles.RemoveAll(position => position.Item!.IsSpecialTaskItem(boardData)) > 0 ? BubbleBoosterWarningSuffix : "";
        return bubbles;
    }

    public override void Apply(BoardController board, ItemController target) => board.ProcessDart(target);
}

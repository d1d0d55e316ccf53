namespace RibbonRoom;

/// <summary>The scissors: they cut an item into items of the level below.</summary>
public sealed class SplitBoosterData : BoosterItemData
{
    public override TutorialIndex ButtonStep => TutorialIndex.Scissors;

    public override List<BoardPositionEntity>? GetAvailablePositions(
        BoardEntity boardEntity,
        EventEntity? eventEntity,
        BoardData boardData,
        out string keySuffix
    )
    {
        keySuffix = "";
        bool hasRoom = PositionsOf(boardEntity, eventEntity).Count(position => position.IsFree()) >= Config.AxeSplitCount - 1;
        return hasRoom ? base.GetAvailablePositions(boardEntity, eventEntity, boardData, out keySuffix) : null;
    }

    public bool IsItemDataSplittable(BoardData? boardData, BoardItemData? itemData) =>
        itemData is BoardItemDefault { Level: > 1 }
        && !BlockedIds.Contains(itemData.SetID)
        && boardData?.IsSpecialTaskItem(itemData.SetID) != true
        && !itemData.IsDefaultBoardFeature();

    protected override bool IsUsableOn(ItemEntity item, BoardItemData data, BoardData boardData) =>
        IsItemDataSplittable(boardData, data)
        && boardData.GetExactItemSet(item.SetID) is { } set
        && (set.Items[^1] is BoardItemDefault || set.IsBoardEventFeature());

    public override void Apply(BoardController board, ItemController target) => board.ProcessSplit(target);
}

namespace VevazAzovaz.Board;

/// <summary>The wand: it raises an item by one level.</summary>
public sealed class LevelBoosterData : BoosterItemData
{
    public List<int> BlockedIds = [];

    public override TutorialIndex ButtonStep => TutorialIndex.Wand;

    public override List<BoardPositionEntity> GetAvailablePositions(
        BoardEntity boardEntity,
        EventEntity? eventEntity,
        BoardData boardData,
        out string keySuffix
    )
    {
        keySuffix = "";
        return Matching(PositionsOf(boardEntity, eventEntity), boardData, (item, data) =>
            !boardData.IsItemMaxLevel(item.SetID, item.Level)
            && !BlockedIds.Contains(item.SetID)
            && !boardData.DiscoveryBoxIdList.Contains(item.SetID)
            && data is not (BoardItemCollectable or BoardItemProgressive or BoardItemChargeable)
            && !data.IsDefaultBoardFeature()
            && (
                Config.WandCanUpgradeSpawners
                || !boardData.GetBoardItemSetItems(item.SetID)!.Exists(level => level.IsCollectableOrSpawner())
            )
        );
    }

    public override void Apply(BoardController board, ItemController target) => board.ProcessUpgrade(target);
}

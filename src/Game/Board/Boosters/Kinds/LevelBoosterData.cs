namespace RibbonRoom;

/// <summary>The wand: it raises an item by one level.</summary>
public sealed class LevelBoosterData : BoosterItemData
{
    public override TutorialIndex ButtonStep => TutorialIndex.Wand;

    protected override bool IsUsableOn(ItemEntity item, BoardItemData data, BoardData boardData) =>
        !boardData.IsItemMaxLevel(item.SetID, item.Level)
        && !boardData.DiscoveryBoxIdList.Contains(item.SetID)
        && data is not (BoardItemCollectable or BoardItemProgressive or BoardItemChargeable)
        && !data.IsDefaultBoardFeature()
        && (Config.WandCanUpgradeSpawners || !boardData.GetBoardItemSetItems(item.SetID)!.Exists(level => level.IsCollectableOrSpawner()));

    public override void Apply(BoardController board, ItemController target) => board.ProcessUpgrade(target);
}

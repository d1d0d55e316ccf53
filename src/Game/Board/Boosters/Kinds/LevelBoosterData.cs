/*
 * Decides which items can be raised by a level and hands the chosen one to the board.
 */
namespace RibbonRoom;

/// <summary>The wand, which raises an item by one level.</summary>
public sealed class LevelBoosterData : BoosterItemData
{
    public override TutorialStepId ButtonTutorialStep => TutorialStepId.Wand;

    /// <summary>
    /// Unless the config allows it, a set that has a collectable or spawner at any level is
    /// excluded as a whole, even its plain levels.
    /// </summary>
    protected override bool IsUsableOn(ItemEntity item, BoardItemData data, BoardData boardData) =>
        !boardData.IsItemMaxLevel(item.SetID, item.Level)
        && !boardData.DiscoveryBoxIdList.Contains(item.SetID)
        && data is not (BoardItemCollectable or BoardItemProgressive or BoardItemChargeable)
        && !data.BelongsToMainBoard()
        && (Config.WandCanUpgradeSpawners || !boardData.FindItems(item.SetID)!.Exists(level => level.IsCollectableOrSpawner()));

    public override void ApplyToItem(BoardController board, ItemController target) => board.UpgradeItemWithWand(target);
}

/*
 * Decides which items the wand accepts, after the base class has dropped locked, covered, special
 * task and blocked ones.
 */
namespace RibbonRoom;

/// <summary>The wand, which raises an item by one level.</summary>
public sealed class RaiseLevelBoosterData : BoosterData
{
    public override TutorialStepId ButtonTutorialStep => TutorialStepId.Wand;

    /// <summary>
    /// Unless the config allows spawners, one collectable or spawner level anywhere in the set
    /// rules out all its levels.
    /// </summary>
    protected override bool IsUsableOnItem(ItemEntity item, BoardItemData data, BoardData boardData) =>
        !boardData.IsItemAtMaxLevel(item.SetID, item.Level)
        && !boardData.DiscoveryBoxIdList.Contains(item.SetID)
        && data is not (CollectableBoardItem or MachineBoardItem or ChargeableBoardItem)
        && !data.BelongsToMainBoard()
        && (Config.WandCanUpgradeSpawners || !boardData.FindItems(item.SetID)!.Exists(level => level.IsCollectableOrSpawner()));
}

namespace RibbonRoom;

public sealed partial class GameRoot
{
    /// <summary>
    /// Returns the sprite that shows an item as a reward. If a newer item set has replaced the item's set for this player, returns the
    /// sprite of the new item.
    /// </summary>
    public Sprite? GetBoardItemSprite(int itemSetId, int level)
    {
        var activeSet = FeatureManager.ItemChainManager.GetSetIdInCurrentChainVersion(itemSetId);
        var rewardSprite = RewardSpriteOverrides.FindItemSprite(activeSet, level);
        if (rewardSprite != null)
            return rewardSprite;
        var item = CurrentGame.ShownBoardData.GetItemInCurrentChainVersion(itemSetId, level, skipWarning: true)
            ?? MainBoardData.GetItemInCurrentChainVersion(itemSetId, level);
        return item?.Image;
    }

    public Sprite? GetBoosterSprite(int id) =>
        RewardSpriteOverrides.FindBoosterSprite(id) ?? MainBoardData.GetBoosterData(id)?.BoosterImage;
}

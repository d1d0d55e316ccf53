namespace RibbonRoom;

public static partial class RewardExtensions
{
    /// <summary>
    /// Returns the sprite that shows an item as a reward. If a newer item set has replaced the item's set for this player, returns the
    /// sprite of the new item. The shown board is searched first, because the rewards of a board week are its own items.
    /// </summary>
    public static Sprite? GetItemSprite(int itemSetId, int level)
    {
        var currentSetId = CurrentGame.ItemChains.GetSetIdInCurrentChainVersion(itemSetId);
        var rewardSprite = RewardSpriteOverrides.Current.FindItemSprite(currentSetId, level);
        if (rewardSprite != null)
            return rewardSprite;
        var item = CurrentGame.ShownBoardData.GetItemInCurrentChainVersion(itemSetId, level, skipWarning: true)
            ?? CurrentGame.MainBoardData.GetItemInCurrentChainVersion(itemSetId, level);
        return item?.Image;
    }

    public static Sprite? GetSprite(this ItemInfo item) => GetItemSprite(item.SetID, item.Level);

    public static Sprite? GetBoosterSprite(int boosterId) =>
        RewardSpriteOverrides.Current.FindBoosterSprite(boosterId) ?? CurrentGame.MainBoardData.GetBoosterData(boosterId)?.BoosterImage;
}

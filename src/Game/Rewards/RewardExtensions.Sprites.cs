/*
 * Looks up item and booster sprites through the current GameRoot; without an instance, each lookup
 * gives null.
 */
namespace RibbonRoom;

public static partial class RewardExtensions
{
    public static Sprite? GetItemSprite(int itemSetId, int level) => GameRoot.Instance?.GetBoardItemSprite(itemSetId, level);

    public static Sprite? GetSprite(this ItemInfo item) => GetItemSprite(item.SetID, item.Level);

    public static Sprite? GetBoosterSprite(int boosterId) => GameRoot.Instance?.GetBoosterSprite(boosterId);
}

namespace RibbonRoom;

public static partial class RewardExtensions
{
    public static Sprite? GetItemSprite(int setID, int level) => MasterController.Instance?.GetBoardItemSprite(setID, level);

    public static Sprite? GetSprite(this ItemInfo item) => GetItemSprite(item.SetID, item.Level);

    public static Sprite? GetBoosterSprite(int boosterId) => MasterController.Instance?.GetBoosterSprite(boosterId);
}

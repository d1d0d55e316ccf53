namespace RibbonRoom;

/// <summary>The picture on a present that shows its contents.</summary>
public sealed class MiniBoardItemControllerRewardIcon : ItemPartView
{
    public Picture RewardPicture = null!;

    /// <summary>Returns the sprite of the first booster in the present or, if it has none, of its first reward.</summary>
    public static Sprite? FindRewardSprite(GameMainReward present)
    {
        var rewards = present.GetValidEntries();
        var shownReward = rewards.Find(reward => reward.Kind == GameRewardType.Booster) ?? rewards.FirstOrDefault();
        return shownReward?.Sprite;
    }

    public void ShowReward(GameMainReward present) => RewardPicture.Sprite = FindRewardSprite(present);
}

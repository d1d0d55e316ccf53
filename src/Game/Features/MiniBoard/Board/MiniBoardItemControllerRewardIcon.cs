namespace RibbonRoom;

/// <summary>The picture of what a present holds, on its lid.</summary>
public sealed class MiniBoardItemControllerRewardIcon : ItemPartView
{
    public Picture RewardPicture = null!;

    /// <summary>A booster is shown before anything else.</summary>
    public static Sprite? FindRewardSprite(GameMainReward present)
    {
        var rewards = present.GetValidEntries();
        var shownReward = rewards.Find(reward => reward.Kind == GameRewardType.Booster) ?? rewards.FirstOrDefault();
        return shownReward?.Sprite;
    }

    public void ShowReward(GameMainReward present) => RewardPicture.Sprite = FindRewardSprite(present);
}

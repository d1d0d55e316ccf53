namespace RibbonRoom;

/// <summary>The picture on a present that shows its contents.</summary>
public sealed class MiniBoardPresentContentsView : ItemViewPart
{
    public Picture RewardPicture = null!;

    /// <summary>Returns the sprite of the first booster in the present or, if it has none, of its first reward.</summary>
    public static Sprite? FindContentsSprite(CombinedReward present)
    {
        var rewards = present.GetValidRewards();
        var shownReward = rewards.Find(reward => reward.Kind == RewardKind.Booster) ?? rewards.FirstOrDefault();
        return shownReward?.Sprite;
    }

    public void ShowContentsOfPresent(CombinedReward present) => RewardPicture.Sprite = FindContentsSprite(present);
}

namespace RibbonRoom;

/// <summary>The picture of what a present holds, on its lid.</summary>
public sealed class MiniBoardItemControllerRewardIcon : ItemPartView
{
    public Picture RewardPicture = null!;

    /// <summary>A booster is shown before anything else.</summary>
    public static Sprite? FindRewardSprite(GameMainReward present) =>
        present.GetValidEntries() is var prizes
        && (prizes.Find(prize => prize.Kind == GameRewardType.Booster) ?? prizes.FirstOrDefault()) is { } face
            ? face.Sprite
            : null;

    public void ShowReward(GameMainReward present) => RewardPicture.Sprite = FindRewardSprite(present);
}

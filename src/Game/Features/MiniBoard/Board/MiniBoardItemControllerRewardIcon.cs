namespace VevazAzovaz.RecurringEvents;

/// <summary>The picture of what a present holds, on its lid.</summary>
public sealed class MiniBoardItemControllerRewardIcon : ItemControllerModuleBase
{
    public Picture Picture = null!;

    /// <summary>A booster is shown before anything else.</summary>
    public static Sprite? FaceOf(GameMainReward present) =>
        present.Boosters is [var booster, ..] ? booster.GetBoosterRewardSprite() : present.GetRewardImageInfoForSingle().SpriteAsset;

    public void Show(GameMainReward present) => Picture.Sprite = FaceOf(present);
}

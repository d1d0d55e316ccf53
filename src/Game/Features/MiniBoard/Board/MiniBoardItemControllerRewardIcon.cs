namespace RibbonRoom;

/// <summary>The picture of what a present holds, on its lid.</summary>
public sealed class MiniBoardItemControllerRewardIcon : ItemControllerModuleBase
{
    public Picture Picture = null!;

    /// <summary>A booster is shown before anything else.</summary>
    public static Sprite? FaceOf(GameMainReward present) =>
        present.Read() is var prizes && (prizes.Find(prize => prize.Kind == GameRewardType.Booster) ?? prizes.FirstOrDefault()) is { } face
            ? face.Picture
            : null;

    public void Show(GameMainReward present) => Picture.Sprite = FaceOf(present);
}

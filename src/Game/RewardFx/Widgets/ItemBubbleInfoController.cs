namespace RibbonRoom;

/// <summary>The speech bubble that lists what is inside a reward. It opens towards the free side and grows out of its arrow.</summary>
public class ItemBubbleInfoController : RewardImageInfoBaseController
{
    private const float Gap = 10 + Screen.Height / 55;
    private const float ScreenMargin = 24;

    /// <summary>How far the panel reaches past its arrow, so that the arrow clears the round corner.</summary>
    private const float Overhang = 110;

    public Picture BackgroundImage = null!;
    public Picture ArrowImage = null!;
    public Node AnimationAnchorRect = null!;
    public List<Node> DeselectObjects = [];

    /// <summary>The side it takes if there is room on both.</summary>
    protected virtual bool OpensBelow => RewardImageInfo.OpensBelow;

    private Node Background => BackgroundImage.Node;

    /// <summary>Where a bubble of that size lies for a picture, all in screen units.</summary>
    /// <param name="below">The side it takes if there is room on both.</param>
    public static (Rect Bubble, bool Above) Place(Rect picture, Vector2 size, bool below = false)
    {
        var (at, half) = (picture.Center, size / 2);
        float reach = picture.Height / 2 + half.Y + Gap;
        bool fitsAbove = at.Y + reach <= Screen.Height - half.Y,
            fitsBelow = at.Y - reach >= half.Y;
        float y =
            fitsAbove && !(below && fitsBelow) ? at.Y + reach
            : fitsBelow ? at.Y - reach
            : Screen.Height / 2;
        float x = at.X + MathF.Max(0, half.X - Overhang) * (at.X > Screen.Width / 2 ? -1 : 1);
        x = ScreenUtils.Fit1DToScreen(x, half.X + ScreenMargin, Screen.Width / 2, Screen.Width / 2);
        return (new Rect(new Vector2(x, y) - half, size), y >= at.Y);
    }

    public override void SetCustomInfo(BaseRewardImageInfo rewardImageInfo, IRewardBubbleInfo info)
    {
        base.SetCustomInfo(rewardImageInfo, info);
        if (info is ItemBubbleInfo chest)
            chest.Contents.ShowIn(Background);
        DeactivateInfo();
    }

    public override void ActivateInfo()
    {
        base.ActivateInfo();
        AnimationAnchorRect.KillTweens();
        Background.Get<Layout>()!.Apply();

        // The bubble has one size on screen, however its picture is scaled.
        Node.WorldScale = new(1 / ScreenUtils.PerUnitPixel());
        var world = RewardImageInfo.GetParentRect.WorldRect;
        var picture = Rect.Between(Camera.ToScreen(world.Min), Camera.ToScreen(world.Max));
        Background.SetScale(MathF.Min(1, (Screen.Width - 2 * ScreenMargin) / Background.Size.X));
        var (bubble, above) = Place(picture, Background.Size * Background.Scale, OpensBelow);
        var root = new Vector2(picture.Center.X, above ? bubble.Min.Y : bubble.Max.Y);
        Node.WorldPosition = Camera.ToWorld(root);
        Background.Position = bubble.Center - root;
        ArrowImage.Node.Rotation = above ? 0 : -180;

        AnimationAnchorRect.SetScale(0);
        AnimationAnchorRect.ScaleTo(1, 0.2f).With(Ease.OutCubic);
    }

    public override List<Node> GetOnDeselectObjects() => DeselectObjects;
}

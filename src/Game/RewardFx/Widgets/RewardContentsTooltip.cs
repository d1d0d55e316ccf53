namespace RibbonRoom;

/// <summary>A tooltip that lists the contents of a reward. It opens on the side with enough space.</summary>
public class RewardContentsTooltip : RewardTooltipBase
{
    private const float DistanceToReward = 10 + Screen.Height / 55;
    private const float ScreenMargin = 24;

    /// <summary>How far the panel extends beyond its arrow, so that the arrow stays clear of the round corner.</summary>
    private const float PanelWidthBeyondArrow = 110;

    public Picture BackgroundImage = null!;
    public Picture ArrowImage = null!;
    public Node ScaledPanel = null!;
    public List<Node> NodesInsideTooltip = [];

    /// <summary>True if the tooltip opens below the reward when there is space on both sides.</summary>
    protected virtual bool PrefersSpaceBelow => TooltipController.PrefersSpaceBelow;

    private Node BackgroundNode => BackgroundImage.Node;

    /// <summary>Calculates the position of a tooltip next to a reward, in screen units.</summary>
    /// <param name="prefersSpaceBelow">True to use the space below the reward if there is space on both sides.</param>
    public static (Rect Bubble, bool Above) CalculateBubblePosition(Rect rewardRect, Vector2 tooltipSize, bool prefersSpaceBelow = false)
    {
        var rewardCenter = rewardRect.Center;
        var halfSize = tooltipSize / 2;
        float centreDistance = rewardRect.Height / 2 + halfSize.Y + DistanceToReward;
        bool fitsAbove = rewardCenter.Y + centreDistance <= Screen.Height - halfSize.Y;
        bool fitsBelow = rewardCenter.Y - centreDistance >= halfSize.Y;
        float y = Screen.Height / 2;
        if (fitsBelow && (prefersSpaceBelow || !fitsAbove))
            y = rewardCenter.Y - centreDistance;
        else if (fitsAbove)
            y = rewardCenter.Y + centreDistance;
        float shiftToMiddle = MathF.Max(0, halfSize.X - PanelWidthBeyondArrow);
        float x = rewardCenter.X > Screen.Width / 2 ? rewardCenter.X - shiftToMiddle : rewardCenter.X + shiftToMiddle;
        x = ScreenUtils.ClampToScreenEdges(x, halfSize.X + ScreenMargin, Screen.Width / 2, Screen.Width / 2);
        var bubble = new Rect(new Vector2(x, y) - halfSize, tooltipSize);
        bool isAbove = y >= rewardCenter.Y;
        return (bubble, isAbove);
    }

    public override void Initialize(RewardTooltipController tooltipController, IRewardTooltipContent content)
    {
        base.Initialize(tooltipController, content);
        if (content is RewardContentsTooltipContent chest)
            chest.Rewards.CreateRewardViews(BackgroundNode);
        Hide();
    }

    public override void Show()
    {
        base.Show();
        ScaledPanel.KillTweens();
        BackgroundNode.GetComponent<Layout>()!.PlaceChildren();

        // The tooltip has the same size on the screen, whatever the scale of the reward.
        Node.WorldScale = new(1 / ScreenUtils.GetScreenUnitsPerWorldUnit());
        var world = TooltipController.RewardNode.WorldRect;
        var rewardRect = Rect.FromCorners(Camera.WorldToScreen(world.Min), Camera.WorldToScreen(world.Max));
        BackgroundNode.SetScale(MathF.Min(1, (Screen.Width - 2 * ScreenMargin) / BackgroundNode.Size.X));
        var (tooltipRect, above) = CalculateBubblePosition(rewardRect, BackgroundNode.Size * BackgroundNode.Scale, PrefersSpaceBelow);
        var arrowTip = new Vector2(rewardRect.Center.X, above ? tooltipRect.Min.Y : tooltipRect.Max.Y);
        Node.WorldPosition = Camera.ScreenToWorld(arrowTip);
        BackgroundNode.Position = tooltipRect.Center - arrowTip;
        ArrowImage.Node.Rotation = above ? 0 : -180;

        ScaledPanel.SetScale(0);
        ScaledPanel.ScaleTo(1, 0.2f).SetEase(Ease.OutCubic);
    }

    public override List<Node> GetNodesInsideTooltip() => NodesInsideTooltip;
}

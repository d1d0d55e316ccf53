namespace RibbonRoom;

/// <summary>A tooltip that lists the contents of a reward. It opens on the side with enough space.</summary>
public class RewardContentsTooltip : Component
{
    private const float DistanceToReward = 10 + Screen.Height / 55;
    private const float ScreenMargin = 24;

    /// <summary>How far the panel extends sideways beyond its arrow, so that the arrow does not touch the panel's round corner.</summary>
    private const float PanelWidthBeyondArrow = 110;

    public Picture BackgroundImage = null!;
    public Picture ArrowImage = null!;
    public Node ScaledPanel = null!;

    /// <summary>The nodes that can be clicked without closing the tooltip.</summary>
    public List<Node> NodesInsideTooltip = [];

    private RewardTooltipOpener _opener = null!;
    private Vector2 _scrollOffsetWhenOpened;

    /// <summary>True if the tooltip opens below the reward when there is space on both sides.</summary>
    protected virtual bool PrefersSpaceBelow => _opener.PrefersSpaceBelow;

    private Node BackgroundNode => BackgroundImage.Node;

    /// <summary>Calculates the position of a tooltip next to a reward, in screen units.</summary>
    public static (Rect Bubble, bool Above) CalculateTooltipPosition(Rect rewardRect, Vector2 tooltipSize, bool prefersSpaceBelow = false)
    {
        var halfSize = tooltipSize / 2;
        float x = CalculateTooltipX(rewardRect.Center.X, halfSize.X);
        float y = CalculateTooltipY(rewardRect, halfSize.Y, prefersSpaceBelow);
        var bubble = new Rect(new Vector2(x, y) - halfSize, tooltipSize);
        bool isAbove = y >= rewardRect.Center.Y;
        return (bubble, isAbove);
    }

    private static float CalculateTooltipX(float rewardX, float halfWidth)
    {
        const float screenCenter = Screen.Width / 2;
        float shiftToCenter = MathF.Max(0, halfWidth - PanelWidthBeyondArrow);
        float x = rewardX > screenCenter ? rewardX - shiftToCenter : rewardX + shiftToCenter;
        return ScreenUtils.ClampCoordinateToScreen(
            x,
            halfWidth + ScreenMargin,
            screenHalfSize: Screen.Width / 2,
            screenCenter: screenCenter
        );
    }

    private static float CalculateTooltipY(Rect rewardRect, float halfHeight, bool prefersSpaceBelow)
    {
        float centerDistance = rewardRect.Height / 2 + halfHeight + DistanceToReward;
        float yAbove = rewardRect.Center.Y + centerDistance;
        float yBelow = rewardRect.Center.Y - centerDistance;
        bool fitsAbove = yAbove <= Screen.Height - halfHeight;
        bool fitsBelow = yBelow >= halfHeight;
        if (fitsAbove && fitsBelow)
            return prefersSpaceBelow ? yBelow : yAbove;
        if (fitsAbove)
            return yAbove;
        if (fitsBelow)
            return yBelow;
        return Screen.Height / 2;
    }

    public virtual void Initialize(RewardTooltipOpener opener, IRewardTooltipContent content)
    {
        _opener = opener;
        if (content is RewardListTooltipContent chest)
            chest.Rewards.CreateRewardViews(BackgroundNode);
        Hide();
    }

    public void Show()
    {
        Node.SetActive(true);
        _scrollOffsetWhenOpened = GetScrollOffset();
        ScaledPanel.KillTweens();
        BackgroundNode.GetComponent<Layout>()!.PlaceChildren();
        PlaceBesideReward();
        ScaledPanel.SetScale(0);
        ScaledPanel.ScaleTo(1, 0.2f).SetEase(Ease.OutCubic);
    }

    public void Hide() => Node.SetActive(false);

    private void PlaceBesideReward()
    {
        // The tooltip has the same size on the screen, whatever the scale of the reward.
        Node.WorldScale = new(1 / ScreenUtils.GetScreenUnitsPerWorldUnit());
        var rewardWorldRect = _opener.RewardNode.WorldRect;
        var rewardRect = Rect.FromCorners(Camera.WorldToScreen(rewardWorldRect.Min), Camera.WorldToScreen(rewardWorldRect.Max));
        BackgroundNode.SetScale(MathF.Min(1, (Screen.Width - 2 * ScreenMargin) / BackgroundNode.Size.X));
        var (tooltipRect, isAbove) = CalculateTooltipPosition(rewardRect, BackgroundNode.Size * BackgroundNode.Scale, PrefersSpaceBelow);
        var arrowTip = new Vector2(rewardRect.Center.X, isAbove ? tooltipRect.Min.Y : tooltipRect.Max.Y);
        Node.WorldPosition = Camera.ScreenToWorld(arrowTip);
        BackgroundNode.Position = tooltipRect.Center - arrowTip;
        ArrowImage.Node.Rotation = isAbove ? 0 : -180;
    }

    /// <summary>Closes the tooltip when the list below it is scrolled, for example with the mouse wheel.</summary>
    protected override void LateUpdate()
    {
        if (Vector2.Distance(GetScrollOffset(), _scrollOffsetWhenOpened) > 1)
            Hide();
    }

    private Vector2 GetScrollOffset()
    {
        var totalOffset = Vector2.Zero;
        var scrollView = Node.GetComponentInParents<ScrollView>();
        while (scrollView is not null)
        {
            totalOffset += scrollView.ScrollOffset;
            scrollView = scrollView.Node.Parent?.GetComponentInParents<ScrollView>();
        }
        return totalOffset;
    }
}

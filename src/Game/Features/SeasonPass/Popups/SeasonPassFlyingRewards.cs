namespace RibbonRoom;

/// <summary>What has just been claimed, on its way up and out of sight.</summary>
public sealed class SeasonPassFlyingRewards : Component
{
    /// <summary>The share of the screen that stays free on either side.</summary>
    private const float ScreenMarginFraction = 0.08f;

    public Group BodyGroup = null!;
    public Node RewardsRow = null!;

    public void FlyFrom(Vector2 worldPosition, IEnumerable<RewardEntry> rewards)
    {
        rewards.CreateRewardViews(RewardsRow);
        RewardsRow.GetComponent<Layout>()!.PlaceChildren();
        Node.WorldPosition = worldPosition;

        // The grandest presents hold more than fits side by side, and beside the edge even a few things would leave the screen.
        var stage = Node.GetComponentInParents<ScreenSpace>()!.Node.WorldRect;
        stage = stage.Expand(-ScreenMarginFraction * stage.Width);
        RewardsRow.Scale *= MathF.Min(1, stage.Width / RewardsRow.WorldRect.Width);
        var row = RewardsRow.WorldRect;
        float overflowLeft = MathF.Max(0, stage.Min.X - row.Min.X);
        float overflowRight = MathF.Max(0, row.Max.X - stage.Max.X);
        Node.WorldPosition += new Vector2(overflowLeft - overflowRight, 0);
        AnimationLoop.Named("SeasonRewardRise").StartAnimation(BodyGroup.Node, BodyGroup).OnComplete(Node.Destroy);
    }
}

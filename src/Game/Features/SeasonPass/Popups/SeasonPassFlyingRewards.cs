/*
 * Shows claimed rewards in a row that rises from a given place and then removes itself.
 * FlyRewardsFrom creates the views, fits them into the screen and starts the animation, whose end
 * destroys the node, so each instance serves one flight.
 */
namespace RibbonRoom;

/// <summary>Claimed rewards that rise and disappear.</summary>
public sealed class SeasonPassFlyingRewards : Component
{
    /// <summary>The fraction of the screen's width that stays free on each side.</summary>
    private const float ScreenMarginFraction = 0.08f;

    public Group RewardsGroup = null!;
    public Node RewardsRow = null!;

    public void FlyRewardsFrom(Vector2 worldPosition, IEnumerable<RewardEntry> rewards)
    {
        rewards.CreateRewardViews(RewardsRow);
        // Must come before the fitting, which measures the row as laid out.
        RewardsRow.GetComponent<Layout>()!.PlaceChildren();
        Node.WorldPosition = worldPosition;
        FitRewardsRowIntoScreen();
        AnimationPreset.GetByName("SeasonRewardRise").StartAnimation(RewardsGroup.Node, RewardsGroup).OnComplete(Node.Destroy);
    }

    private void FitRewardsRowIntoScreen()
    {
        // Keeps the rewards on the screen.
        var visibleArea = Node.GetComponentInParents<ScreenSpaceRoot>()!.Node.WorldRect;
        // On a screen 1000 wide, 80 stay free on each side and 840 remain.
        visibleArea = visibleArea.Expand(-ScreenMarginFraction * visibleArea.Width);
        // Only ever shrinks: a row of 1050 in 840 is scaled by 0.8, a narrower one keeps its size.
        RewardsRow.Scale *= MathF.Min(1, visibleArea.Width / RewardsRow.WorldRect.Width);
        // Measured only now, since the scaling has changed the edges.
        var row = RewardsRow.WorldRect;
        float overflowLeft = MathF.Max(0, visibleArea.Min.X - row.Min.X);
        float overflowRight = MathF.Max(0, row.Max.X - visibleArea.Max.X);
        // Moves sideways only: a row that reaches 30 past the right edge shifts by -30.
        Node.WorldPosition += new Vector2(overflowLeft - overflowRight, 0);
    }
}

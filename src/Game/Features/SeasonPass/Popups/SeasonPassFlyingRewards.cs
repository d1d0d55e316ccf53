namespace RibbonRoom;

/// <summary>What has just been claimed, on its way up and out of sight.</summary>
public sealed class SeasonPassFlyingRewards : Component
{
    /// <summary>The share of the screen that stays free on either side.</summary>
    private const float Margin = 0.08f;

    public Group Body = null!;
    public Node Row = null!;

    public void Fly(Vector2 worldPosition, IEnumerable<RewardEntry> prizes)
    {
        prizes.ShowIn(Row);
        Row.Get<Layout>()!.Apply();
        Node.WorldPosition = worldPosition;

        // The grandest presents hold more than fits side by side, and beside the edge even a few things would leave the screen.
        var stage = Node.GetInParents<ScreenSpace>()!.Node.WorldRect;
        stage = stage.Grown(-Margin * stage.Width);
        Row.Scale *= MathF.Min(1, stage.Width / Row.WorldRect.Width);
        var row = Row.WorldRect;
        float shift = MathF.Max(0, stage.Min.X - row.Min.X) - MathF.Max(0, row.Max.X - stage.Max.X);
        Node.WorldPosition += new Vector2(shift, 0);
        AnimationLoop.Named("SeasonRewardRise").StartAnim(Body.Node, Body).OnComplete(Node.Destroy);
    }
}

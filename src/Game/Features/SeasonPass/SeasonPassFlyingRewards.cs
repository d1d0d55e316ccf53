namespace VevazAzovaz.TimedFeatures;

/// <summary>What has just been claimed, on its way up and out of sight.</summary>
public sealed class SeasonPassFlyingRewards : Component
{
    public Group Body = null!;
    public Node Row = null!;

    public void Fly(Vector2 worldPosition, IEnumerable<IReward> parts)
    {
        foreach (var part in parts)
            Views.Create<BaseRewardImage>(nameof(BaseRewardImage), Row).Show(SeasonRewards.FaceOf(part));
        Row.Get<Layout>()!.Apply();
        // The grandest presents hold more than fits side by side.
        Row.Scale *= MathF.Min(1, Screen.Width / Row.Size.X);
        Node.WorldPosition = worldPosition;
        // Beside the edge a chest's many things would leave the screen.
        float reach = MathF.Max(0, (Screen.Width - Row.Size.X * Row.Scale.X) / 2);
        Node.AnchoredPosition = Node.AnchoredPosition.WithX(Math.Clamp(Node.AnchoredPosition.X, -reach, reach));
        AnimationLoop.Named("SeasonRewardRise").StartAnim(Body.Node, Body).OnComplete(Node.Destroy);
    }
}

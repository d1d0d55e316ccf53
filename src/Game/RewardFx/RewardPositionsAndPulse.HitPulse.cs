namespace RibbonRoom;

public static partial class RewardPositionsAndPulse
{
    private const float PulseSeconds = 0.03f;

    private static readonly PerGame<List<Node>> PulsingNodes = new(static () => []);

    /// <summary>Shrinks and restores a node that was hit by a reward. It always ends at scale 1.</summary>
    public static void PulseNodeHitByReward(Node hitNode, bool pulseParent = false)
    {
        if (PulsingNodes.Value.Contains(hitNode))
            return;
        var target = pulseParent ? hitNode.Parent ?? hitNode : hitNode;
        target.KillTweens();
        PulsingNodes.Value.Add(target);
        target
            .ScaleTo(0.9f, PulseSeconds)
            .OnComplete(() => target.ScaleTo(1, PulseSeconds))
            .OnKill(() => PulsingNodes.Value.Remove(target));
    }
}

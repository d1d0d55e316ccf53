namespace RibbonRoom;

public static partial class AnimationHelper
{
    private const float PulseSeconds = 0.03f;

    public static readonly List<Node> ScalingDownList = [];

    /// <summary>The short flinch of something that a reward has hit. It always ends at scale 1.</summary>
    public static void AnimateTarget(Node targetAnimated, bool animateParent = false)
    {
        if (ScalingDownList.Contains(targetAnimated))
            return;
        var target = animateParent ? targetAnimated.Parent ?? targetAnimated : targetAnimated;
        target.KillTweens();
        ScalingDownList.Add(target);
        target.ScaleTo(0.9f, PulseSeconds).OnComplete(() => target.ScaleTo(1, PulseSeconds)).OnKill(() => ScalingDownList.Remove(target));
    }
}

namespace Groundwork;

/// <summary>Animates the scale to a value.</summary>
public sealed class DoScale : AnimationStep
{
    public Vector2 scale;

    protected override bool DurationDependsOnDistance => false;

    protected override bool SupportsAnimationCurve => true;

    public Tween StartScalingTo(Node node, Vector2 target, float customScale)
    {
        float ratio = GetDurationFactor(node, target);
        return SetDelayAndEase(node.ScaleTo(customScale, Duration * ratio), ratio);
    }

    protected override Tween CreateTween(AnimationStepContext context, float seconds) => context.Node.ScaleTo(scale, seconds);
}

public sealed class DoShakeScale : AnimationStep
{
    public Vector2 strength;
    public int vibrato = 10;
    public bool fadeOut = true;

    public override Tween? StartWithoutOtherSteps(Node node, Vector2 target = default) => StartStep(new(node, FadeTarget: null, target, 1));

    protected override Tween CreateTween(AnimationStepContext context, float seconds) =>
        context.Node.ShakeScale(strength, seconds, vibrato, fadeOut);
}

/// <summary>Fades the component that was passed to the animation when it was started.</summary>
public sealed class DoFade : AnimationStep
{
    public float alpha;

    protected override Tween? CreateTween(AnimationStepContext context, float seconds) =>
        context.FadeTarget switch
        {
            Visual visual => visual.Fade(alpha, seconds),
            Group group => group.Fade(alpha, seconds),
            _ => null,
        };
}

public sealed class DoDelay : AnimationStep
{
    protected override bool DurationDependsOnDistance => false;

    protected override Tween CreateTween(AnimationStepContext context, float seconds) =>
        Tween.AnimateProgress(seconds, static _ => { }, context.Node);
}

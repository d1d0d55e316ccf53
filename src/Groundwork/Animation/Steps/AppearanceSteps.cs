/*
 * Steps that change scale or opacity, or only fill time. AnimationStep.StartStep computes the
 * seconds, calls CreateTween, then adds delay and ease to the result.
 */
namespace Groundwork;

/// <summary>Animates the scale to a value.</summary>
public sealed record DoScale : AnimationStep
{
    public Vector2 Scale { get; init; }

    protected override bool DurationDependsOnDistance => false;

    protected override bool SupportsAnimationCurve => true;

    /// <summary>
    /// Unlike CreateTween, this applies the distance factor if IsDurationDynamic is set: a Duration
    /// of 0.2 with factor 1.5 takes 0.3 seconds, and the delay grows likewise.
    /// </summary>
    public Tween StartScalingTo(Node node, Vector2 target, float customScale)
    {
        float ratio = GetDurationFactor(node, target);
        return SetDelayAndEase(node.ScaleTo(customScale, Duration * ratio), ratio);
    }

    protected override Tween CreateTween(AnimationStepContext context, float seconds) => context.Node.ScaleTo(Scale, seconds);
}

public sealed record DoShakeScale : AnimationStep
{
    public Vector2 Strength { get; init; }
    public int Vibrato { get; init; } = 10;
    public bool FadeOut { get; init; } = true;

    /// <summary>
    /// The fixed factor 1 keeps the authored duration even for a dynamic step, which a preset would
    /// stretch.
    /// </summary>
    public override Tween? StartWithoutOtherSteps(Node node, Vector2 target = default) => StartStep(new(node, FadeTarget: null, target, 1));

    protected override Tween CreateTween(AnimationStepContext context, float seconds) =>
        context.Node.ShakeScale(Strength, seconds, Vibrato, FadeOut);
}

/// <summary>Fades the component that was passed to the animation when it was started.</summary>
public sealed record DoFade : AnimationStep
{
    public float Alpha { get; init; }

    /// <summary>
    /// Null makes the preset skip the step. StartWithoutOtherSteps passes no fade target, so it
    /// ends here too.
    /// </summary>
    protected override Tween? CreateTween(AnimationStepContext context, float seconds) =>
        context.FadeTarget switch
        {
            Visual visual => visual.Fade(Alpha, seconds),
            Group group => group.Fade(Alpha, seconds),
            _ => null,
        };
}

public sealed record DoDelay : AnimationStep
{
    protected override bool DurationDependsOnDistance => false;

    /// <summary>
    /// The callback changes nothing; the tween only occupies its seconds in the sequence.
    /// </summary>
    protected override Tween CreateTween(AnimationStepContext context, float seconds) =>
        Tween.AnimateProgress(seconds, static _ => { }, context.Node);
}

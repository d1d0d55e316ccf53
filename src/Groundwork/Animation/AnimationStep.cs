namespace Groundwork;

/// <summary>One step of an <see cref="AnimationPreset"/>. A change affects every later start of the animation.</summary>
public abstract class AnimationStep
{
    public float Duration;
    public float Delay;
    public bool IgnoreDelay;

    /// <summary>True if the duration and the delay are longer for a more distant target.</summary>
    public bool IsDurationDynamic;

    /// <summary>True to start with the previous step, false to start after all previous steps.</summary>
    public bool Join = true;

    /// <summary>With the default value, the tween keeps its own ease function.</summary>
    public Ease Ease;

    public bool UseCurve;
    public KeyframeCurve? AnimationCurve;

    protected virtual bool DurationDependsOnDistance => true;

    protected virtual bool SupportsAnimationCurve => false;

    /// <summary>Starts only this step. Returns null if there is nothing to animate.</summary>
    public virtual Tween? StartSingleStep(Node transform, Vector2 target = default) =>
        StartStep(new(transform, FadeTarget: null, target, GetTargetDistanceRatioOrOne(transform, target)));

    /// <summary>Returns the distance to the target, divided by the target's height above the lower edge of the screen.</summary>
    public static float GetTargetDistanceRatio(Node transform, Vector2 target)
    {
        float height = MathF.Abs(target.Y - Camera.CurrentVisibleArea.Min.Y);
        return height < 1e-4f ? 1 : Vector2.Distance(transform.WorldPosition, target) / height;
    }

    internal Tween? StartStep(Node node, Component? fadeTarget, Vector2 target, Vector2 durationTarget) =>
        StartStep(new(node, fadeTarget, target, GetTargetDistanceRatioOrOne(node, durationTarget)));

    protected abstract Tween? CreateTween(AnimationStepContext run, float seconds);

    protected float GetTargetDistanceRatioOrOne(Node transform, Vector2 target) =>
        IsDurationDynamic ? GetTargetDistanceRatio(transform, target) : 1;

    protected Tween SetDelayAndEase(Tween tween, float durationRatio = 1)
    {
        if (!IgnoreDelay)
            tween.SetDelay(Delay * durationRatio);
        if (SupportsAnimationCurve && UseCurve && AnimationCurve is not null)
            return tween.SetEase(AnimationCurve);
        return Ease == default ? tween : tween.SetEase(Ease);
    }

    protected Tween? StartStep(AnimationStepContext run)
    {
        float ratio = DurationDependsOnDistance ? run.TargetDistanceRatio : 1;
        return CreateTween(run, Duration * ratio) is { } tween ? SetDelayAndEase(tween, ratio) : null;
    }

    /// <summary>The objects and values that a step needs when it starts.</summary>
    protected readonly record struct AnimationStepContext(Node Node, Component? FadeTarget, Vector2 Target, float TargetDistanceRatio);
}

namespace Groundwork;

/// <summary>One step of an <see cref="AnimationPreset"/>. Steps cannot change, because all uses of the animation share them.</summary>
public abstract record AnimationStep
{
    public float Duration { get; init; }
    public float Delay { get; init; }
    public bool IgnoreDelay { get; init; }

    /// <summary>True if the duration and the delay are longer for a more distant target.</summary>
    public bool IsDurationDynamic { get; init; }

    /// <summary>True to start with the previous step, false to start after all previous steps.</summary>
    public bool Join { get; init; } = true;

    /// <summary>With the default value, the tween keeps its own ease function.</summary>
    public Ease Ease { get; init; }

    public bool UseCurve { get; init; }
    public KeyframeCurve? AnimationCurve { get; init; }

    protected virtual bool DurationDependsOnDistance => true;

    protected virtual bool SupportsAnimationCurve => false;

    /// <summary>Starts only this step. Returns null if there is nothing to animate.</summary>
    public virtual Tween? StartWithoutOtherSteps(Node node, Vector2 target = default) =>
        StartStep(new(node, FadeTarget: null, target, GetDurationFactor(node, target)));

    /// <summary>Returns the distance to the target, divided by the target's height above the lower edge of the screen.</summary>
    public static float GetDurationFactorForDistance(Node node, Vector2 target)
    {
        float height = MathF.Abs(target.Y - Camera.CurrentVisibleArea.Min.Y);
        return height < 1e-4f ? 1 : Vector2.Distance(node.WorldPosition, target) / height;
    }

    internal Tween? StartStep(Node node, Component? fadeTarget, Vector2 target, Vector2 pointWhoseDistanceSetsDuration) =>
        StartStep(new(node, fadeTarget, target, GetDurationFactor(node, pointWhoseDistanceSetsDuration)));

    protected abstract Tween? CreateTween(AnimationStepContext context, float seconds);

    protected float GetDurationFactor(Node node, Vector2 target) => IsDurationDynamic ? GetDurationFactorForDistance(node, target) : 1;

    protected Tween SetDelayAndEase(Tween tween, float delayFactor = 1)
    {
        if (!IgnoreDelay)
            tween.SetDelay(Delay * delayFactor);
        if (SupportsAnimationCurve && UseCurve && AnimationCurve is not null)
            return tween.SetEase(AnimationCurve);
        return Ease == default ? tween : tween.SetEase(Ease);
    }

    protected Tween? StartStep(AnimationStepContext context)
    {
        float ratio = DurationDependsOnDistance ? context.DurationFactor : 1;
        return CreateTween(context, Duration * ratio) is { } tween ? SetDelayAndEase(tween, ratio) : null;
    }

    /// <summary>The objects and values that a step needs when it starts.</summary>
    protected readonly record struct AnimationStepContext(Node Node, Component? FadeTarget, Vector2 Target, float DurationFactor);
}

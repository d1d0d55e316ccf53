namespace Groundwork;

/// <summary>One authored step of an <see cref="AnimationLoop"/>. Steps are shared: a change holds for every later start.</summary>
public abstract class AnimationItem
{
    public float Duration;
    public float Delay;
    public bool IgnoreDelay;

    /// <summary>Duration and delay grow with the distance to the target.</summary>
    public bool IsDurationDynamic;

    /// <summary>Starts with the step before it, rather than after everything so far.</summary>
    public bool Join = true;

    /// <summary>Unset leaves the tween's own.</summary>
    public Ease Ease;

    public bool UseCurve;
    public Curve? AnimationCurve;

    protected virtual bool UsesDistance => true;

    protected virtual bool UsesCurve => false;

    /// <summary>The step's tween by itself; none when it has nothing to work on.</summary>
    public virtual Tween? StartSingleStep(Node transform, Vector2 target = default) =>
        Start(new(transform, FadeTarget: null, target, GetDistanceRatioOrOne(transform, target)));

    /// <summary>The distance to the target, in heights of the target above the screen's lower edge.</summary>
    public static float GetTargetDistanceRatio(Node transform, Vector2 target)
    {
        float height = MathF.Abs(target.Y - Camera.CurrentVisibleArea.Min.Y);
        return height < 1e-4f ? 1 : Vector2.Distance(transform.WorldPosition, target) / height;
    }

    internal Tween? Start(Node transform, Component? faded, Vector2 target, Vector2 dynamicTarget) =>
        Start(new(transform, faded, target, GetDistanceRatioOrOne(transform, dynamicTarget)));

    protected abstract Tween? GetTween(StepContext run, float seconds);

    protected float GetDistanceRatioOrOne(Node transform, Vector2 target) =>
        IsDurationDynamic ? GetTargetDistanceRatio(transform, target) : 1;

    protected Tween SetDelayAndEase(Tween tween, float ratio = 1)
    {
        if (!IgnoreDelay)
            tween.SetDelay(Delay * ratio);
        if (UsesCurve && UseCurve && AnimationCurve is not null)
            return tween.SetEase(AnimationCurve);
        return Ease == default ? tween : tween.SetEase(Ease);
    }

    protected Tween? Start(StepContext run)
    {
        float ratio = UsesDistance ? run.DistanceRatio : 1;
        return GetTween(run, Duration * ratio) is { } tween ? SetDelayAndEase(tween, ratio) : null;
    }

    /// <summary>What one start works on.</summary>
    protected readonly record struct StepContext(Node Node, Component? FadeTarget, Vector2 Target, float DistanceRatio);
}

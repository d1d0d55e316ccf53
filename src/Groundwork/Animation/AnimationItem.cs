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

    protected virtual bool FollowsDistance => true;

    protected virtual bool FollowsCurve => false;

    /// <summary>The step's tween by itself; none when it has nothing to work on.</summary>
    public virtual Tween? StartSingle(Node transform, Vector2 target = default) =>
        Start(new(transform, Faded: null, target, DistanceRatio(transform, target)));

    /// <summary>The distance to the target, in heights of the target above the screen's lower edge.</summary>
    public static float GetTargetDistanceRatio(Node transform, Vector2 target)
    {
        float height = MathF.Abs(target.Y - Camera.CurrentView.Min.Y);
        return height < 1e-4f ? 1 : Vector2.Distance(transform.WorldPosition, target) / height;
    }

    internal Tween? Start(Node transform, Component? faded, Vector2 target, Vector2 dynamicTarget) =>
        Start(new(transform, faded, target, DistanceRatio(transform, dynamicTarget)));

    protected abstract Tween? GetTween(Run run, float seconds);

    protected float DistanceRatio(Node transform, Vector2 target) => IsDurationDynamic ? GetTargetDistanceRatio(transform, target) : 1;

    protected Tween SetOptions(Tween tween, float ratio = 1)
    {
        if (!IgnoreDelay)
            tween.Delay(Delay * ratio);
        if (FollowsCurve && UseCurve && AnimationCurve is not null)
            return tween.With(AnimationCurve);
        return Ease == default ? tween : tween.With(Ease);
    }

    protected Tween? Start(Run run)
    {
        float ratio = FollowsDistance ? run.Ratio : 1;
        return GetTween(run, Duration * ratio) is { } tween ? SetOptions(tween, ratio) : null;
    }

    /// <summary>What one start works on.</summary>
    protected readonly record struct Run(Node Node, Component? Faded, Vector2 Target, float Ratio);
}

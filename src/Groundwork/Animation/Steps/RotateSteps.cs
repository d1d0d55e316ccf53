namespace Groundwork;

/// <summary>
/// How the angle is used: rotate to it in the shorter direction, rotate exactly to it even beyond 360°, or add it to the current angle.
/// </summary>
public enum RotateMode
{
    Fast,
    FastBeyond360,
    LocalAxisAdd,
}

/// <summary>
/// Rotates to an angle, and repeats this rotation <see cref="Period"/> times. If the step is part of a longer animation, the angle is also
/// multiplied by <see cref="Period"/>.
/// </summary>
public sealed class DoRotate : AnimationStep
{
    public RotateMode Mode;
    public float EndValue;
    public int Period = 1;
    public bool IsDynamicRotation;

    public override Tween StartSingleStep(Node transform, Vector2 target = default)
    {
        float ratio = GetTargetDistanceRatioOrOne(transform, target);
        return SetDelayAndEase(CreateRotation(transform, () => EndValue, Mode, Duration * ratio).SetLoops(Period), ratio);
    }

    internal static Tween CreateRotation(Node node, Func<float> getAngle, RotateMode mode, float seconds) =>
        Tween.Create(node, target: null, seconds, () =>
        {
            float from = node.Rotation;
            float change = mode switch
            {
                RotateMode.Fast => MathF.IEEERemainder(getAngle() - from, 360),
                RotateMode.FastBeyond360 => getAngle() - from,
                _ => getAngle(),
            };
            return t => node.Rotation = from + change * t;
        });

    protected override Tween CreateTween(AnimationStepContext run, float seconds)
    {
        float end = Period == 0 ? EndValue : EndValue * Period * (IsDynamicRotation ? run.TargetDistanceRatio : 1);
        return CreateRotation(run.Node, () => end, Mode, seconds).SetLoops(Period);
    }
}

/// <summary>Rotates to an angle in world coordinates, in the shorter direction.</summary>
public sealed class DoRotateQuaternion : AnimationStep
{
    public float EndValue;

    protected override Tween CreateTween(AnimationStepContext run, float seconds) =>
        DoRotate.CreateRotation(run.Node, () => EndValue - (run.Node.Parent?.WorldRotation ?? 0), RotateMode.Fast, seconds);
}

/// <summary>Rotates to an angle in the parent's coordinates, in the shorter direction.</summary>
public sealed class DoLocalRotateQuaternion : AnimationStep
{
    public float EndValue;

    protected override Tween CreateTween(AnimationStepContext run, float seconds) =>
        DoRotate.CreateRotation(run.Node, () => EndValue, RotateMode.Fast, seconds);
}

/// <summary>Swings back and forth, less and less.</summary>
public sealed class DoPunchRotation : AnimationStep
{
    public float Punch;
    public int Vibrato = 10;
    public float Elasticity = 1;

    protected override Tween CreateTween(AnimationStepContext run, float seconds) =>
        run.Node.PunchRotation(Punch, seconds, Vibrato, Elasticity);
}

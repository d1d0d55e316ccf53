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
public sealed record DoRotate : AnimationStep
{
    public RotateMode Mode { get; init; }
    public float EndValue { get; init; }
    public int Period { get; init; } = 1;
    public bool IsDynamicRotation { get; init; }

    public override Tween StartWithoutOtherSteps(Node node, Vector2 target = default)
    {
        float ratio = GetDurationFactor(node, target);
        return SetDelayAndEase(CreateRotation(node, () => EndValue, Mode, Duration * ratio).SetLoops(Period), ratio);
    }

    internal static Tween CreateRotation(Node node, Func<float> getAngle, RotateMode mode, float seconds) =>
        Tween.Create(node, target: null, seconds, () =>
        {
            float from = node.Rotation;
            float change = mode switch
            {
                RotateMode.Fast => MathF.IEEERemainder(getAngle() - from, 360),
                RotateMode.FastBeyond360 => getAngle() - from,
                RotateMode.LocalAxisAdd => getAngle(),
                _ => throw new ArgumentOutOfRangeException(nameof(mode)),
            };
            return t => node.Rotation = from + change * t;
        });

    protected override Tween CreateTween(AnimationStepContext context, float seconds)
    {
        float end = Period == 0 ? EndValue : EndValue * Period * (IsDynamicRotation ? context.DurationFactor : 1);
        return CreateRotation(context.Node, () => end, Mode, seconds).SetLoops(Period);
    }
}

/// <summary>Rotates to an angle in world coordinates, in the shorter direction.</summary>
public sealed record DoRotateQuaternion : AnimationStep
{
    public float EndValue { get; init; }

    protected override Tween CreateTween(AnimationStepContext context, float seconds) =>
        DoRotate.CreateRotation(context.Node, () => EndValue - (context.Node.Parent?.WorldRotation ?? 0), RotateMode.Fast, seconds);
}

/// <summary>Rotates to an angle in the parent's coordinates, in the shorter direction.</summary>
public sealed record DoLocalRotateQuaternion : AnimationStep
{
    public float EndValue { get; init; }

    protected override Tween CreateTween(AnimationStepContext context, float seconds) =>
        DoRotate.CreateRotation(context.Node, () => EndValue, RotateMode.Fast, seconds);
}

/// <summary>Swings back and forth, less and less.</summary>
public sealed record DoPunchRotation : AnimationStep
{
    public float Punch { get; init; }
    public int Vibrato { get; init; } = 10;
    public float Elasticity { get; init; } = 1;

    protected override Tween CreateTween(AnimationStepContext context, float seconds) =>
        context.Node.PunchRotation(Punch, seconds, Vibrato, Elasticity);
}

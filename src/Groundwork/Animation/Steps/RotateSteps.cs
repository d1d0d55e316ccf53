namespace Groundwork;

/// <summary>Whether a rotation takes the short way, goes by the numbers, or adds to the angle it finds.</summary>
public enum RotateMode
{
    Fast,
    FastBeyond360,
    LocalAxisAdd,
}

/// <summary>To an angle, <see cref="Period"/> times over; within a loop the angle is multiplied as well.</summary>
public sealed class DoRotate : AnimationItem
{
    public RotateMode Mode;
    public float EndValue;
    public int Period = 1;
    public bool IsDynamicRotation;

    public override Tween StartSingle(Node transform, Vector2 target = default)
    {
        float ratio = DistanceRatio(transform, target);
        return SetOptions(Turn(transform, () => EndValue, Mode, Duration * ratio).Loops(Period), ratio);
    }

    internal static Tween Turn(Node node, Func<float> end, RotateMode mode, float seconds) => Tween.Of(node, target: null, seconds, () =>
        {
            float from = node.Rotation;
            float by = mode switch
            {
                RotateMode.Fast => MathF.IEEERemainder(end() - from, 360),
                RotateMode.FastBeyond360 => end() - from,
                _ => end(),
            };
            return t => node.Rotation = from + by * t;
        });

    protected override Tween GetTween(Run run, float seconds)
    {
        float end = Period == 0 ? EndValue : EndValue * Period * (IsDynamicRotation ? run.Ratio : 1);
        return Turn(run.Node, () => end, Mode, seconds).Loops(Period);
    }
}

/// <summary>The short way to an angle in the world.</summary>
public sealed class DoRotateQuaternion : AnimationItem
{
    public float EndValue;

    protected override Tween GetTween(Run run, float seconds) =>
        DoRotate.Turn(run.Node, () => EndValue - (run.Node.Parent?.WorldRotation ?? 0), RotateMode.Fast, seconds);
}

/// <summary>The short way to an angle within its parent.</summary>
public sealed class DoLocalRotateQuaternion : AnimationItem
{
    public float EndValue;

    protected override Tween GetTween(Run run, float seconds) => DoRotate.Turn(run.Node, () => EndValue, RotateMode.Fast, seconds);
}

/// <summary>A swing that dies away.</summary>
public sealed class DoPunchRotation : AnimationItem
{
    public float Punch;
    public int Vibrato = 10;
    public float Elasticity = 1;

    protected override Tween GetTween(Run run, float seconds) => run.Node.PunchRotation(Punch, seconds, Vibrato, Elasticity);
}

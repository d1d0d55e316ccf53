namespace Groundwork;

/// <summary>To the target in the world.</summary>
public sealed class DoMove : AnimationItem
{
    protected override bool UsesDistance => false;

    protected override bool UsesCurve => true;

    public Tween GetTween(Node transform, Vector2 target) => SetDelayAndEase(transform.Move(target, Duration));

    protected override Tween GetTween(StepContext run, float seconds) => run.Node.Move(run.Target, seconds);
}

/// <summary>To the target's x in the world.</summary>
public sealed class DoMoveXTarget : AnimationItem
{
    protected override bool UsesCurve => true;

    protected override Tween GetTween(StepContext run, float seconds) => run.Node.MoveX(run.Target.X, seconds);
}

/// <summary>To the target's y in the world.</summary>
public sealed class DoMoveYTarget : AnimationItem
{
    protected override bool UsesCurve => true;

    protected override Tween GetTween(StepContext run, float seconds) => run.Node.MoveY(run.Target.Y, seconds);
}

/// <summary>By world units, from where it is when the loop starts.</summary>
public sealed class DoMoveOffset : AnimationItem
{
    public Vector2 Offset;

    protected override bool UsesDistance => false;

    protected override bool UsesCurve => true;

    protected override Tween GetTween(StepContext run, float seconds) => run.Node.Move(run.Node.WorldPosition + Offset, seconds);
}

/// <summary>Sideways by world units, from where it is when the loop starts.</summary>
public sealed class DoMoveXOffset : AnimationItem
{
    public float offset;

    protected override Tween GetTween(StepContext run, float seconds) => run.Node.MoveX(run.Node.WorldPosition.X + offset, seconds);
}

/// <summary>Up by world units, from where it is when the loop starts.</summary>
public sealed class DoMoveYOffset : AnimationItem
{
    public float offset;

    protected override Tween GetTween(StepContext run, float seconds) => run.Node.MoveY(run.Node.WorldPosition.Y + offset, seconds);
}

/// <summary>To the target within its parent.</summary>
public sealed class DoLocalMove : AnimationItem
{
    protected override Tween GetTween(StepContext run, float seconds) => run.Node.MoveLocal(run.Target, seconds);
}

/// <summary>Sideways within its parent, from where it is when the step begins.</summary>
public sealed class DoLocalMoveX : AnimationItem
{
    public float end;

    protected override Tween GetTween(StepContext run, float seconds) => Tween.Create(run.Node, target: null, seconds, () =>
        {
            var (from, by) = (run.Node.Position.X, end);
            return t => run.Node.Position = run.Node.Position.WithX(from + by * t);
        });
}

/// <summary>Up within its parent, from where it is when the step begins.</summary>
public sealed class DoLocalMoveY : AnimationItem
{
    public float end;

    protected override Tween GetTween(StepContext run, float seconds) => Tween.Create(run.Node, target: null, seconds, () =>
        {
            var (from, by) = (run.Node.Position.Y, end);
            return t => run.Node.Position = run.Node.Position.WithY(from + by * t);
        });
}

/// <summary>In arcs to the target in the world.</summary>
public sealed class DoJump : AnimationItem
{
    public float JumpPower;
    public int NumberOfJumps = 1;

    protected override Tween GetTween(StepContext run, float seconds) => run.Node.Jump(run.Target, JumpPower, NumberOfJumps, seconds);
}

/// <summary>In arcs to the target within its parent.</summary>
public sealed class DoLocalJump : AnimationItem
{
    public float JumpPower;
    public int NumberOfJumps = 1;

    protected override Tween GetTween(StepContext run, float seconds) => run.Node.JumpLocal(run.Target, JumpPower, NumberOfJumps, seconds);
}

namespace Groundwork;

/// <summary>Moves to the target in world coordinates.</summary>
public sealed class DoMove : AnimationStep
{
    protected override bool DurationDependsOnDistance => false;

    protected override bool SupportsAnimationCurve => true;

    public Tween CreateTween(Node node, Vector2 target) => SetDelayAndEase(node.Move(target, Duration));

    protected override Tween CreateTween(AnimationStepContext context, float seconds) => context.Node.Move(context.Target, seconds);
}

/// <summary>Moves horizontally to the target's x in world coordinates.</summary>
public sealed class DoMoveXTarget : AnimationStep
{
    protected override bool SupportsAnimationCurve => true;

    protected override Tween CreateTween(AnimationStepContext context, float seconds) => context.Node.MoveX(context.Target.X, seconds);
}

/// <summary>Moves vertically to the target's y in world coordinates.</summary>
public sealed class DoMoveYTarget : AnimationStep
{
    protected override bool SupportsAnimationCurve => true;

    protected override Tween CreateTween(AnimationStepContext context, float seconds) => context.Node.MoveY(context.Target.Y, seconds);
}

/// <summary>Moves by an offset in world units, relative to the position at the start of the animation.</summary>
public sealed class DoMoveOffset : AnimationStep
{
    public Vector2 Offset;

    protected override bool DurationDependsOnDistance => false;

    protected override bool SupportsAnimationCurve => true;

    protected override Tween CreateTween(AnimationStepContext context, float seconds) =>
        context.Node.Move(context.Node.WorldPosition + Offset, seconds);
}

/// <summary>Moves horizontally by an offset in world units, like <see cref="DoMoveOffset"/>.</summary>
public sealed class DoMoveXOffset : AnimationStep
{
    public float offset;

    protected override Tween CreateTween(AnimationStepContext context, float seconds) =>
        context.Node.MoveX(context.Node.WorldPosition.X + offset, seconds);
}

/// <summary>Moves vertically by an offset in world units, like <see cref="DoMoveOffset"/>.</summary>
public sealed class DoMoveYOffset : AnimationStep
{
    public float offset;

    protected override Tween CreateTween(AnimationStepContext context, float seconds) =>
        context.Node.MoveY(context.Node.WorldPosition.Y + offset, seconds);
}

/// <summary>Moves to the target in the parent's coordinates.</summary>
public sealed class DoLocalMove : AnimationStep
{
    protected override Tween CreateTween(AnimationStepContext context, float seconds) => context.Node.MoveLocal(context.Target, seconds);
}

/// <summary>Moves horizontally in the parent's coordinates, relative to the position at the start of this step.</summary>
public sealed class DoLocalMoveX : AnimationStep
{
    public float end;

    protected override Tween CreateTween(AnimationStepContext context, float seconds) =>
        Tween.Create(context.Node, target: null, seconds, () =>
        {
            var (from, by) = (context.Node.Position.X, end);
            return t => context.Node.Position = context.Node.Position.WithX(from + by * t);
        });
}

/// <summary>Moves vertically in the parent's coordinates, relative to the position at the start of this step.</summary>
public sealed class DoLocalMoveY : AnimationStep
{
    public float end;

    protected override Tween CreateTween(AnimationStepContext context, float seconds) =>
        Tween.Create(context.Node, target: null, seconds, () =>
        {
            var (from, by) = (context.Node.Position.Y, end);
            return t => context.Node.Position = context.Node.Position.WithY(from + by * t);
        });
}

/// <summary>Jumps to the target in world coordinates.</summary>
public sealed class DoJump : AnimationStep
{
    public float JumpPower;
    public int NumberOfJumps = 1;

    protected override Tween CreateTween(AnimationStepContext context, float seconds) =>
        context.Node.Jump(context.Target, JumpPower, NumberOfJumps, seconds);
}

/// <summary>Jumps to the target in the parent's coordinates.</summary>
public sealed class DoLocalJump : AnimationStep
{
    public float JumpPower;
    public int NumberOfJumps = 1;

    protected override Tween CreateTween(AnimationStepContext context, float seconds) =>
        context.Node.JumpLocal(context.Target, JumpPower, NumberOfJumps, seconds);
}

namespace Groundwork;

/// <summary>Moves to the target in world coordinates.</summary>
public sealed record DoMove : AnimationStep
{
    protected override bool DurationDependsOnDistance => false;

    protected override bool SupportsAnimationCurve => true;

    public Tween CreateTween(Node node, Vector2 target) => SetDelayAndEase(node.Move(target, Duration));

    protected override Tween CreateTween(AnimationStepContext context, float seconds) => context.Node.Move(context.Target, seconds);
}

/// <summary>Moves horizontally to the target's x in world coordinates.</summary>
public sealed record DoMoveXTarget : AnimationStep
{
    protected override bool SupportsAnimationCurve => true;

    protected override Tween CreateTween(AnimationStepContext context, float seconds) => context.Node.MoveX(context.Target.X, seconds);
}

/// <summary>Moves vertically to the target's y in world coordinates.</summary>
public sealed record DoMoveYTarget : AnimationStep
{
    protected override bool SupportsAnimationCurve => true;

    protected override Tween CreateTween(AnimationStepContext context, float seconds) => context.Node.MoveY(context.Target.Y, seconds);
}

/// <summary>Moves by an offset in world units, relative to the position at the start of the animation.</summary>
public sealed record DoMoveOffset : AnimationStep
{
    public Vector2 Offset { get; init; }

    protected override bool DurationDependsOnDistance => false;

    protected override bool SupportsAnimationCurve => true;

    protected override Tween CreateTween(AnimationStepContext context, float seconds) =>
        context.Node.Move(context.Node.WorldPosition + Offset, seconds);
}

/// <summary>Moves horizontally by an offset in world units, like <see cref="DoMoveOffset"/>.</summary>
public sealed record DoMoveXOffset : AnimationStep
{
    public float Offset { get; init; }

    protected override Tween CreateTween(AnimationStepContext context, float seconds) =>
        context.Node.MoveX(context.Node.WorldPosition.X + Offset, seconds);
}

/// <summary>Moves vertically by an offset in world units, like <see cref="DoMoveOffset"/>.</summary>
public sealed record DoMoveYOffset : AnimationStep
{
    public float Offset { get; init; }

    protected override Tween CreateTween(AnimationStepContext context, float seconds) =>
        context.Node.MoveY(context.Node.WorldPosition.Y + Offset, seconds);
}

/// <summary>Moves to the target in the parent's coordinates.</summary>
public sealed record DoLocalMove : AnimationStep
{
    protected override Tween CreateTween(AnimationStepContext context, float seconds) => context.Node.MoveLocal(context.Target, seconds);
}

/// <summary>Moves horizontally in the parent's coordinates, relative to the position at the start of this step.</summary>
public sealed record DoLocalMoveX : AnimationStep
{
    public float End { get; init; }

    protected override Tween CreateTween(AnimationStepContext context, float seconds) =>
        Tween.Create(context.Node, target: null, seconds, () =>
        {
            var (from, by) = (context.Node.Position.X, End);
            return t => context.Node.Position = context.Node.Position.WithX(from + by * t);
        });
}

/// <summary>Moves vertically in the parent's coordinates, relative to the position at the start of this step.</summary>
public sealed record DoLocalMoveY : AnimationStep
{
    public float End { get; init; }

    protected override Tween CreateTween(AnimationStepContext context, float seconds) =>
        Tween.Create(context.Node, target: null, seconds, () =>
        {
            var (from, by) = (context.Node.Position.Y, End);
            return t => context.Node.Position = context.Node.Position.WithY(from + by * t);
        });
}

/// <summary>Jumps to the target in world coordinates.</summary>
public sealed record DoJump : AnimationStep
{
    public float JumpPower { get; init; }
    public int NumberOfJumps { get; init; } = 1;

    protected override Tween CreateTween(AnimationStepContext context, float seconds) =>
        context.Node.Jump(context.Target, JumpPower, NumberOfJumps, seconds);
}

/// <summary>Jumps to the target in the parent's coordinates.</summary>
public sealed record DoLocalJump : AnimationStep
{
    public float JumpPower { get; init; }
    public int NumberOfJumps { get; init; } = 1;

    protected override Tween CreateTween(AnimationStepContext context, float seconds) =>
        context.Node.JumpLocal(context.Target, JumpPower, NumberOfJumps, seconds);
}

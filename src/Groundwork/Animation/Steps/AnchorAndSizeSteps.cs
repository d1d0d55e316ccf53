namespace Groundwork;

/// <summary>Moves to an anchored position.</summary>
public sealed record DoAnchorPos : AnimationStep
{
    public Vector2 TargetPosition { get; init; }

    protected override Tween CreateTween(AnimationStepContext context, float seconds) =>
        context.Node.MoveToAnchoredPosition(TargetPosition, seconds);
}

/// <summary>Moves by an offset, relative to the anchored position at the start of the animation.</summary>
public sealed record DoAnchorPosOffset : AnimationStep
{
    public Vector2 Offset { get; init; }

    protected override Tween CreateTween(AnimationStepContext context, float seconds) =>
        context.Node.MoveToAnchoredPosition(context.Node.AnchoredPosition + Offset, seconds);
}

/// <summary>Moves horizontally to an anchored x.</summary>
public sealed record DoAnchorPosX : AnimationStep
{
    public float End { get; init; }

    protected override Tween CreateTween(AnimationStepContext context, float seconds) => context.Node.MoveToAnchoredX(End, seconds);
}

/// <summary>Moves horizontally by an offset, like <see cref="DoAnchorPosOffset"/>.</summary>
public sealed record DoAnchorPosXOffset : AnimationStep
{
    public float Offset { get; init; }

    protected override Tween CreateTween(AnimationStepContext context, float seconds) =>
        context.Node.MoveToAnchoredX(context.Node.AnchoredPosition.X + Offset, seconds);
}

/// <summary>Moves vertically to an anchored y.</summary>
public sealed record DoAnchorPosY : AnimationStep
{
    public float End { get; init; }

    protected override Tween CreateTween(AnimationStepContext context, float seconds) => context.Node.MoveToAnchoredY(End, seconds);
}

/// <summary>Moves vertically by an offset, like <see cref="DoAnchorPosOffset"/>.</summary>
public sealed record DoAnchorPosYOffset : AnimationStep
{
    public float Offset { get; init; }

    protected override Tween CreateTween(AnimationStepContext context, float seconds) =>
        context.Node.MoveToAnchoredY(context.Node.AnchoredPosition.Y + Offset, seconds);
}

/// <summary>Animates the size to a value.</summary>
public sealed record DoSizeDelta : AnimationStep
{
    public Vector2 SizeDelta { get; init; }

    protected override Tween CreateTween(AnimationStepContext context, float seconds) => context.Node.AnimateSizeDelta(SizeDelta, seconds);
}

namespace Groundwork;

/// <summary>Moves to an anchored position.</summary>
public sealed class DoAnchorPos : AnimationStep
{
    public Vector2 targetPosition;

    protected override Tween CreateTween(AnimationStepContext context, float seconds) =>
        context.Node.MoveToAnchoredPosition(targetPosition, seconds);
}

/// <summary>Moves by an offset, relative to the anchored position at the start of the animation.</summary>
public sealed class DoAnchorPosOffset : AnimationStep
{
    public Vector2 Offset;

    public DoAnchorPosOffset CopyWithOffset(Vector2 offset)
    {
        var copy = (DoAnchorPosOffset)MemberwiseClone();
        copy.Offset = offset;
        return copy;
    }

    protected override Tween CreateTween(AnimationStepContext context, float seconds) =>
        context.Node.MoveToAnchoredPosition(context.Node.AnchoredPosition + Offset, seconds);
}

/// <summary>Moves horizontally to an anchored x.</summary>
public sealed class DoAnchorPosX : AnimationStep
{
    public float end;

    protected override Tween CreateTween(AnimationStepContext context, float seconds) => context.Node.MoveToAnchoredX(end, seconds);
}

/// <summary>Moves horizontally by an offset, like <see cref="DoAnchorPosOffset"/>.</summary>
public sealed class DoAnchorPosXOffset : AnimationStep
{
    public float Offset;

    protected override Tween CreateTween(AnimationStepContext context, float seconds) =>
        context.Node.MoveToAnchoredX(context.Node.AnchoredPosition.X + Offset, seconds);
}

/// <summary>Moves vertically to an anchored y.</summary>
public sealed class DoAnchorPosY : AnimationStep
{
    public float end;

    protected override Tween CreateTween(AnimationStepContext context, float seconds) => context.Node.MoveToAnchoredY(end, seconds);
}

/// <summary>Moves vertically by an offset, like <see cref="DoAnchorPosOffset"/>.</summary>
public sealed class DoAnchorPosYOffset : AnimationStep
{
    public float Offset;

    protected override Tween CreateTween(AnimationStepContext context, float seconds) =>
        context.Node.MoveToAnchoredY(context.Node.AnchoredPosition.Y + Offset, seconds);
}

/// <summary>Animates the size to a value.</summary>
public sealed class DoSizeDelta : AnimationStep
{
    public Vector2 SizeDelta;

    protected override Tween CreateTween(AnimationStepContext context, float seconds) => context.Node.AnimateSizeDelta(SizeDelta, seconds);
}

namespace Groundwork;

/// <summary>To an anchored position.</summary>
public sealed class DoAnchorPos : AnimationItem
{
    public Vector2 targetPosition;

    protected override Tween GetTween(StepContext run, float seconds) => run.Node.MoveAnchored(targetPosition, seconds);
}

/// <summary>By an offset from the anchored position it has when the loop starts.</summary>
public sealed class DoAnchorPosOffset : AnimationItem
{
    public Vector2 Offset;

    protected override Tween GetTween(StepContext run, float seconds) => run.Node.MoveAnchored(run.Node.AnchoredPosition + Offset, seconds);
}

/// <summary>To an anchored x.</summary>
public sealed class DoAnchorPosX : AnimationItem
{
    public float end;

    protected override Tween GetTween(StepContext run, float seconds) => run.Node.MoveAnchoredX(end, seconds);
}

/// <summary>By an offset from the anchored x it has when the loop starts.</summary>
public sealed class DoAnchorPosXOffset : AnimationItem
{
    public float Offset;

    protected override Tween GetTween(StepContext run, float seconds) =>
        run.Node.MoveAnchoredX(run.Node.AnchoredPosition.X + Offset, seconds);
}

/// <summary>To an anchored y.</summary>
public sealed class DoAnchorPosY : AnimationItem
{
    public float end;

    protected override Tween GetTween(StepContext run, float seconds) => run.Node.MoveAnchoredY(end, seconds);
}

/// <summary>By an offset from the anchored y it has when the loop starts.</summary>
public sealed class DoAnchorPosYOffset : AnimationItem
{
    public float Offset;

    protected override Tween GetTween(StepContext run, float seconds) =>
        run.Node.MoveAnchoredY(run.Node.AnchoredPosition.Y + Offset, seconds);
}

/// <summary>To a size.</summary>
public sealed class DoSizeDelta : AnimationItem
{
    public Vector2 SizeDelta;

    protected override Tween GetTween(StepContext run, float seconds) => run.Node.AnimateSizeDelta(SizeDelta, seconds);
}

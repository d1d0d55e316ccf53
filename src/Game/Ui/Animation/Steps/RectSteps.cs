namespace VevazAzovaz.Ui;

/// <summary>By an offset from the anchored position it has when the loop starts.</summary>
public sealed class DoAnchorPosOffset : AnimationItem
{
    public Vector2 Offset;

    protected override Tween GetTween(Run run, float seconds) => run.Node.MoveAnchored(run.Node.AnchoredPosition + Offset, seconds);
}

/// <summary>To an anchored y.</summary>
public sealed class DOAnchorPosY : AnimationItem
{
    public float end;

    protected override Tween GetTween(Run run, float seconds) => run.Node.MoveAnchoredY(end, seconds);
}

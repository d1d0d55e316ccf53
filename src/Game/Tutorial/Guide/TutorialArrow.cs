namespace RibbonRoom;

/// <summary>The side of the target at which the arrow appears.</summary>
public enum TutorialArrowSide
{
    Above,
    Right,
    Below,
    Left,
}

/// <summary>The arrow that bounces beside a button or card.</summary>
public sealed class TutorialArrow : Component
{
    public Picture ArrowImage = null!;

    /// <summary>The distance between the arrow's tip and its target during one bounce, as a curve over time in seconds.</summary>
    public KeyframeCurve TipDistanceCurve = null!;
    public float FadeSeconds = 0.2f;

    private TutorialArrowSide _sideOfTarget;
    private float _elapsedSeconds;

    public Node? Target { get; private set; }

    public void Show(Node target, TutorialArrowSide side)
    {
        if (target != Target)
            _elapsedSeconds = 0;
        Target = target;
        _sideOfTarget = side;
        Node.Active = true;
        UpdatePositionAndFade();
    }

    /// <summary>Fades out the arrow at its current position.</summary>
    public void Hide() => Target = null;

    protected override void LateUpdate()
    {
        _elapsedSeconds += Time.DeltaSeconds;
        if (Target.IsAlive())
        {
            UpdatePositionAndFade();
            return;
        }
        Target = null;
        ArrowImage.Alpha -= Time.DeltaSeconds / FadeSeconds;
        Node.Active = ArrowImage.Alpha > 0;
    }

    private void UpdatePositionAndFade()
    {
        var area = Target!.WorldRect;
        (Node.WorldPosition, Node.Rotation) = _sideOfTarget switch
        {
            TutorialArrowSide.Above => (new Vector2(area.Center.X, area.Max.Y), 0),
            TutorialArrowSide.Below => (new Vector2(area.Center.X, area.Min.Y), 180),
            TutorialArrowSide.Left => (new Vector2(area.Min.X, area.Center.Y), 90),
            _ => (new Vector2(area.Max.X, area.Center.Y), -90),
        };
        ArrowImage.Node.Position = new Vector2(0, TipDistanceCurve.Evaluate(_elapsedSeconds % TipDistanceCurve.EndTime));
        ArrowImage.Alpha = Math.Min(1, _elapsedSeconds / FadeSeconds);
    }
}

namespace RibbonRoom;

/// <summary>From where the arrow points at its target.</summary>
public enum ArrowSide
{
    Above,
    Right,
    Below,
    Left,
}

/// <summary>The arrow that hops at the edge of a button or card.</summary>
public sealed class TutorialArrow : Component
{
    public Picture ArrowImage = null!;

    /// <summary>The tip's distance from the target, over the seconds of one hop.</summary>
    public Curve Hop = null!;
    public float FadeSeconds = 0.2f;

    private ArrowSide _side;
    private float _seconds;

    public Node? Target { get; private set; }

    public void Show(Node target, ArrowSide side)
    {
        if (target != Target)
            _seconds = 0;
        (Target, _side, Node.Active) = (target, side, true);
        Pose();
    }

    /// <summary>It fades where it stands.</summary>
    public void Hide() => Target = null;

    protected override void LateUpdate()
    {
        _seconds += Time.Delta;
        if (Target.IsAlive())
        {
            Pose();
            return;
        }
        Hide();
        ArrowImage.Alpha -= Time.Delta / FadeSeconds;
        Node.Active = ArrowImage.Alpha > 0;
    }

    private void Pose()
    {
        var area = Target!.WorldRect;
        (Node.WorldPosition, Node.Rotation) = _side switch
        {
            ArrowSide.Above => (new Vector2(area.Center.X, area.Max.Y), 0),
            ArrowSide.Below => (new Vector2(area.Center.X, area.Min.Y), 180),
            ArrowSide.Left => (new Vector2(area.Min.X, area.Center.Y), 90),
            _ => (new Vector2(area.Max.X, area.Center.Y), -90),
        };
        ArrowImage.Node.Position = new Vector2(0, Hop.At(_seconds % Hop.EndTime));
        ArrowImage.Alpha = Math.Min(1, _seconds / FadeSeconds);
    }
}

namespace VevazAzovaz.Tutorial;

/// <summary>The arrow that hops at the edge of a button or card.</summary>
public sealed class TutorialArrow : Component
{
    public Picture ArrowImage = null!;

    /// <summary>The tip's distance from the target, over the seconds of one hop.</summary>
    public Curve Hop = null!;
    public float FadeSeconds = 0.2f;

    private bool _isDirectionBottom;
    private float _seconds;

    public Node? Target { get; private set; }

    public void Show(Node target, bool isDirectionBottom)
    {
        if (target != Target)
            _seconds = 0;
        (Target, _isDirectionBottom, Node.Active) = (target, isDirectionBottom, true);
        Pose();
    }

    public void Hide() => (Target, Node.Active) = (null, false);

    protected override void LateUpdate()
    {
        _seconds += Time.Delta;
        if (Target.IsAlive())
            Pose();
        else
            Hide();
    }

    private void Pose()
    {
        var area = Target!.WorldRect;
        Node.WorldPosition = new Vector2(area.Center.X, _isDirectionBottom ? area.Max.Y : area.Min.Y);
        Node.Rotation = _isDirectionBottom ? 0 : 180;
        ArrowImage.Node.Position = new Vector2(0, Hop.At(_seconds % Hop.EndTime));
        ArrowImage.Alpha = Math.Min(1, _seconds / FadeSeconds);
    }
}

namespace RibbonRoom;

/// <summary>One movement of the hand, as curves over its seconds. It repeats when <see cref="Press"/> ends.</summary>
public sealed class HandGesture
{
    /// <summary>0 hovers, 1 touches.</summary>
    public Curve Press = null!;

    /// <summary>The life of the ring that a touch sends out, from 0 to 1.</summary>
    public Curve Ripple = null!;

    /// <summary>0 is at the target, 1 at the destination.</summary>
    public Curve? Travel;
    public Curve? Alpha;
}

/// <summary>The gloved hand that shows a tap, a double tap or a drag.</summary>
public sealed class TutorialHand : Component
{
    public HandGesture Tap = null!,
        DoubleTap = null!,
        Drag = null!;
    public Group Visibility = null!;
    public Node Glove = null!;
    public Picture Ripple = null!;

    /// <summary>The ghost of the item that a drag takes along.</summary>
    public Picture Carried = null!;

    /// <summary>Where the finger tip waits between touches.</summary>
    public Vector2 Hover;
    public float PressedScale = 1,
        CarriedAlpha = 1,
        FadeSeconds = 0.15f;

    /// <summary>This near the right or lower edge, the hand comes from the left or turns up by so many degrees.</summary>
    public float EdgeRoom,
        EdgeTurn;

    private HandGesture _gesture = null!;
    private float _seconds;

    public Node? Target { get; private set; }
    public Node? Destination { get; private set; }

    public void Show(HandGesture gesture, Node target, Node? destination)
    {
        if ((gesture, target, destination) == (_gesture, Target, Destination))
            return;
        (_gesture, Target, Destination, _seconds) = (gesture, target, destination, 0);
        Node.Active = true;
        Pose();
    }

    public void Hide() => (Target, Destination, Node.Active) = (null, null, false);

    protected override void LateUpdate()
    {
        _seconds += Time.Delta;
        if (Target.IsAlive() && (Destination ?? Target).IsAlive())
            Pose();
        else
            Hide();
    }

    private bool IsNearRightEdge(Vector2 place) => Camera.ToScreen(place).X > Screen.Width - EdgeRoom;

    /// <summary>How far the hand is turned there to stay on the screen.</summary>
    /// <param name="atRightEdge">What the right edge alone asks for.</param>
    private float TurnAt(Vector2 place, float atRightEdge)
    {
        var isLow = Camera.ToScreen(place).Y < EdgeRoom;
        return IsNearRightEdge(place) && atRightEdge != 0 ? atRightEdge - (isLow ? EdgeTurn : 0)
            : isLow ? EdgeTurn
            : 0;
    }

    private void Pose()
    {
        var time = _seconds % _gesture.Press.EndTime;
        var (press, ripple) = (_gesture.Press.At(time), _gesture.Ripple.At(time));
        var (from, to) = (Target!.WorldRect.Center, (Destination ?? Target).WorldRect.Center);
        Node.WorldPosition = Vector2.Lerp(from, to, _gesture.Travel?.At(time) ?? 0);
        Visibility.Alpha = Target.IsActiveInTree ? Math.Min(_seconds / FadeSeconds, _gesture.Alpha?.At(time) ?? 1) : 0;

        // It turns on its way, for the one end may lie at the left edge and the other at the right.
        Node.Flipped = Destination == null && IsNearRightEdge(from);
        Node.Rotation = Node.Flipped ? -TurnAt(from, 0) : float.Lerp(TurnAt(from, -90), TurnAt(to, -90), _gesture.Travel?.At(time) ?? 0);
        Glove.Position = Hover * (1 - press);
        Glove.SetScale(float.Lerp(1, PressedScale, press));
        Ripple.Node.SetScale(ripple);
        Ripple.Alpha = 1 - ripple * ripple;
        Carried.Alpha = Destination == null ? 0 : press * CarriedAlpha;
    }
}

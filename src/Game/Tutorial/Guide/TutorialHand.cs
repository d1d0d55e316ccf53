namespace RibbonRoom;

/// <summary>One movement of the hand, as curves over its seconds. It repeats when <see cref="PressCurve"/> ends.</summary>
public sealed class HandGesture
{
    /// <summary>0 hovers, 1 touches.</summary>
    public Curve PressCurve = null!;

    /// <summary>The life of the ring that a touch sends out, from 0 to 1.</summary>
    public Curve RippleCurve = null!;

    /// <summary>0 is at the target, 1 at the destination.</summary>
    public Curve? TravelCurve;
    public Curve? AlphaCurve;
}

/// <summary>The gloved hand that shows a tap, a double tap or a drag.</summary>
public sealed class TutorialHand : Component
{
    public HandGesture TapGesture = null!,
        DoubleTapGesture = null!,
        DragGesture = null!;
    public Group VisibilityGroup = null!;
    public Node Glove = null!;
    public Picture Ripple = null!;

    /// <summary>The ghost of the item that a drag takes along.</summary>
    public Picture DraggedItemImage = null!;

    /// <summary>Where the finger tip waits between touches.</summary>
    public Vector2 HoverOffset;
    public float PressedScale = 1,
        DraggedItemAlpha = 1,
        FadeSeconds = 0.15f;

    /// <summary>This near the right or lower edge, the hand comes from the left or turns up by so many degrees.</summary>
    public float EdgeDistanceForRotation,
        EdgeRotationDegrees;

    private HandGesture _gesture = null!;
    private float _gestureSeconds;

    public Node? Target { get; private set; }
    public Node? Destination { get; private set; }

    public void Show(HandGesture gesture, Node target, Node? destination)
    {
        if (gesture == _gesture && target == Target && destination == Destination)
            return;
        _gesture = gesture;
        Target = target;
        Destination = destination;
        _gestureSeconds = 0;
        Node.Active = true;
        UpdatePose();
    }

    public void Hide()
    {
        Target = null;
        Destination = null;
        Node.Active = false;
    }

    protected override void LateUpdate()
    {
        _gestureSeconds += Time.DeltaSeconds;
        if (Target.IsAlive() && (Destination ?? Target).IsAlive())
            UpdatePose();
        else
            Hide();
    }

    private bool IsNearRightEdge(Vector2 position) => Camera.WorldToScreen(position).X > Screen.Width - EdgeDistanceForRotation;

    /// <summary>How far the hand is turned there to stay on the screen.</summary>
    /// <param name="rotationAtRightEdge">What the right edge alone asks for.</param>
    private float GetRotationAt(Vector2 position, float rotationAtRightEdge)
    {
        var isNearBottom = Camera.WorldToScreen(position).Y < EdgeDistanceForRotation;
        var rotationAtBottom = isNearBottom ? EdgeRotationDegrees : 0;
        var isTurnedByRightEdge = rotationAtRightEdge != 0 && IsNearRightEdge(position);
        return isTurnedByRightEdge ? rotationAtRightEdge - rotationAtBottom : rotationAtBottom;
    }

    private void UpdatePose()
    {
        var time = _gestureSeconds % _gesture.PressCurve.EndTime;
        var press = _gesture.PressCurve.Evaluate(time);
        var ripple = _gesture.RippleCurve.Evaluate(time);
        var travel = _gesture.TravelCurve?.Evaluate(time) ?? 0;
        var alpha = _gesture.AlphaCurve?.Evaluate(time) ?? 1;
        var from = Target!.WorldRect.Center;
        var to = (Destination ?? Target).WorldRect.Center;
        Node.WorldPosition = Vector2.Lerp(from, to, travel);
        VisibilityGroup.Alpha = Target.IsActiveInTree ? Math.Min(_gestureSeconds / FadeSeconds, alpha) : 0;

        // It turns on its way, for the one end may lie at the left edge and the other at the right.
        Node.Flipped = Destination == null && IsNearRightEdge(from);
        Node.Rotation = Node.Flipped ? -GetRotationAt(from, 0) : float.Lerp(GetRotationAt(from, -90), GetRotationAt(to, -90), travel);
        Glove.Position = HoverOffset * (1 - press);
        Glove.SetScale(float.Lerp(1, PressedScale, press));
        Ripple.Node.SetScale(ripple);
        Ripple.Alpha = 1 - ripple * ripple;
        DraggedItemImage.Alpha = Destination == null ? 0 : press * DraggedItemAlpha;
    }
}

namespace RibbonRoom;

/// <summary>One gesture of the hand, as curves over time in seconds. It repeats when <see cref="PressCurve"/> ends.</summary>
public sealed class TutorialHandGesture
{
    /// <summary>How far the finger is pressed down: 0 while the hand hovers, 1 while it touches the target.</summary>
    public KeyframeCurve PressCurve = null!;

    /// <summary>The progress of the ring that spreads from a touch, from 0 to 1.</summary>
    public KeyframeCurve RippleCurve = null!;

    /// <summary>How far the hand has moved from the dragged item (0) to the place where it is dropped (1).</summary>
    public KeyframeCurve? TravelCurve;
    public KeyframeCurve? AlphaCurve;
}

/// <summary>The gloved hand that shows a tap, a double tap or a drag.</summary>
public sealed class TutorialHand : Component
{
    public TutorialHandGesture TapGesture = null!,
        DoubleTapGesture = null!,
        DragGesture = null!;
    public Group VisibilityGroup = null!;
    public Node Glove = null!;
    public Picture Ripple = null!;

    /// <summary>The transparent copy of the item that the hand drags.</summary>
    public Picture DraggedItemImage = null!;

    /// <summary>The position of the finger tip between two touches, relative to the target.</summary>
    public Vector2 HoverOffset;
    public float PressedScale = 1,
        DraggedItemAlpha = 1,
        FadeSeconds = 0.15f;

    /// <summary>
    /// If the hand is closer than this to the right edge of the screen, it is mirrored. If it is that close to the lower edge, it is
    /// rotated.
    /// </summary>
    public float ScreenEdgeDistanceWhereHandTurns,
        RotationDegreesNearScreenEdge;

    private TutorialHandGesture _gesture = null!;
    private float _elapsedGestureSeconds;

    public Node? Target { get; private set; }
    public Node? Destination { get; private set; }

    public void Show(TutorialHandGesture gesture, Node target, Node? destination)
    {
        if (gesture == _gesture && target == Target && destination == Destination)
            return;
        _gesture = gesture;
        Target = target;
        Destination = destination;
        _elapsedGestureSeconds = 0;
        Node.Active = true;
        UpdateGesturePose();
    }

    public void Hide()
    {
        Target = null;
        Destination = null;
        Node.Active = false;
    }

    protected override void LateUpdate()
    {
        _elapsedGestureSeconds += Time.DeltaSeconds;
        if (Target.IsAlive() && (Destination ?? Target).IsAlive())
            UpdateGesturePose();
        else
            Hide();
    }

    private bool IsNearRightEdge(Vector2 position) => Camera.WorldToScreen(position).X > Screen.Width - ScreenEdgeDistanceWhereHandTurns;

    /// <summary>Returns the rotation in degrees that keeps the hand on the screen at this position.</summary>
    /// <param name="rotationAtRightEdge">The rotation near the right edge, or 0 if that edge does not matter.</param>
    private float GetHandRotationAt(Vector2 position, float rotationAtRightEdge)
    {
        var isNearBottom = Camera.WorldToScreen(position).Y < ScreenEdgeDistanceWhereHandTurns;
        var rotationAtBottom = isNearBottom ? RotationDegreesNearScreenEdge : 0;
        var isTurnedByRightEdge = rotationAtRightEdge != 0 && IsNearRightEdge(position);
        return isTurnedByRightEdge ? rotationAtRightEdge - rotationAtBottom : rotationAtBottom;
    }

    private void UpdateGesturePose()
    {
        var time = _elapsedGestureSeconds % _gesture.PressCurve.EndTime;
        var press = _gesture.PressCurve.Evaluate(time);
        var ripple = _gesture.RippleCurve.Evaluate(time);
        var travel = _gesture.TravelCurve?.Evaluate(time) ?? 0;
        var alpha = _gesture.AlphaCurve?.Evaluate(time) ?? 1;
        var from = Target!.WorldRect.Center;
        var to = (Destination ?? Target).WorldRect.Center;
        Node.WorldPosition = Vector2.Lerp(from, to, travel);
        VisibilityGroup.Alpha = Target.IsActiveInTree ? Math.Min(_elapsedGestureSeconds / FadeSeconds, alpha) : 0;

        FlipAndRotateHand(from, to, travel);
        Glove.Position = HoverOffset * (1 - press);
        Glove.SetScale(float.Lerp(1, PressedScale, press));
        Ripple.Node.SetScale(ripple);
        Ripple.Alpha = 1 - ripple * ripple;
        DraggedItemImage.Alpha = Destination == null ? 0 : press * DraggedItemAlpha;
    }

    private void FlipAndRotateHand(Vector2 from, Vector2 to, float travelFraction)
    {
        // During a drag, the hand is not mirrored but rotated gradually, because it may move from one edge of the screen to the other.
        Node.Flipped = Destination == null && IsNearRightEdge(from);
        if (Node.Flipped)
        {
            Node.Rotation = -GetHandRotationAt(from, rotationAtRightEdge: 0);
        }
        else
        {
            var startRotation = GetHandRotationAt(from, rotationAtRightEdge: -90);
            var endRotation = GetHandRotationAt(to, rotationAtRightEdge: -90);
            Node.Rotation = float.Lerp(startRotation, endRotation, travelFraction);
        }
    }
}

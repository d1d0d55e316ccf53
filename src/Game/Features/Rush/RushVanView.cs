/*
 * Moves the van along a spline by a fraction from 0 to 1 and keeps its facing, tilt and clips in
 * step with the road. PlaceOnRoad must come first, as it stores the road that DriveToRoadFraction
 * follows. Both go through MoveToRoadFraction, which may start a turn, and the turn's end time
 * then slows the next frames of the drive.
 */
namespace RibbonRoom;

/// <summary>
/// The van on the road. Where the road changes its direction from left to right or back, the van turns around and drives more slowly.
/// </summary>
public sealed class RushVanView : Component
{
    private const float MinDirectionXToTurnAround = 0.25f,
        SpeedFactorWhileTurning = 0.45f,
        TiltSmoothingSpeed = 9;

    public Figure VanFigure = null!;

    public float SecondsForWholeRoad = 15;
    public float MaxTiltDegrees = 26;

    private Spline _road = null!;
    private bool _isFacingLeft;
    private double _turnAroundEndsAtGameSeconds;

    public float RoadFraction { get; private set; }

    private string ClipNameSuffix => _isFacingLeft ? "L" : "R";

    public void PlaceOnRoad(Spline road, float roadFraction)
    {
        _road = road;
        // Facing is set before the move, so that placing the van doesn't trigger a turn.
        _isFacingLeft = road.GetDirectionAtProgress(roadFraction).X < 0;
        MoveToRoadFraction(roadFraction, smoothsTilt: false);
        VanFigure.PlayClip($"STOP_{ClipNameSuffix}", loop: true);
    }

    /// <param name="targetFraction">
    /// The target as a fraction of the road's length. If the van is already past it, the drive ends at once.
    /// </param>
    /// <param name="onEachFrame">Called after each movement.</param>
    public async Task DriveToRoadFraction(float targetFraction, Action onEachFrame)
    {
        VanFigure.PlayClip($"MOVE_{ClipNameSuffix}", loop: true);
        while (RoadFraction < targetFraction)
        {
            await Async.WaitForNextFrame(DestroyToken);
            var speed = Time.GameSeconds < _turnAroundEndsAtGameSeconds ? SpeedFactorWhileTurning : 1;
            // At full speed, a frame of 0.15 seconds covers 0.01 of a 15-second road, or 0.0045
            // while turning. The minimum makes the van stop exactly at the target, which also ends
            // the loop.
            MoveToRoadFraction(Math.Min(targetFraction, RoadFraction + speed * Time.DeltaSeconds / SecondsForWholeRoad), smoothsTilt: true);
            onEachFrame();
        }
        VanFigure.PlayClip($"STOP_{ClipNameSuffix}", loop: true);
    }

    private void MoveToRoadFraction(float roadFraction, bool smoothsTilt)
    {
        RoadFraction = roadFraction;
        Node.Position = _road.GetPositionAtProgress(roadFraction);
        var direction = _road.GetDirectionAtProgress(roadFraction);
        // The threshold depends on the current facing. On a nearly vertical stretch, with X
        // between -0.25 and 0.25, the van keeps its side instead of flipping back and forth.
        var hasRoadTurned = _isFacingLeft ? direction.X > MinDirectionXToTurnAround : direction.X < -MinDirectionXToTurnAround;
        if (hasRoadTurned)
            TurnAround();
        TiltAlongRoad(direction, smoothsTilt);
    }

    private void TiltAlongRoad(Vector2 direction, bool isSmooth)
    {
        // The absolute X measures the slope regardless of the side. For a direction of (-1, 1),
        // the slope is 45 degrees, limited to 26, and becomes -26 because the van faces left.
        var slope = MathF.Atan2(direction.Y, Math.Abs(direction.X)) / Maths.DegreesToRadians;
        var angle = Math.Clamp(slope, -MaxTiltDegrees, MaxTiltDegrees) * (_isFacingLeft ? -1 : 1);
        // The cap prevents overshooting on long frames: 0.2 seconds would give 1.8, which becomes
        // 1.
        var tiltFraction = Math.Min(1, TiltSmoothingSpeed * Time.DeltaSeconds);
        Node.Rotation = isSmooth ? Maths.Lerp(Node.Rotation, angle, tiltFraction) : angle;
    }

    private void TurnAround()
    {
        // Flipped first, so the suffix in both clip names below stands for the new side.
        _isFacingLeft = !_isFacingLeft;
        var turn = $"TURN_{ClipNameSuffix}";
        VanFigure.PlayClip(turn).PoseBlendSeconds = 0;
        VanFigure.QueueClip($"MOVE_{ClipNameSuffix}", loop: true).PoseBlendSeconds = 0;
        _turnAroundEndsAtGameSeconds = Time.GameSeconds + VanFigure.GetClipDuration(turn);
    }
}

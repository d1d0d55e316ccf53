namespace RibbonRoom;

/// <summary>The van on its road. It turns where the road does, and slows down for it.</summary>
public sealed class RushCarController : Component
{
    private const float FacingThreshold = 0.25f,
        TurningSpeed = 0.45f;

    public Figure Body = null!;

    /// <summary>What the whole road would take.</summary>
    public float RoadSeconds = 15;
    public float SteepestAngle = 26;

    private Spline _way = null!;
    private bool _isLeft;
    private double _turnEnds;

    public float Share { get; private set; }

    private string Side => _isLeft ? "L" : "R";

    public void Place(Spline way, float share)
    {
        _way = way;
        _isLeft = way.Direction(share).X < 0;
        UpdateMovement(share, isSmooth: false);
        Body.Play($"STOP_{Side}", loop: true);
    }

    /// <param name="target">A share of the road. A drive that starts past it is over at once.</param>
    /// <param name="moved">Hears of every step.</param>
    public async Task Drive(float target, Action moved)
    {
        Body.Play($"MOVE_{Side}", loop: true);
        while (Share < target)
        {
            await Async.NextFrame(Life);
            var speed = Time.Now < _turnEnds ? TurningSpeed : 1;
            UpdateMovement(Math.Min(target, Share + speed * Time.Delta / RoadSeconds), isSmooth: true);
            moved();
        }
        Body.Play($"STOP_{Side}", loop: true);
    }

    private void UpdateMovement(float share, bool isSmooth)
    {
        Share = share;
        Node.Position = _way.Position(share);
        var direction = _way.Direction(share);
        if (_isLeft ? direction.X > FacingThreshold : direction.X < -FacingThreshold)
            TurnAnimation();
        var slope = MathF.Atan2(direction.Y, Math.Abs(direction.X)) / Maths.DegreesToRadians;
        var angle = Math.Clamp(slope, -SteepestAngle, SteepestAngle) * (_isLeft ? -1 : 1);
        Node.Rotation = isSmooth ? Maths.Lerp(Node.Rotation, angle, Math.Min(1, 9 * Time.Delta)) : angle;
    }

    private void TurnAnimation()
    {
        _isLeft = !_isLeft;
        var turn = $"TURN_{Side}";
        Body.Play(turn).MixDuration = 0;
        Body.Queue($"MOVE_{Side}", loop: true).MixDuration = 0;
        _turnEnds = Time.Now + Body.DurationOf(turn);
    }
}

namespace RibbonRoom;

/// <summary>Turns the wheel clockwise and lets it run out on a given slot. Every peg that passes flicks the stopper.</summary>
public sealed class PrizeWheelSpinner : Component
{
    public const float SlotDegrees = 360f / PrizeWheelHandler.Slots;

    // It turns until the player stops it. Faster, the light and dark fields would flicker.
    private const float TopSpeed = 240,
        SpeedUpSeconds = 0.9f,
        LeastRunOut = 225,
        RunOutPower = 1.8f;
    private const float FlickDegrees = 24,
        FlickRecovery = 12,
        RestingBlink = 0.6f,
        TurningBlink = 0.18f;

    public Node SpinWheel = null!;
    public Node Stopper = null!;
    public Node Lights = null!;

    private float _turned,
        _speed;
    private Tween? _speedUp;

    private int PegsPassed => (int)(_turned / SlotDegrees + 0.5f);

    public void StartSpinning() => _speedUp = Tween.Value(0, TopSpeed, SpeedUpSeconds, speed => _speed = speed, Node).With(Ease.OutQuad);

    /// <summary>The run-out begins at the wheel's top speed, so that the press is not seen as a jolt.</summary>
    public Task PlayStopAnimation(int slot)
    {
        _speedUp?.Kill();
        _speed = 0;
        float earliest = _turned + LeastRunOut;
        float end = earliest + (360 - (earliest + slot * SlotDegrees) % 360) + Rng.Cosmetic(-0.2f, 0.2f) * SlotDegrees;
        return Tween
            .Value(_turned, end, RunOutPower * (end - _turned) / TopSpeed, TurnTo, Node)
            .With(t => 1 - MathF.Pow(1 - t, RunOutPower))
            .Wait(Life);
    }

    protected override void Update()
    {
        if (_speed > 0)
            TurnTo(_turned + _speed * Time.Delta);
        Stopper.Rotation *= MathF.Exp(-FlickRecovery * Time.Delta);
        Lights.Rotation = (long)(Time.Now / (_speedUp == null ? RestingBlink : TurningBlink)) % 2 * SlotDegrees / 2;
    }

    private void TurnTo(float degrees)
    {
        int pegs = PegsPassed;
        (_turned, SpinWheel.Rotation) = (degrees, -degrees % 360);
        if (pegs == PegsPassed)
            return;
        Stopper.Rotation = FlickDegrees;
        SoundRaiser.Raise(SoundController.Sounds.DailyJackpotCollision);
    }
}

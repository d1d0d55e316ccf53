namespace RibbonRoom;

/// <summary>Turns the wheel clockwise and stops it at a given slice. Each passing peg moves the stopper.</summary>
public sealed class PrizeWheelSpinner : Component
{
    public const float SliceDegrees = 360f / PrizeWheelHandler.SliceCount;

    // Above this maximum speed, the light and dark slices would flicker.
    private const float MaxDegreesPerSecond = 240,
        AccelerationSeconds = 0.9f,
        MinDegreesUntilStop = 225,
        SlowdownEaseExponent = 1.8f;
    private const float StopperTiltDegrees = 24,
        StopperReturnRatePerSecond = 12,
        IdleLightBlinkSeconds = 0.6f,
        SpinningLightBlinkSeconds = 0.18f;

    public Node WheelNode = null!;
    public Node StopperNode = null!;
    public Node LightsNode = null!;

    private float _wheelDegrees,
        _degreesPerSecond;
    private Tween? _accelerationTween;

    private int PassedPegCount => (int)(_wheelDegrees / SliceDegrees + 0.5f);

    public void StartSpinning() =>
        _accelerationTween = Tween
            .AnimateValue(0, MaxDegreesPerSecond, AccelerationSeconds, speed => _degreesPerSecond = speed, Node)
            .SetEase(Ease.OutQuad);

    /// <summary>Slows the wheel down from its top speed to the given slice.</summary>
    public Task StopAtSlice(int sliceIndex)
    {
        _accelerationTween?.Kill();
        _degreesPerSecond = 0;
        float earliestEnd = _wheelDegrees + MinDegreesUntilStop;
        float degreesToSlice = 360 - (earliestEnd + sliceIndex * SliceDegrees) % 360;
        float offsetInSlice = Rng.PickInRangeForVisualEffect(-0.2f, 0.2f) * SliceDegrees;
        float end = earliestEnd + degreesToSlice + offsetInSlice;
        float seconds = GetSecondsToSlowDownFromTopSpeed(end - _wheelDegrees);
        return Tween
            .AnimateValue(_wheelDegrees, end, seconds, SetWheelDegrees, Node)
            .SetEase(t => 1 - MathF.Pow(1 - t, SlowdownEaseExponent))
            .WaitForEnd(DestroyToken);
    }

    /// <summary>Returns how long the slowdown must take so that it begins at exactly the wheel's top speed, without a jump.</summary>
    private static float GetSecondsToSlowDownFromTopSpeed(float degrees) => SlowdownEaseExponent * degrees / MaxDegreesPerSecond;

    protected override void Update()
    {
        if (_degreesPerSecond > 0)
            SetWheelDegrees(_wheelDegrees + _degreesPerSecond * Time.DeltaSeconds);
        StopperNode.Rotation *= MathF.Exp(-StopperReturnRatePerSecond * Time.DeltaSeconds);
        var blinkSeconds = _accelerationTween == null ? IdleLightBlinkSeconds : SpinningLightBlinkSeconds;
        var blinkCount = (long)(Time.GameSeconds / blinkSeconds);
        LightsNode.Rotation = blinkCount % 2 * SliceDegrees / 2;
    }

    private void SetWheelDegrees(float degrees)
    {
        int previousPegCount = PassedPegCount;
        _wheelDegrees = degrees;
        WheelNode.Rotation = -degrees % 360;
        if (PassedPegCount == previousPegCount)
            return;
        StopperNode.Rotation = StopperTiltDegrees;
        SoundEffects.Play(SoundController.Sounds.DailyJackpotCollision);
    }
}

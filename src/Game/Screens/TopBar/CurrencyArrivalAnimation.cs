namespace RibbonRoom;

/// <summary>Animates a currency counter each time a flying reward reaches it.</summary>
public sealed class CurrencyArrivalAnimation(string starParticles, AnimationPreset scaleUpDownLoop, Node counter, int arrivalsPerStarBurst)
{
    /// <summary>The maximum time between two arrivals of the same flight. A later reward counts as the first of a new flight.</summary>
    private const float MaxSecondsBetweenArrivalsOfSameFlight = 0.5f;

    private readonly Vector2 _defaultScale = counter.Scale;
    private TweenSequence? _pulseSequence;
    private int _arrivedPieceCount;
    private double _lastArrivalGameSeconds;

    public void PlayPulse()
    {
        if (Time.GameSeconds - _lastArrivalGameSeconds > MaxSecondsBetweenArrivalsOfSameFlight)
            _arrivedPieceCount = 0;
        _lastArrivalGameSeconds = Time.GameSeconds;
        if (_arrivedPieceCount % arrivalsPerStarBurst == 0)
            VisualEffects.PlayInFrontOf(starParticles, counter);
        _arrivedPieceCount++;
        StopPulse();
        _pulseSequence = scaleUpDownLoop.StartAnimation(counter);
    }

    public void StopPulse()
    {
        _pulseSequence?.Kill();
        _pulseSequence = null;
        counter.Scale = _defaultScale;
    }
}

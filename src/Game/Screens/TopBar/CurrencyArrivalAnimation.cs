namespace RibbonRoom;

/// <summary>Animates a currency counter each time a flying reward reaches it.</summary>
public sealed class CurrencyArrivalAnimation(string starParticles, AnimationPreset scaleUpDownLoop, Node counter, int arrivalsPerStarBurst)
{
    /// <summary>The maximum time between two arrivals of the same flight. A later reward counts as the first of a new flight.</summary>
    private const float MaxSecondsBetweenArrivals = 0.5f;

    private readonly Vector2 _defaultScale = counter.Scale;
    private TweenSequence? _pulseSequence;
    private int _arrivedPieceCount;
    private double _lastArrivalTime;

    public void PlayPulse()
    {
        if (Time.GameSeconds - _lastArrivalTime > MaxSecondsBetweenArrivals)
            _arrivedPieceCount = 0;
        _lastArrivalTime = Time.GameSeconds;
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

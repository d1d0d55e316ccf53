namespace RibbonRoom;

/// <summary>Animates a counter when a flying reward reaches it, and plays a star effect for some of these hits.</summary>
public sealed class CounterArrivalAnimation(string starParticles, AnimationLoop scaleUpDownLoop, Node uiParent, int hitsPerBurst)
{
    /// <summary>After a longer pause, the next hit counts as the first of a new flight, for which the star effect plays.</summary>
    private const float MaxSecondsBetweenArrivals = 0.5f;

    private readonly Vector2 _defaultScale = uiParent.Scale;
    private Sequence? _pulseSequence;
    private int _arrivalCount;
    private double _lastArrivalTime;

    public void PlayArrivalPulse()
    {
        if (Time.GameSeconds - _lastArrivalTime > MaxSecondsBetweenArrivals)
            _arrivalCount = 0;
        _lastArrivalTime = Time.GameSeconds;
        if (_arrivalCount % hitsPerBurst == 0)
            VisualEffects.PlayInFrontOf(starParticles, uiParent);
        _arrivalCount++;
        StopPulse();
        _pulseSequence = scaleUpDownLoop.StartAnimation(uiParent);
    }

    public void StopPulse()
    {
        _pulseSequence?.Kill();
        _pulseSequence = null;
        uiParent.Scale = _defaultScale;
    }
}

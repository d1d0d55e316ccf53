namespace RibbonRoom;

/// <summary>Animates a counter when a flying reward reaches it, and plays a star effect for some of these hits.</summary>
public sealed class CounterHitAnimation(string starParticles, AnimationLoop scaleUpDownLoop, Node uiParent, int hitsPerBurst)
{
    /// <summary>After a longer pause the next hit belongs to a new flight, which starts with stars.</summary>
    private const float MaxSecondsBetweenHits = 0.5f;

    private readonly Vector2 _defaultScale = uiParent.Scale;
    private Sequence? _pulseSequence;
    private int _hitCount;
    private double _lastHitTime;

    public void PlayHitPulse()
    {
        if (Time.GameSeconds - _lastHitTime > MaxSecondsBetweenHits)
            _hitCount = 0;
        _lastHitTime = Time.GameSeconds;
        if (_hitCount % hitsPerBurst == 0)
            VisualEffects.PlayInFrontOf(starParticles, uiParent);
        _hitCount++;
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

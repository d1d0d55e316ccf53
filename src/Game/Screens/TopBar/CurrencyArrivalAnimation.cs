namespace RibbonRoom;

/// <summary>Animates a currency counter each time a flying reward reaches it.</summary>
public sealed class CurrencyArrivalAnimation(string starParticles, AnimationPreset scaleUpDownLoop, Node uiParent, int hitsPerBurst)
{
    /// <summary>The maximum time between two arrivals of the same flight. A later reward counts as the first of a new flight.</summary>
    private const float MaxSecondsBetweenLandings = 0.5f;

    private readonly Vector2 _defaultScale = uiParent.Scale;
    private TweenSequence? _pulseSequence;
    private int _landedPieceCount;
    private double _lastLandingTime;

    public void PlayPulse()
    {
        if (Time.GameSeconds - _lastLandingTime > MaxSecondsBetweenLandings)
            _landedPieceCount = 0;
        _lastLandingTime = Time.GameSeconds;
        if (_landedPieceCount % hitsPerBurst == 0)
            VisualEffects.PlayInFrontOf(starParticles, uiParent);
        _landedPieceCount++;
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

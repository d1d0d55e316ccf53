namespace RibbonRoom;

/// <summary>Animates a counter when a flying reward reaches it, and plays a star effect for some of these hits.</summary>
public sealed class CurrencyArrivalAnimation(string starParticles, AnimationLoop scaleUpDownLoop, Node uiParent, int hitsPerBurst)
{
    /// <summary>
    /// If more time than this passes between two hits, the second one counts as the first hit of a new flight, and the star effect plays
    /// for it.
    /// </summary>
    private const float MaxSecondsBetweenLandings = 0.5f;

    private readonly Vector2 _defaultScale = uiParent.Scale;
    private Sequence? _pulseSequence;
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

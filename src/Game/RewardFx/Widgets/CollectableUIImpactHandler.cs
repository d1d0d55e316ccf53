namespace RibbonRoom;

/// <summary>A counter's answer to each piece that hits it: a pulse, and now and then stars.</summary>
public sealed class CollectableUIImpactHandler(string starParticles, AnimationLoop scaleUpDownLoop, Node uiParent, int hitsPerBurst)
{
    /// <summary>What comes after such a pause is another flight, and begins with stars.</summary>
    private const float PauseSeconds = 0.5f;

    private readonly Vector2 _defaultScale = uiParent.Scale;
    private Sequence? _impactSequence;
    private int _impactCount;
    private double _lastImpact;

    public void Impact()
    {
        if (Time.Now - _lastImpact > PauseSeconds)
            _impactCount = 0;
        _lastImpact = Time.Now;
        if (_impactCount++ % hitsPerBurst == 0)
            Effects.PlayOver(starParticles, uiParent);
        KillTweens();
        _impactSequence = scaleUpDownLoop.StartAnim(uiParent);
    }

    public void KillTweens()
    {
        _impactSequence?.Kill();
        _impactSequence = null;
        uiParent.Scale = _defaultScale;
    }
}

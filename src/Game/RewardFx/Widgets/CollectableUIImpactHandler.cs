namespace RibbonRoom;

/// <summary>A counter's answer to each piece that hits it: a pulse, and now and then stars.</summary>
public sealed class CollectableUIImpactHandler(string starParticles, AnimationLoop scaleUpDownLoop, Node uiParent, int hitsPerBurst)
{
    private readonly Vector2 _defaultScale = uiParent.Scale;
    private Sequence? _impactSequence;
    private int _impactCount;

    public void Impact()
    {
        if (_impactCount++ % hitsPerBurst == 0)
            Effects.PlayOver(starParticles, uiParent);
        KillTweens();
        _impactSequence = scaleUpDownLoop.StartAnim(uiParent);
    }

    /// <summary>The last piece has arrived. Its pulse plays out, and the next hit counts as the first.</summary>
    public void Destroy() => _impactCount = 0;

    public void KillTweens()
    {
        _impactSequence?.Kill();
        _impactSequence = null;
        uiParent.Scale = _defaultScale;
    }
}

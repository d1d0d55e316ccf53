namespace RibbonRoom;

/// <summary>The ring and glow that mark where a dragged item would go. Starting or stopping twice changes nothing.</summary>
public sealed class TargetRing
{
    private readonly Node _holder,
        _ring,
        _glow;
    private readonly AnimationLoop _scaleUpLoop;
    private Sequence? _scaling;

    public TargetRing(Node parent, string ringView, string glowView, AnimationLoopLabel scaleUp)
    {
        _holder = new Node(nameof(TargetRing), parent);
        _glow = Views.Create(glowView, _holder);
        _ring = Views.Create(ringView, _holder);
        _scaleUpLoop = AnimationLoop.Named(scaleUp.ToString());
        Hide();
    }

    public bool IsStarted { get; private set; }

    public void Start(Vector2 worldPosition, SortingData sorting)
    {
        if (IsStarted)
            return;
        IsStarted = true;
        _scaling?.Kill();
        (_holder.WorldScale, _holder.WorldPosition) = (Effects.WorldScale, worldPosition);
        SortingLayerManager.SetObjectSortingData(_holder, sorting);
        _ring.SetActive(true);
        _scaling = _scaleUpLoop.StartAnim(_ring).OnComplete(() => _glow.SetActive(true));
    }

    public void Stop(bool useAnim)
    {
        if (!IsStarted)
            return;
        IsStarted = false;
        _scaling?.Kill();
        _glow.SetActive(false);
        if (useAnim)
            _scaling = AnimationLoop.Named(nameof(AnimationLoopLabel.ParticleScaleDown)).StartAnim(_ring).OnComplete(Hide);
        else
            Hide();
    }

    private void Hide()
    {
        _ring.SetScale(0);
        _ring.SetActive(false);
        _glow.SetActive(false);
    }
}

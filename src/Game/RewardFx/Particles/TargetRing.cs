/*
 * Switches a ring and its glow between shown and hidden, with IsShown deciding whether a call does
 * anything. Both views hang under one parent node, so ShowAt positions, scales and sorts them
 * together. The glow follows once the ring has scaled up, and hiding runs the reverse, with or
 * without animation.
 */
namespace RibbonRoom;

/// <summary>The ring and glow at the target of a dragged item. Showing or hiding it twice has no effect.</summary>
public sealed class TargetRing
{
    private readonly Node _parent,
        _ring,
        _glow;
    private readonly AnimationLoop _scaleUpLoop;
    private Sequence? _scaleSequence;

    public TargetRing(Node parent, string ringView, string glowView, AnimationLoopLabel scaleUp)
    {
        _parent = new Node(nameof(TargetRing), parent);
        _glow = Views.Create(glowView, _parent);
        _ring = Views.Create(ringView, _parent);
        _scaleUpLoop = AnimationLoop.Named(scaleUp.ToString());
        Hide();
    }

    public bool IsShown { get; private set; }

    public void ShowAt(Vector2 worldPosition, SortingData sorting)
    {
        if (IsShown)
            return;
        IsShown = true;
        // Ends a running scale-down first, as its completion would hide the ring again.
        _scaleSequence?.Kill();
        (_parent.WorldScale, _parent.WorldPosition) = (Effects.ScreenToWorldScale, worldPosition);
        SortingLayerManager.SetSortingData(_parent, sorting);
        _ring.SetActive(true);
        _scaleSequence = _scaleUpLoop.StartAnimation(_ring).OnComplete(() => _glow.SetActive(true));
    }

    public void ScaleDownAndHide(bool isAnimated)
    {
        if (!IsShown)
            return;
        IsShown = false;
        // Ends an unfinished scale-up, whose completion would switch the glow back on.
        _scaleSequence?.Kill();
        _glow.SetActive(false);
        if (isAnimated)
            _scaleSequence = AnimationLoop.Named(nameof(AnimationLoopLabel.ParticleScaleDown)).StartAnimation(_ring).OnComplete(Hide);
        else
            Hide();
    }

    private void Hide()
    {
        // Resets the scale as well, since hiding without animation can catch the ring at any size.
        _ring.SetScale(0);
        _ring.SetActive(false);
        _glow.SetActive(false);
    }
}

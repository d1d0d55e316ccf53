/*
 * Runs a marker with two states, guarded by IsShown, whose two animations share one sequence
 * field. The constructor builds ring and glow under a common parent and hides them. ShowAt places
 * that parent and scales the ring up; ScaleDownAndHide reverses this and ends in Hide.
 */
namespace RibbonRoom;

/// <summary>
/// The ring and glow at the target of a dragged item. Showing them while they are visible, or hiding them while they are hidden, has no
/// effect.
/// </summary>
public sealed class DropTargetRing
{
    private readonly Node _parent,
        _ring,
        _glow;
    private readonly AnimationPreset _scaleUpAnimation;
    private TweenSequence? _scaleSequence;

    public DropTargetRing(Node parent, string ringView, string glowView, SharedAnimationPresetName scaleUp)
    {
        _parent = new Node(nameof(DropTargetRing), parent);
        _glow = ViewFactory.Create(glowView, _parent);
        _ring = ViewFactory.Create(ringView, _parent);
        _scaleUpAnimation = AnimationPreset.GetByName(scaleUp.ToString());
        Hide();
    }

    public bool IsShown { get; private set; }

    public void ShowAt(Vector2 worldPosition, SortingLayerAndOrder sorting)
    {
        if (IsShown)
            return;
        IsShown = true;
        // Stops a scale-down still under way, whose completion would call Hide on the ring being
        // shown.
        _scaleSequence?.Kill();
        (_parent.WorldScale, _parent.WorldPosition) = (VisualEffects.ScreenToWorldScale, worldPosition);
        SortingLayerManager.SetLayerAndOrder(_parent, sorting);
        _ring.SetActive(true);
        _scaleSequence = _scaleUpAnimation.StartAnimation(_ring).OnComplete(() => _glow.SetActive(true));
    }

    public void ScaleDownAndHide(bool isAnimated)
    {
        if (!IsShown)
            return;
        // Cleared before the scale-down ends, so ShowAt can interrupt it.
        IsShown = false;
        _scaleSequence?.Kill();
        _glow.SetActive(false);
        if (isAnimated)
            _scaleSequence = AnimationPreset
                .GetByName(nameof(SharedAnimationPresetName.ParticleScaleDown))
                .StartAnimation(_ring)
                .OnComplete(Hide);
        else
            Hide();
    }

    private void Hide()
    {
        // A scale of 0 also covers the path without animation, which leaves the ring at its
        // current size.
        _ring.SetScale(0);
        _ring.SetActive(false);
        _glow.SetActive(false);
    }
}

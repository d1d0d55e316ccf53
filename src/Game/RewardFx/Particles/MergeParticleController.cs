namespace RibbonRoom;

/// <summary>The effects for merges, for breaking jelly and for completed tasks.</summary>
public sealed class MergeParticleController(BoardControllerBase board, BoardParticleData data)
{
    private DropTargetRing? _mergePartnerRing;
    private ItemControllerBase? _highlightedMergePartner;

    public BoardParticleFactory BoardParticleFactory { get; } = new(data, board);

    public void CreateMergePartnerRingIfMissing() =>
        _mergePartnerRing ??= new(
            board.Node,
            data.PreMergeHareParticle,
            data.PreMergeGlowParticle,
            SharedAnimationPresetName.PreMergeScaleUp
        );

    public void ShowMergePartnerRing(ItemControllerBase item)
    {
        CreateMergePartnerRingIfMissing();
        bool isRingAtOtherItem = _highlightedMergePartner is not null && _highlightedMergePartner != item;
        if (isRingAtOtherItem)
        {
            // The next update of the drag shows the ring at the new merge partner.
            HideMergePartnerRing(isAnimated: false);
            return;
        }

        _highlightedMergePartner = item;
        _mergePartnerRing!.ShowAt(item.Node.WorldPosition, new(item.Sorting.Current.Layer, item.Sorting.Current.SortingOrder - 1));
    }

    public void HideMergePartnerRing(bool isAnimated = true)
    {
        _highlightedMergePartner = null;
        _mergePartnerRing?.ScaleDownAndHide(isAnimated);
    }

    /// <summary>Plays the merge effect. Its parts with the tag "ItemColor" take the color of the item.</summary>
    public void PlayMergeBurst(ItemControllerBase item)
    {
        var burst = BoardParticleFactory.CreateParticle(
            BoardParticleFactory.GetMergeParticleViewName(item.Entity.Level),
            item.Node.WorldPosition
        );
        foreach (var part in burst.GetComponentsInChildren<Particles>())
            if (part.Node.Tag == "ItemColor" && item.Data.Image is { } picture)
                part.Colors = [picture.Accent];
    }

    public void PlayTaskCompletionEffect(Vector2 position) => BoardParticleFactory.CreateParticle(data.SubmitTaskParticle, position);

    public void PlayJellyBreakEffect(Vector2 position) => BoardParticleFactory.CreateParticle(board.JellyBurstEffectName, position);
}

namespace RibbonRoom;

/// <summary>The effects around a merge: the ring on the partner, the burst afterwards, breaking jelly, a task handed in.</summary>
public sealed class MergeParticleController(BoardControllerBase board, BoardParticleData data)
{
    private TargetRing? _ring;
    private ItemControllerBase? _itemController;

    public BoardParticleFactory BoardParticleFactory { get; } = new(data, board);

    public void CreatePreMergeParticle() =>
        _ring ??= new(board.Node, data.PreMergeHareParticle, data.PreMergeGlowParticle, AnimationLoopLabel.PreMergeScaleUp);

    public void StartPreMergeParticle(ItemControllerBase item)
    {
        CreatePreMergeParticle();
        if (_itemController is not null && _itemController != item)
        {
            // The next step of the drag marks the new partner.
            _itemController = null;
            _ring?.Stop(useAnim: false);
            return;
        }

        _itemController = item;
        _ring!.Start(item.Node.WorldPosition, new(item.SortingData.Layer, item.SortingData.Order - 1));
    }

    public void StopPreMergeParticle()
    {
        _itemController = null;
        _ring?.Stop(useAnim: true);
    }

    /// <summary>The parts of the burst that are tagged for it take the item's own colour.</summary>
    public void CreateAfterMergeParticle(ItemControllerBase item)
    {
        var burst = BoardParticleFactory.CreateParticle(
            BoardParticleFactory.GetAfterMergeParticleByLevel(item.Entity.Level),
            item.Node.WorldPosition
        );
        foreach (var part in burst.GetAllInChildren<Particles>())
            if (part.Node.Tag == "ItemColor" && item.Data.Image is { } picture)
                part.Colors = [picture.Accent];
    }

    public void CreateSubmitTaskParticle(Vector2 position) => BoardParticleFactory.CreateParticle(data.SubmitTaskParticle, position);

    public void CreateJellyDestroyParticle(Vector2 position) => BoardParticleFactory.CreateParticle(board.JellyBurst, position);
}

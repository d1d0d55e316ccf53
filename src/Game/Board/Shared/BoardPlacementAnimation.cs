namespace RibbonRoom;

/// <summary>A new item's flight to its cell: an arc that lands a little short, then a slide into place.</summary>
public sealed class BoardPlacementAnimation(BoardControllerBase board)
{
    private const float MIN_DISTANCE = 1,
        MIN_DURATION = 0.4f,
        MAX_DURATION = 0.6f,
        MIN_LANDING_OFFSET = 0.3f,
        MAX_LANDING_OFFSET = 0.4f;
    private const float ARC_HEIGHT_FACTOR = 0.1f,
        SLIDE_DELAY_RATIO = 0.9f;

    public Sequence CreateSequence(ItemControllerBase item, CellControllerBase targetCell)
    {
        var (from, to) = (item.Node.WorldPosition, targetCell.Node.WorldPosition);
        float reach = Maths.InverseLerp(MIN_DISTANCE, board.DiagonalLength, Vector2.Distance(from, to));
        float duration = Maths.Lerp(MIN_DURATION, MAX_DURATION, reach);
        var landing = targetCell.GetPointTowards(item.Node, Maths.Lerp(MIN_LANDING_OFFSET, MAX_LANDING_OFFSET, reach));

        // The steps are shared by all flights; each flight reads them as it starts.
        var (flight, slide) = (board.SpawnFlightLoop, board.SpawnBounceLoop);
        var shrink = flight.GetAnimationItem<AnimationItem>("scale2")!;
        flight.GetAnimationItem<AnimationItem>("scale1")!.Duration = shrink.Duration = shrink.Delay = duration / 2;
        var arc = flight.GetAnimationItem<DoProjectileMotion>("projectile")!;
        (arc.Duration, arc.startPosition, arc.endPosition) = (duration, from, landing);
        (arc.ArcHeight, arc.ArcDirection) = (ARC_HEIGHT_FACTOR * MathF.Abs(to.X - from.X), to.X > from.X ? 1 : -1);
        slide.GetAnimationItem<AnimationItem>("move1")!.Delay = SLIDE_DELAY_RATIO * duration;

        var loops = item.AnimationController;
        return loops
            .CreateSequence()
            .Append(loops.StartLoopTowards(flight, item.Node, landing)?.OnComplete(item.ItemParticleController.CreatePlacementParticle))
            .Join(loops.StartLoopTowards(slide, item.Node, to));
    }
}

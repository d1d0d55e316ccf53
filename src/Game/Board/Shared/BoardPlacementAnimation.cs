namespace RibbonRoom;

/// <summary>
/// Creates the flight of a new item to its cell: an arc that ends a little before the cell, and a slide to the center of the cell.
/// </summary>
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
        var from = item.Node.WorldPosition;
        var to = targetCell.Node.WorldPosition;
        float distanceShare = Maths.InverseLerp(MIN_DISTANCE, board.DiagonalLength, Vector2.Distance(from, to));
        float duration = Maths.Lerp(MIN_DURATION, MAX_DURATION, distanceShare);
        var landing = targetCell.GetPointTowards(item.Node, Maths.Lerp(MIN_LANDING_OFFSET, MAX_LANDING_OFFSET, distanceShare));

        // All flights share these animation steps. Their values can be changed for each flight, because a flight reads them when it starts.
        var flight = board.SpawnFlightLoop;
        var grow = flight.GetAnimationItem<AnimationItem>("scale1")!;
        grow.Duration = duration / 2;
        var shrink = flight.GetAnimationItem<AnimationItem>("scale2")!;
        shrink.Duration = duration / 2;
        shrink.Delay = duration / 2;
        var arc = flight.GetAnimationItem<DoProjectileMotion>("projectile")!;
        arc.Duration = duration;
        arc.startPosition = from;
        arc.endPosition = landing;
        arc.ArcHeight = ARC_HEIGHT_FACTOR * MathF.Abs(to.X - from.X);
        arc.ArcDirection = to.X > from.X ? 1 : -1;
        var slide = board.SpawnBounceLoop;
        slide.GetAnimationItem<AnimationItem>("move1")!.Delay = SLIDE_DELAY_RATIO * duration;

        var loops = item.AnimationController;
        return loops
            .CreateSequence()
            .Append(loops.StartLoopTowards(flight, item.Node, landing)?.OnComplete(item.ItemParticleController.CreatePlacementParticle))
            .Join(loops.StartLoopTowards(slide, item.Node, to));
    }
}

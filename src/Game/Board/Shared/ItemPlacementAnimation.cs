namespace RibbonRoom;

/// <summary>Creates the flight of a new item: an arc that ends a little before the cell, and a slide to its center.</summary>
public sealed class ItemPlacementAnimation(BoardControllerBase board)
{
    private const float MinFlightDistance = 1,
        MinFlightSeconds = 0.4f,
        MaxFlightSeconds = 0.6f,
        MinSlideDistance = 0.3f,
        MaxSlideDistance = 0.4f;
    private const float ArcHeightPerDistance = 0.1f,
        FlightFractionBeforeSlideIntoCell = 0.9f;

    public TweenSequence CreatePlacementAnimation(ItemControllerBase item, CellControllerBase targetCell)
    {
        var from = item.Node.WorldPosition;
        var to = targetCell.Node.WorldPosition;
        float distanceShare = Maths.InverseLerp(MinFlightDistance, board.BoardDiagonalLength, Vector2.Distance(from, to));
        float duration = Maths.Lerp(MinFlightSeconds, MaxFlightSeconds, distanceShare);
        var landing = targetCell.GetPointInDirectionOf(item.Node, Maths.Lerp(MinSlideDistance, MaxSlideDistance, distanceShare));

        // All flights share these animation steps. A flight reads their values when it starts, so they can be changed before each flight.
        var flight = board.SpawnFlightAnimation;
        SetGrowAndShrinkDuration(flight, duration);
        var arc = flight.FindStepByKey<DoProjectileMotion>("projectile")!;
        arc.Duration = duration;
        arc.startPosition = from;
        arc.endPosition = landing;
        arc.ArcHeight = ArcHeightPerDistance * MathF.Abs(to.X - from.X);
        arc.ArcDirection = to.X > from.X ? 1 : -1;
        var slide = board.SpawnBounceAnimation;
        slide.FindStepByKey<AnimationStep>("move1")!.Delay = FlightFractionBeforeSlideIntoCell * duration;

        var animations = item.RunningAnimations;
        return animations
            .CreateSequence()
            .Append(
                animations.StartAnimationTowards(flight, item.Node, landing)?.OnComplete(item.ItemEffectsController.CreatePlacementParticle)
            )
            .AppendInParallel(animations.StartAnimationTowards(slide, item.Node, to));
    }

    /// <summary>The item grows in the first half of the flight and shrinks in the second.</summary>
    private static void SetGrowAndShrinkDuration(AnimationPreset flight, float flightDuration)
    {
        var grow = flight.FindStepByKey<AnimationStep>("scale1")!;
        grow.Duration = flightDuration / 2;
        var shrink = flight.FindStepByKey<AnimationStep>("scale2")!;
        shrink.Duration = flightDuration / 2;
        shrink.Delay = flightDuration / 2;
    }
}

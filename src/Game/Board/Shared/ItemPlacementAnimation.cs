/*
 * Times a new item's flight by how far the item is from its target cell. CreatePlacementAnimation
 * reads both positions once, adapts the board's flight and slide presets to that distance, and
 * starts them through the item's RunningAnimations. The item must therefore already be at its
 * starting point when the method is called.
 */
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

    /// <returns>The whole animation, and the seconds until the item lands.</returns>
    public (TweenSequence Sequence, float AirborneSeconds) CreatePlacementAnimation(ItemControllerBase item, CellControllerBase targetCell)
    {
        var from = item.Node.WorldPosition;
        var to = targetCell.Node.WorldPosition;
        float distanceShare = Maths.InverseLerp(MinFlightDistance, board.BoardDiagonalLength, Vector2.Distance(from, to));
        // With a board diagonal of 9 and a distance of 5, the share is (5 - 1) / (9 - 1) = 0.5, so
        // the flight takes 0.5 seconds and ends 0.35 from the cell's center.
        float duration = Maths.Lerp(MinFlightSeconds, MaxFlightSeconds, distanceShare);
        var landing = targetCell.GetPointInDirectionOf(item.Node, Maths.Lerp(MinSlideDistance, MaxSlideDistance, distanceShare));

        var flight = CopyWithGrowAndShrinkDuration(board.SpawnFlightAnimation, duration)
            .CopyWithStep<DoProjectileMotion>("projectile", arc =>
                arc with
                {
                    Duration = duration,
                    StartPosition = from,
                    EndPosition = landing,
                    ArcHeight = ArcHeightPerDistance * MathF.Abs(to.X - from.X),
                    ArcDirection = to.X > from.X ? 1 : -1,
                }
            );
        var slide = board.SpawnBounceAnimation.CopyWithStep<AnimationStep>("move1", move =>
            move with
            {
                Delay = FlightFractionBeforeSlideIntoCell * duration,
            }
        );

        var animations = item.RunningAnimations;
        var sequence = animations
            .CreateSequence()
            .Append(
                animations.StartAnimationTowards(flight, item.Node, landing)?.OnComplete(item.ItemEffectsController.CreatePlacementParticle)
            )
            .AppendInParallel(animations.StartAnimationTowards(slide, item.Node, to));
        // The duration covers the flight alone; the sequence can run longer while the slide
        // finishes.
        return (sequence, duration);
    }

    /// <summary>The item grows in the first half of the flight and shrinks in the second.</summary>
    private static AnimationPreset CopyWithGrowAndShrinkDuration(AnimationPreset flight, float flightDuration) =>
        flight
            .CopyWithStep<AnimationStep>("scale1", grow => grow with { Duration = flightDuration / 2 })
            .CopyWithStep<AnimationStep>("scale2", shrink => shrink with { Duration = flightDuration / 2, Delay = flightDuration / 2 });
}

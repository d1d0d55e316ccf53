/*
 * Presents a single prize where it was created, then flies it to a target and runs the caller's
 * callback on landing.
 */
namespace RibbonRoom;

/// <summary>A booster, an item or unlimited energy on its way.</summary>
public sealed class FlyingReward : FlyingObject
{
    public AnimationLoop Tier2ArrivalSequence1 = null!;
    public AnimationLoop Tier2ArrivalSequence2 = null!;
    public AnimationLoop MoveSequenceUp = null!;
    public AnimationLoop MoveSequenceDown = null!;

    public void Initialize(RewardEntry prize, Node target, float delay, Action callback)
    {
        Show(prize);
        // Chosen from the positions at the start, before the delay, so the target must be alive
        // when this is called. Equal heights count as down.
        var move = target.WorldPosition.Y > Node.WorldPosition.Y ? MoveSequenceUp : MoveSequenceDown;
        Launch(
            async () =>
            {
                await Present(Tier2ArrivalSequence1, Tier2ArrivalSequence2, delay);
                await FlyTo(target, move);
            },
            () =>
            {
                Burst();
                callback();
            }
        );
    }
}

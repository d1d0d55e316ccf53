/*
 * Presents an unlimited energy reward, flies it to the given counter node, then nudges that
 * counter and raises an event that the animation has finished. The sparks are detached on landing
 * so that they can outlast the piece.
 */
namespace RibbonRoom;

/// <summary>Unlimited energy on its way to the energy counter.</summary>
public sealed class AnimatedUnlimitedEnergy : Flier
{
    private const float TrailSeconds = 0.8f;

    public AnimationLoop ShopItemArrivalLoop = null!;
    public AnimationLoop LingerLoop = null!;
    public AnimationLoop ShopItemMetaLoop = null!;

    /// <param name="duration">Milliseconds.</param>
    public void Animate(Node targetUi, long duration, float delay)
    {
        // Whole seconds, rounded down: 90500 milliseconds show as 90 seconds.
        Show(Prize.UnlimitedEnergy(duration / 1000));
        Launch(
            async () =>
            {
                await Present(ShopItemArrivalLoop, LingerLoop, delay + 0.2f);
                await FlyTo(targetUi, ShopItemMetaLoop);
            },
            () =>
            {
                Burst();
                LeaveTrail();
                MasterController.Instance!.MasterAnimationController.AnimationEndTargets.Nudge(targetUi);
                EventBus<MetaEvent.UnlimitedEnergyAnimationFinished>.Raise(new());
            }
        );
    }

    /// <summary>Its sparks play round the counter for a while longer than it.</summary>
    private void LeaveTrail()
    {
        if (Trail is not { } trail)
            return;
        // Moved up to the piece's own parent, so removing the piece does not take the sparks
        // along. From then on only the timer below destroys them.
        trail.SetParent(Node.Parent);
        Tween.After(TrailSeconds, trail.Destroy, trail);
    }
}

/*
 * Shows a reward after a delay, flies it to its target, then plays a burst and runs the caller's
 * landing effect.
 */
namespace RibbonRoom;

/// <summary>A flying booster, item or unlimited energy.</summary>
public sealed class FlyingReward : FlyingObject
{
    public AnimationPreset AppearAnimation = null!;
    public AnimationPreset LingerAnimation = null!;
    public AnimationPreset FlyUpAnimation = null!;
    public AnimationPreset FlyDownAnimation = null!;

    public void Initialize(RewardEntry reward, Node target, float delaySeconds, Action landingEffect)
    {
        ShowReward(reward);
        // Chosen once, before the delay; a target at equal height gets FlyDownAnimation.
        var flyLoop = target.WorldPosition.Y > Node.WorldPosition.Y ? FlyUpAnimation : FlyDownAnimation;
        StartFlight(
            async () =>
            {
                await AppearAndLinger(AppearAnimation, LingerAnimation, delaySeconds);
                // If the target is gone by now, this returns immediately and the landing effect
                // still runs.
                await FlyTo(target, flyLoop);
            },
            () =>
            {
                PlayLandingBurst();
                landingEffect();
            }
        );
    }
}

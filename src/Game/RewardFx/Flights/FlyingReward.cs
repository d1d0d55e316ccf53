namespace RibbonRoom;

/// <summary>A flying booster, item or unlimited energy.</summary>
public sealed class FlyingReward : FlyingObject
{
    public AnimationPreset AppearLoop = null!;
    public AnimationPreset LingerLoop = null!;
    public AnimationPreset FlyUpLoop = null!;
    public AnimationPreset FlyDownLoop = null!;

    public void Initialize(RewardEntry reward, Node target, float delaySeconds, Action landingEffect)
    {
        ShowReward(reward);
        var flyLoop = target.WorldPosition.Y > Node.WorldPosition.Y ? FlyUpLoop : FlyDownLoop;
        StartFlight(
            async () =>
            {
                await AppearAndLinger(AppearLoop, LingerLoop, delaySeconds);
                await FlyTo(target, flyLoop);
            },
            () =>
            {
                PlayHitBurst();
                landingEffect();
            }
        );
    }
}

namespace VevazAzovaz.RewardFx;

/// <summary>A show without a chest: the rewards appear by themselves, and an early tap hurries them.</summary>
public class EmptyAnimationBehavior(RewardsShowAreaView view, RuntimeData request) : MainRewardsShowAreaAnimationBase(view, request)
{
    public override Task PlaySecondTapAnimation()
    {
        ForceCompleteAnimation();
        return ActivateAfterArrivalAnimation();
    }

    protected override async Task PlayFirstTapAnimation()
    {
        PlayHeader();
        Celebrate(lightY: 0);
        await Wait(0.5f);
        Prompt(View.ContinueText);
        CreateEpisodeRewards(Vector2.Zero);
    }

    protected override async Task AfterOpening()
    {
        await Wait(1.5f);
        await ActivateAfterArrivalAnimation();
    }
}

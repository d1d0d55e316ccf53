namespace RibbonRoom;

/// <summary>A show without a chest: the rewards appear by themselves, and an early tap hurries them.</summary>
public class EmptyAnimationBehavior(RewardsShowAreaPopup view, ShowRequest request) : MainRewardsShowAreaAnimationBase(view, request)
{
    private const float ArrivalSeconds = 0.7f;

    public override Task PlaySecondTapAnimation()
    {
        ForceCompleteAnimation();
        return Arrive();
    }

    protected override async Task PlayFirstTapAnimation()
    {
        PlayHeader();
        Celebrate(lightY: 0);
        await Wait(0.5f);
        SoundRaiser.Raise(SoundController.Sounds.RewardArrival);
        CreateEpisodeRewards(Vector2.Zero);
    }

    protected override async Task AfterOpening()
    {
        await Wait(ArrivalSeconds);
        await Arrive();
    }

    /// <summary>The words that invite a tap come when one closes the show.</summary>
    private async Task Arrive()
    {
        if (IsFinished)
            return;
        Prompt(View.ContinueText);
        await ActivateAfterArrivalAnimation();
    }
}

namespace RibbonRoom;

/// <summary>A reward presentation without a chest. The rewards appear automatically, and an early click skips the animation.</summary>
public class ChestlessRewardPresentation(RewardPresentationPopup view, RewardPresentationRequest request)
    : RewardPresentationBase(view, request)
{
    private const float SecondsUntilRewardsArrive = 0.7f;

    public override Task OnTapped()
    {
        CompleteAnimationsNow();
        return ShowPromptAndAnimateRewards();
    }

    protected override async Task PlayFirstStep()
    {
        PlayRibbonAnimation();
        PlayLightAndConfetti(lightY: 0);
        await WaitForSeconds(0.5f);
        SoundEffects.Play(SoundController.Sounds.RewardArrival);
        DisplayRewards(Vector2.Zero);
    }

    protected override async Task OnOpeningAnimationFinished()
    {
        await WaitForSeconds(SecondsUntilRewardsArrive);
        await ShowPromptAndAnimateRewards();
    }

    /// <summary>Shows the "tap to continue" prompt as soon as a click can close the presentation.</summary>
    private async Task ShowPromptAndAnimateRewards()
    {
        if (IsFinished)
            return;
        ShowTapPrompt(Popup.TapToContinueText);
        await FloatRewardsUpAndDown();
    }
}

namespace RibbonRoom;

/// <summary>A show without a chest: the rewards appear by themselves, and an early tap hurries them.</summary>
public class ChestlessRewardsShow(RewardsShowPopup view, RewardsShowRequest request) : RewardsShowBase(view, request)
{
    private const float RewardsArrivalSeconds = 0.7f;

    public override Task OnTapped()
    {
        CompleteAnimationsNow();
        return ShowPromptAndFloatRewards();
    }

    protected override async Task PlayFirstStep()
    {
        PlayRibbonAnimation();
        PlayLightAndConfetti(lightY: 0);
        await Wait(0.5f);
        SoundEffects.Play(SoundController.Sounds.RewardArrival);
        DisplayRewards(Vector2.Zero);
    }

    protected override async Task OnOpeningFinished()
    {
        await Wait(RewardsArrivalSeconds);
        await ShowPromptAndFloatRewards();
    }

    /// <summary>The words that invite a tap come when one closes the show.</summary>
    private async Task ShowPromptAndFloatRewards()
    {
        if (IsFinished)
            return;
        ShowTapPrompt(Popup.TapToContinueText);
        await StartFloatingRewards();
    }
}

namespace RibbonRoom;

/// <summary>The options for showing a calendar chest, with the function that grants its contents.</summary>
public sealed record CalendarChestPresentationOptions(Func<GrantedRewards> GrantChestContents) : RewardPresentationOptions
{
    public override RewardPresentationBase CreatePresentation(RewardPresentationPopup view, RewardPresentationRequest request) =>
        new CalendarChestRewardPresentation(view, request, this);
}

/// <summary>Shows a chest whose rewards are not known before it opens.</summary>
public sealed class CalendarChestRewardPresentation(
    RewardPresentationPopup view,
    RewardPresentationRequest request,
    CalendarChestPresentationOptions look
) : ChestRewardPresentation(view, request)
{
    private const float RewardsAppearDelaySeconds = 0.3f;
    private static readonly Vector2 ChestPosition = new(0, -400);

    protected override Task PlayFirstStep()
    {
        // The waiting chest hops, and makes a sound when it lands.
        ChestFigure.ClipEventRaised += (_, _) => SoundEffects.Play(SoundController.Sounds.ChestJump);
        return base.PlayFirstStep();
    }

    protected override void DisplayChestRewards() =>
        CurrentGame.RewardFlights.QueueAndDisplayChestRewards(look.GrantChestContents(), ChestPosition, RewardsAppearDelaySeconds);
}

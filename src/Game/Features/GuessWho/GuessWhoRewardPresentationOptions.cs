namespace RibbonRoom;

/// <summary>Options for showing the rewards of a completed wall, which come out of a chest.</summary>
/// <param name="OnChestOpened">Called when the player opens the chest. The main popup then creates the next wall in the background.</param>
public sealed record GuessWhoRewardPresentationOptions(Action OnChestOpened) : RewardPresentationOptions
{
    public override RewardPresentationBase CreatePresentation(RewardPresentationPopup view, RewardPresentationRequest request) =>
        new GuessWhoChestAnimation(view, request, this);
}

public sealed class GuessWhoChestAnimation(
    RewardPresentationPopup view,
    RewardPresentationRequest request,
    GuessWhoRewardPresentationOptions look
) : ChestRewardPresentation(view, request)
{
    public override Task OnTapped()
    {
        look.OnChestOpened();
        return base.OnTapped();
    }
}

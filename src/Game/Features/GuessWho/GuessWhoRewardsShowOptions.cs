namespace RibbonRoom;

/// <summary>Options for showing the rewards of a completed wall, which come out of a chest.</summary>
/// <param name="OnChestOpened">Called when the player opens the chest. The popup then creates the next wall behind the show.</param>
public sealed record GuessWhoRewardsShowOptions(Action OnChestOpened) : RewardsShowOptions
{
    public override RewardsShowBase CreateShow(RewardsShowPopup view, RewardsShowRequest request) =>
        new GuessWhoChestAnimation(view, request, this);
}

public sealed class GuessWhoChestAnimation(RewardsShowPopup view, RewardsShowRequest request, GuessWhoRewardsShowOptions look)
    : ChestRewardsShow(view, request)
{
    public override Task OnTapped()
    {
        look.OnChestOpened();
        return base.OnTapped();
    }
}

namespace RibbonRoom;

/// <summary>The chest of a wall that is solved.</summary>
/// <param name="OnChestOpened">The popup makes the next wall behind the show.</param>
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

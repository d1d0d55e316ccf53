namespace RibbonRoom;

/// <summary>The chest of a wall that is solved.</summary>
/// <param name="Opened">The popup makes the next wall behind the show.</param>
public sealed record GuessWhoLook(Action Opened) : RewardsShowOptions
{
    public override MainRewardsShowAreaAnimationBase CreateBehavior(RewardsShowAreaPopup view, ShowRequest request) =>
        new GuessWhoAnimationBehavior(view, request, this);
}

public sealed class GuessWhoAnimationBehavior(RewardsShowAreaPopup view, ShowRequest request, GuessWhoLook look)
    : ChestAnimationBehavior(view, request)
{
    public override Task PlaySecondTapAnimation()
    {
        look.Opened();
        return base.PlaySecondTapAnimation();
    }
}

namespace RibbonRoom;

/// <summary>A chest of the calendar, and what pays its contents as it opens.</summary>
public sealed record CalendarChestShowOptions(Func<GrantedRewards> Open) : RewardsShowOptions
{
    public override MainRewardsShowAreaAnimationBase CreateBehavior(RewardsShowAreaPopup view, ShowRequest request) =>
        new CalendarChestAnimationBehavior(view, request, this);
}

/// <summary>A chest show whose rewards are not known before it opens.</summary>
public sealed class CalendarChestAnimationBehavior(RewardsShowAreaPopup view, ShowRequest request, CalendarChestShowOptions look)
    : ChestAnimationBehavior(view, request)
{
    private const float OpeningSeconds = 0.3f;
    private static readonly Vector2 Origin = new(0, -400);

    protected override Task PlayFirstTapAnimation()
    {
        // A waiting chest hops, and is heard as it lands.
        Chest.Signalled += (_, _) => SoundRaiser.Raise(SoundController.Sounds.ChestJump);
        return base.PlayFirstTapAnimation();
    }

    protected override void PourRewards() => MasterController.Instance.Flights.PourOut(look.Open(), Origin, OpeningSeconds);
}

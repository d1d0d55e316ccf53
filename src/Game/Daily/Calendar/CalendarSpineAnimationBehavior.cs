namespace VevazAzovaz.Daily;

/// <summary>A chest of the calendar, and what pays its contents as it opens.</summary>
public sealed record CalendarLook(Func<Payment> Open) : RewardsLook
{
    public override MainRewardsShowAreaAnimationBase CreateBehavior(RewardsShowAreaView view, RuntimeData request) =>
        new CalendarSpineAnimationBehavior(view, request, this);
}

/// <summary>A chest show whose rewards are not known before it opens.</summary>
public sealed class CalendarSpineAnimationBehavior(RewardsShowAreaView view, RuntimeData request, CalendarLook look)
    : SpineAnimationBehavior(view, request)
{
    private const float OpeningSeconds = 0.3f;
    private static readonly Vector2 Origin = new(0, -400);

    protected override Task PlayFirstTapAnimation()
    {
        // A waiting chest hops, and is heard as it lands.
        Chest.Signalled += (_, _) => SoundHapticRaiser.Raise(SoundController.Sounds.ChestJump);
        return base.PlayFirstTapAnimation();
    }

    protected override void PourRewards() =>
        MasterController.Instance.MasterAnimationController.PourOut(look.Open(), Origin, OpeningSeconds);
}

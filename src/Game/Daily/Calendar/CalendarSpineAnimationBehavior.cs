namespace VevazAzovaz.Daily;

/// <summary>A chest of the calendar, with what pays and lays out its contents.</summary>
public sealed record CalendarLook(Func<Task> Open) : RewardsLook
{
    public override MainRewardsShowAreaAnimationBase CreateBehavior(RewardsShowAreaView view, RuntimeData request) =>
        new CalendarSpineAnimationBehavior(view, request, this);
}

/// <summary>A chest show whose rewards are not known before it opens.</summary>
public sealed class CalendarSpineAnimationBehavior(RewardsShowAreaView view, RuntimeData request, CalendarLook look)
    : SpineAnimationBehavior(view, request)
{
    protected override Task PlayFirstTapAnimation()
    {
        // A waiting chest hops, and is heard as it lands.
        Chest.Signalled += (_, _) => SoundHapticRaiser.Raise(SoundController.Sounds.ChestJump);
        return base.PlayFirstTapAnimation();
    }

    protected override void PourRewards() => look.Open().Forget();
}

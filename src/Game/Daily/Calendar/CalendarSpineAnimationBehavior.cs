namespace VevazAzovaz.Daily;

/// <summary>The figure that a show of the calendar opens, and what pays and lays out its contents.</summary>
public sealed record CalendarAnimationInfo(string Figure, Func<Task> Open) : ICustomAnimationInfo;

/// <summary>A chest show whose rewards are not known before it opens.</summary>
public sealed class CalendarSpineAnimationBehavior(RewardsShowAreaView view, RuntimeData request, CalendarAnimationInfo info)
    : SpineAnimationBehavior(view, request)
{
    protected override Task PlayFirstTapAnimation()
    {
        Chest.Data = FigureData.Get(info.Figure);
        return base.PlayFirstTapAnimation();
    }

    protected override void PourRewards() => info.Open().Forget();
}

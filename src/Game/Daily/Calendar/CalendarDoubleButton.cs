namespace VevazAzovaz.Daily;

/// <summary>Offers a day's gift once more for an ad.</summary>
public sealed class CalendarDoubleButton : Component
{
    public void Initialize(DailyRewardData day, FirebaseEvent.CalendarRewardClaimed report)
    {
        AnimationLoop.Named("PopIn").StartAnim(Node);
        Node.Get<Button>()!.Clicked += () => RewardedHandler.Follow(Node, RewardedHandler.TryShowAd("calendar"), () =>
            {
                Node.SetActive(false);
                AnimationHelper.GetCalendarDayRewardAgain(day);
                EventBus<FirebaseEvent.CalendarRewardClaimed>.Raise(report with { RewardedAdShown = true });
            });
    }
}

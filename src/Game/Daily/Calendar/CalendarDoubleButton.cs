namespace VevazAzovaz.Daily;

/// <summary>Offers a day's gift once more for an ad.</summary>
public sealed class CalendarDoubleButton : Component
{
    private const float Delay = 0.8f;

    public void Initialize(DailyRewardData day, FirebaseEvent.CalendarRewardClaimed report)
    {
        Node.SetScale(0);
        AnimationLoop.Named("PopIn").StartAnim(Node).Delay(Delay);
        Node.Get<Button>()!.Clicked += () => RewardedHandler.Follow(Node, RewardedHandler.TryShowAd("calendar"), () =>
            {
                Node.SetActive(false);
                AnimationHelper.GetCalendarDayRewardAgain(day);
                ShowTwice(day);
                EventBus<FirebaseEvent.CalendarRewardClaimed>.Raise(report with { RewardedAdShown = true });
            });
    }

    /// <summary>Of a gift with several kinds of present only the first is given again.</summary>
    private void ShowTwice(DailyRewardData day)
    {
        var plates = Node.GetInParents<RewardsShowAreaView>()?.MovingAnimationParent.GetAllInChildren<AnimatedEpisodeReward>();
        if (plates is [var first, ..] && day.Read() is [var prize, ..])
            first.ShowMore(prize with { Amount = 2 * prize.Amount });
    }
}

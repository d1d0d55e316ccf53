/*
 * Pops in after a delay and, once its ad has run the callback, pays the day's rewards again and
 * doubles the amount shown for the first prize.
 */
namespace RibbonRoom;

/// <summary>Offers a day's gift once more for an ad.</summary>
public sealed class CalendarDoubleButton : Component
{
    private const float Delay = 0.8f;

    public void Initialize(GrantedRewards payment, ReportEvent.CalendarRewardClaimed report)
    {
        Node.SetScale(0);
        AnimationLoop.Named("PopIn").StartAnim(Node).Delay(Delay);
        Node.Get<Button>()!.Clicked += () => AdController.Watch(Node, "calendar", () =>
            {
                // Paid before the check below, so the player gets the rewards even if the button
                // is gone.
                DailyCalendarHandler.PayAgain(payment, report);
                // The show may have closed meanwhile.
                if (!Node.IsAlive())
                    return;
                Node.GetOrAdd<Group>().BlocksPointer = false;
                AnimationLoop.PopAway(Node);
                ShowTwice(payment.Prizes[0]);
            });
    }

    private void ShowTwice(RewardEntry prize)
    {
        var plates = Node.GetInParents<RewardsShowAreaPopup>()?.MovingAnimationParent.GetAllInChildren<AnimatedEpisodeReward>();
        // Changes a copy for display only: a prize of 5 is shown as 10, and the payment keeps its
        // 5.
        if (plates is [var first, ..])
            first.ShowMore(prize with { Amount = 2 * prize.Amount });
    }
}

/*
 * Pops in a button that plays a rewarded ad, and once the ad callback runs, grants the doubled
 * reward, hides itself and updates the amount shown in the popup.
 */
namespace RibbonRoom;

/// <summary>Offers to double a day's gift for watching an ad.</summary>
public sealed class DoubleCalendarRewardButton : Component
{
    private const float AppearDelaySeconds = 0.8f;

    public void Initialize(GrantedRewards grantedRewards, AnalyticsEvents.CalendarRewardClaimed report)
    {
        // Zero scale keeps the button invisible until the delayed animation starts.
        Node.SetScale(0);
        AnimationPreset.GetByName("PopIn").StartAnimation(Node).SetDelay(AppearDelaySeconds);
        Node.GetComponent<Button>()!.Clicked += () =>
            AdController.ShowRewardedAdOrWarning(Node, "calendar", () => OnAdWatched(grantedRewards, report));
    }

    private void OnAdWatched(GrantedRewards grantedRewards, AnalyticsEvents.CalendarRewardClaimed report)
    {
        // The grant precedes the check below, so the player gets the reward even if the button is
        // gone.
        DailyCalendar.GrantDoubledReward(grantedRewards, report).QueueForFlight();
        // The popup that contains this button may have closed during the ad.
        if (!Node.IsAlive())
            return;
        Node.GetOrAddComponent<Group>().BlocksPointer = false;
        AnimationPreset.HideWithPop(Node);
        ShowDoubledAmount(grantedRewards.Rewards[0]);
    }

    private void ShowDoubledAmount(RewardEntry reward)
    {
        var displayedRewards = Node.GetComponentInParents<RewardPresentationPopup>()?.RewardsParent.GetComponentsInChildren<PopOutReward>();
        // Only the first displayed reward changes, for example from 5 to 10; without a popup
        // nothing happens. The copy leaves the granted entry untouched.
        if (displayedRewards is [var first, ..])
            first.UpdateQuantity(reward with { Amount = 2 * reward.Amount });
    }
}

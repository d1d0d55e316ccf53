/*
 * Converts an event's rewards, opens the show and ties their flight to its closing. Two ways are
 * used: rewards are put on the waiting list before the show opens and fly from there, or the
 * packed list is flown directly and never waits. ClosedBy builds the request for both.
 */
using VevazAzovaz.RecurringEvents;

namespace VevazAzovaz.RewardFx;

// The shows of recurring events. Each one sends its rewards on their way itself as it closes.
public static partial class RewardsShowAreaRaiser
{
    private const int DateNightId = 2;

    public static void RaiseOrlansDateNight(RecurringRewardData step) => RaiseUniqueReward(step, DateNightId);

    public static void RaiseOrlansRush(List<IRecurringEventReward> rewards) => RaiseCountedInAtOnce(rewards);

    public static void RaiseHatTrick(List<IRecurringEventReward> rewards, Action? onScreenClosed)
    {
        var converted = Convert(rewards);
        // The unpacked rewards go on the waiting list, while the show gets the packed ones. The
        // closing action takes no list and flies what is waiting, so this must come before it.
        AddItemsToWaitingAnimationList(converted);
        var request = ClosedBy(PackEpisodeRewards(converted), () => FlyWaitingRewards(null));
        PopupManager.ShowRewardsShowAreaPopup(request with { AdditionalEndAction = onScreenClosed });
    }

    private static void RaiseUniqueReward(RecurringRewardData step, int featureId)
    {
        var rewards = Convert(step);
        var location = LocationHandler.Get().MakeFromRecurringEventUniqueRewards(featureId);
        AddItemsToWaitingAnimationList(rewards);
        PopupManager.ShowRewardsShowAreaPopup(ClosedBy(rewards, () => FlyWaitingRewards(location)));
    }

    private static void RaiseCountedInAtOnce(List<IRecurringEventReward> rewards)
    {
        var packed = PackEpisodeRewards(Convert(rewards));
        // The closing action captures the very list that is shown, so nothing is registered
        // beforehand.
        PopupManager.ShowRewardsShowAreaPopup(ClosedBy(packed, () => Flights.AnimateMetaCollectablesWithoutAnimatedItemSingle(packed)));
    }

    /// <summary>
    /// The flag keeps the show from sending the same rewards a second time after the closing action
    /// has done so.
    /// </summary>
    private static RuntimeData ClosedBy(List<IEpisodeReward> rewards, Action closing) =>
        Plain(rewards) with
        {
            IsPreventRewardAnimation = true,
            AdditionalClosingAnimationAction = () =>
            {
                // The default result has zero delay and zero frames, so the show does not wait
                // after closing.
                closing();
                return default;
            },
        };
}

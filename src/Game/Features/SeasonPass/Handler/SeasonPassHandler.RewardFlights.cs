namespace RibbonRoom;

// Claimed rewards are already saved. They fly to their counters when the season's popups have closed.
public sealed partial class SeasonPassHandler
{
    private readonly List<GrantedRewards> _queuedRewards = [];

    public void QueueRewardsForFlight(GrantedRewards rewards)
    {
        if (rewards.Rewards.Count > 0)
            _queuedRewards.Add(rewards);
    }

    /// <summary>Lets the queued rewards fly to their counters if no popup is open.</summary>
    public void FlyQueuedRewards()
    {
        if (_queuedRewards.Count == 0 || !ScreenIdleCheck.IsScreenIdleWithoutPopup)
            return;
        var all = GrantedRewards.CombineGrantedRewards(_queuedRewards);
        _queuedRewards.Clear();
        all.FlyToCounters();
    }
}

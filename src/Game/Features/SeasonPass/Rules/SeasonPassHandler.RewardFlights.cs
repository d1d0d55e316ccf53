namespace RibbonRoom;

// Rewards are in the record as they are claimed; they fly to their places when the season's popups have closed.
public sealed partial class SeasonPassHandler
{
    private readonly List<GrantedRewards> _queuedRewards = [];

    public void QueueRewards(GrantedRewards rewards)
    {
        if (rewards.Rewards.Count > 0)
            _queuedRewards.Add(rewards);
    }

    /// <summary>As soon as the player looks on.</summary>
    public void FlyQueuedRewards()
    {
        if (_queuedRewards.Count == 0 || !PlayerActivity.IsIdleWithoutPopup)
            return;
        var all = GrantedRewards.Combine(_queuedRewards);
        _queuedRewards.Clear();
        all.FlyToCounters();
    }
}

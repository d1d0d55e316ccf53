namespace RibbonRoom;

/// <summary>An event's numbers: the remote record, with the steps that the player's turn began with.</summary>
public class RecurringEventData(RecurringEventConfigItem remoteConfig)
{
    private List<RecurringRewardData>? _localSavedRewards;

    public int ID => remoteConfig.ID;
    public int MinimumLevel => remoteConfig.MinimumLevel;
    public int MinimumLevelForTeaserShow => remoteConfig.MinimumLevelForTeaserShow;
    public long TeaserStartTime => remoteConfig.TeaserStartTime;
    public long StartTime => remoteConfig.StartTime;
    public long EndTime => remoteConfig.EndTime;
    public bool Disable => remoteConfig.Disable;
    public Dictionary<int, int> BoardTaskEventPointEconomy => remoteConfig.BoardTaskEventPointEconomy;
    public List<int> CurrencyRewardEconomy => remoteConfig.CurrencyRewardEconomy;
    public int InitialEventCurrency => remoteConfig.InitialEventCurrency;
    public string ContentLabel => remoteConfig.ContentLabel;
    public List<RecurringRewardData>? RemoteRewards => remoteConfig.Rewards;

    /// <summary>The steps in force.</summary>
    public List<RecurringRewardData> Rewards => _localSavedRewards ?? remoteConfig.Rewards;

    /// <summary>A step past the end is the last one.</summary>
    public RecurringRewardData? GetReward(int step) =>
        Rewards is { Count: > 0 } rewards ? rewards[Math.Min(step, rewards.Count) - 1] : null;

    public int GetRewardCount() => Rewards.Count;

    /// <summary>The points of one currency item. A level past the table is worth as much as the last in it, and without a table none is.</summary>
    public int GetCurrencyReward(int itemLevel) =>
        CurrencyRewardEconomy.ElementAtOrDefault(Math.Min(itemLevel, CurrencyRewardEconomy.Count) - 1);

    /// <summary>The smaller rewards of a step that so much progress in it has passed.</summary>
    /// <param name="step">The step, from 1.</param>
    /// <param name="progressPoint">The progress inside the step.</param>
    public List<SupReward> GetSupReward(int step, int progressPoint)
    {
        var sum = 0;
        List<SupReward> passed = [];
        foreach (var reward in GetReward(step)?.SupRewards ?? [])
        {
            sum += reward.NeededPoint;
            if (sum < progressPoint)
                passed.Add(reward);
        }
        return passed;
    }

    public void SetLocalSaveRewards(RecurringEventEntity recurringEventEntity) =>
        _localSavedRewards = recurringEventEntity.SavedActiveRewards is { Count: > 0 } steps ? steps : null;

    public void ResetLocalSavedRewards() => _localSavedRewards = null;

    /// <summary>For cheats: a turn can be moved, so that every state of it can be seen.</summary>
    public void SetWindow(long teaserStart, long start, long end) =>
        (remoteConfig.TeaserStartTime, remoteConfig.StartTime, remoteConfig.EndTime) = (teaserStart, start, end);
}

/*
 * Keeps the end of the starter pack's countdown and the history of its automatic openings.
 * IsReadyToEnqueue decides from both whether the pack may open now. ProgressStarterPackInterval
 * has to follow an opening, because it restarts the waiting time and moves on to the next
 * interval.
 */
namespace RibbonRoom;

/// <summary>The saved state of the one-time starter pack.</summary>
public partial class StarterPackEntity : IExpiring
{
    public int StarterPackShownAtLevel;
    public long StarterPackFinishTime;
    public int StarterPackAutoShowCount;
    public long StarterPackLastShowTimeMs;
    public bool StarterPackDisabled;

    public UnverifiedTime? DoubtfulTime { get; set; }

    long IExpiring.EndsAt
    {
        // A disabled pack reports 0 as its end, while the stored finish time stays unchanged.
        get => StarterPackDisabled ? 0 : StarterPackFinishTime;
        set => StarterPackFinishTime = value;
    }

    public StarterPackEntity() { }

    public StarterPackEntity(int createdAtLevel) =>
        StarterPackDisabled = createdAtLevel > IAPPackageManager.MaximumStarterPackLevelForUpdatedUsers;

    /// <summary>It opens by itself at first, shortly before its end, and between them at growing intervals.</summary>
    public bool IsReadyToEnqueue()
    {
        var config = MasterController.GetIAPPackageManager()?.StarterPackConfig;
        if (config is null || CurrentGame.PlayerLevel < IAPPackageManager.MinimumStarterPackLevel)
            return false;
        long now = DateUtils.CurrentMillisecond();
        // Near the end the intervals no longer matter. A finish time of 0 passes too, because the
        // remaining time is then far below zero.
        if (GetRemainingTime() <= config.GuaranteedTriggerOffsetSecond * 1000L)
            return true;
        // The last interval repeats once the list is used up: with intervals of 60 and 300 seconds
        // and a count of 5, the index is 1 and the wait 300 seconds. An empty or missing list
        // gives false.
        return config.StarterPackIntervalListSecond is { Count: > 0 } intervals
            && now >= StarterPackLastShowTimeMs + intervals[Math.Min(StarterPackAutoShowCount, intervals.Count - 1)] * 1000L;
    }

    public long GetRemainingTime() => StarterPackFinishTime - DateUtils.CurrentMillisecond();

    public void ProgressStarterPackInterval()
    {
        StarterPackLastShowTimeMs = DateUtils.CurrentMillisecond();
        // Openings before the countdown has a finish time aren't counted, so they don't use up the
        // short first intervals.
        if (StarterPackFinishTime != 0)
            StarterPackAutoShowCount++;
        EventBusRaiser.SaveBoard();
    }
}

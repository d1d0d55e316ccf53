/*
 * Decides when the starter pack offer opens by itself, based on its finish time, the time of the
 * last popup and the number of counted popups. The finish time stays 0 until ShopEntity starts the
 * countdown. MarkAutoPopupAsShown must follow each automatic popup, because it restarts the
 * interval that IsAutoPopupDue measures.
 */
namespace RibbonRoom;

public partial class StarterPackEntity : IExpiring
{
    public int StarterPackShownAtLevel;

    [SavedTime(SavedTimeKind.CorrectedByOwner)]
    public long StarterPackFinishTime;
    public int StarterPackAutoShowCount;

    [SavedTime(SavedTimeKind.Timer)]
    public long StarterPackLastShowTimeMs;
    public bool StarterPackDisabled;

    public AbsenceMeasuredBySystemClock? DoubtfulTime { get; set; }

    long IExpiring.EndsAtMs
    {
        get => StarterPackDisabled ? 0 : StarterPackFinishTime;
        set => StarterPackFinishTime = value;
    }

    public StarterPackEntity() { }

    public StarterPackEntity(int createdAtLevel) => StarterPackDisabled = createdAtLevel > StarterPackConfig.MaxPlayerLevel;

    /// <summary>
    /// True if the starter pack should open automatically now. It opens when it becomes available, then at growing intervals, and once more
    /// shortly before the offer ends.
    /// </summary>
    public bool IsAutoPopupDue(StarterPackConfig? config)
    {
        if (config is null || CurrentGame.PlayerLevel < StarterPackConfig.MinPlayerLevel)
            return false;
        // Before the countdown starts, the finish time of 0 makes the remaining time hugely
        // negative, so the popup is due at once.
        bool isEndingSoon = GetRemainingMs() <= config.GuaranteedTriggerOffsetSecond * 1000L;
        if (isEndingSoon)
            return true;
        var intervals = config.StarterPackIntervalListSecond;
        if (intervals is not { Count: > 0 })
            return false;
        // The last interval repeats: with intervals of 60 and 300, count 0 waits 60 seconds, and
        // counts 1, 2 and above wait 300.
        int intervalSeconds = intervals[Math.Min(StarterPackAutoShowCount, intervals.Count - 1)];
        return DateUtils.GetCurrentUnixMilliseconds() >= StarterPackLastShowTimeMs + intervalSeconds * 1000L;
    }

    public long GetRemainingMs() => StarterPackFinishTime - DateUtils.GetCurrentUnixMilliseconds();

    public void MarkAutoPopupAsShown()
    {
        StarterPackLastShowTimeMs = DateUtils.GetCurrentUnixMilliseconds();
        // A popup shown before the countdown starts is not counted, so the first interval still
        // applies after it.
        if (StarterPackFinishTime != 0)
            StarterPackAutoShowCount++;
        EventRaiser.RequestPlayerDataSave();
    }
}

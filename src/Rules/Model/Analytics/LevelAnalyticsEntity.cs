/*
 * Adds up the values of one player level and queues them for saving, session counts at once and
 * play time at intervals. ReportCompletedLevelAndReset reports the totals and then starts them
 * anew for the next level.
 */
namespace RibbonRoom;

/// <summary>The sessions, the play time and the energy that the player has spent on the current level.</summary>
public class LevelAnalyticsEntity
{
    private const float SaveIntervalSeconds = 5f;

    public int SessionCount;
    public float TotalDuration;
    public int TotalEnergySpent;

    private float _secondsSinceSave;

    public static LevelAnalyticsEntity Create()
    {
        var level = new LevelAnalyticsEntity();
        level.ResetLevelAnalytics();
        return level;
    }

    public void SaveLevelAnalytics() => QueuedSaveWriter.Instance?.QueueSave(SaveKeys.LevelAnalytics, this, canWaitForOtherChanges: true);

    public void IncreaseSessionCount()
    {
        SessionCount++;
        SaveLevelAnalytics();
    }

    /// <summary>
    /// Does not queue a save, so the new total is stored with the next save that another method
    /// requests.
    /// </summary>
    public void IncreaseTotalEnergySpent(int spentEnergy) => TotalEnergySpent += spentEnergy;

    public void AddPlayTime(float seconds)
    {
        TotalDuration += seconds;
        _secondsSinceSave += seconds;
        // Limits how often the growing play time is saved: a sum of exactly 5 seconds still waits,
        // and anything above it saves and starts a new interval.
        if (_secondsSinceSave <= SaveIntervalSeconds)
            return;
        _secondsSinceSave = 0;
        SaveLevelAnalytics();
    }

    public void ReportCompletedLevelAndReset()
    {
        // The event receives this object itself, so raising it after the reset would report the
        // cleared values.
        EventBus<AnalyticsEvents.PlayerLevelCompleted>.Raise(new(this));
        ResetLevelAnalytics();
    }

    private void ResetLevelAnalytics()
    {
        // The running session also belongs to the new level, so the count starts at 1 and not at
        // 0.
        SessionCount = 1;
        TotalDuration = 0;
        TotalEnergySpent = 0;
        SaveLevelAnalytics();
    }
}

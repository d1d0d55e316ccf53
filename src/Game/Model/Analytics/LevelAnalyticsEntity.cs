/*
 * Tracks sessions, play time and energy for one level and saves itself under a single label. Begin
 * starts the first level and ChangeLevel reports the finished one, then reuses the same object for
 * the next.
 */
namespace RibbonRoom;

/// <summary>What the current level has taken so far.</summary>
public class LevelAnalyticsEntity
{
    private const float SaveEverySeconds = 5f;

    public int SessionCount;
    public float TotalDuration;
    public int TotalEnergySpent;

    private float _elapsedTime;

    public static LevelAnalyticsEntity Begin()
    {
        var level = new LevelAnalyticsEntity();
        level.Reset();
        return level;
    }

    public void SaveLevelAnalytics() => SaveWorker.Instance?.Save(MasterController.LEVEL_ANALYTICS_LABEL, this, canWait: true);

    public void IncreaseSessionCount()
    {
        SessionCount++;
        SaveLevelAnalytics();
    }

    /// <summary>
    /// Doesn't save by itself: the new total is written with the next save, such as the timed one.
    /// </summary>
    public void IncreaseTotalEnergySpent(int amount) => TotalEnergySpent += amount;

    public void UpdateTimeElapsed(float timeElapsed)
    {
        TotalDuration += timeElapsed;
        // Counts the time since the last timed save, so that frequent calls write only once more
        // than five seconds have gathered.
        _elapsedTime += timeElapsed;
        if (_elapsedTime <= SaveEverySeconds)
            return;
        _elapsedTime = 0;
        SaveLevelAnalytics();
    }

    public void ChangeLevel()
    {
        // The event carries this very object, so it must be raised before Reset clears the totals.
        EventBus<ReportEvent.DefaultBoardLevelComplete>.Raise(new(this));
        Reset();
    }

    private void Reset()
    {
        (SessionCount, TotalDuration, TotalEnergySpent) = (1, 0, 0);
        SaveLevelAnalytics();
    }
}

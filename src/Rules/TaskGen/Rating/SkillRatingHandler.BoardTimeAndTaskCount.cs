/*
 * Sums up the current level in the entity: completed tasks, their gem value and the time on the
 * board. Board time is collected in intervals: a start stores the time, and a pause adds the
 * elapsed milliseconds to the total. CreatePlayerLevelStatistics copies the totals without an
 * interval that still runs, so pause first, create the statistics next, and reset last.
 */
namespace RibbonRoom;

public partial class SkillRatingHandler
{
    public void AddCompletedTaskToStatistics(float taskGemValue)
    {
        entity.CurrentLevelTotalTaskGemValue += taskGemValue;
        entity.CurrentLevelTaskCount++;
    }

    public void StartBoardTimeTracking() => entity.BoardTimeTrackingStartMs = CurrentUnixMs;

    /// <param name="endTimeMs">The end of the measured time, or null for the current time.</param>
    public void PauseBoardTimeTracking(long? endTimeMs = null)
    {
        // 0 marks a stopped measurement, so a second pause in a row adds nothing.
        if (entity.BoardTimeTrackingStartMs < 1)
            return;
        long trackingEndMs = endTimeMs ?? CurrentUnixMs;
        // An end of 800 after a start at 1000 adds 0 instead of reducing the total.
        entity.CurrentLevelBoardTimeMs += Math.Max(0, trackingEndMs - entity.BoardTimeTrackingStartMs);
        entity.BoardTimeTrackingStartMs = 0;
    }

    public float GetSecondsOnBoardSinceLevelUp()
    {
        bool isTracking = entity.BoardTimeTrackingStartMs > 0;
        long runningMs = isTracking ? CurrentUnixMs - entity.BoardTimeTrackingStartMs : 0;
        return (entity.CurrentLevelBoardTimeMs + runningMs) / 1000f;
    }

    public LevelTaskStatistics CreatePlayerLevelStatistics(int completedLevel)
    {
        return new()
        {
            CompletedLevel = completedLevel,
            AverageTaskGemValue =
                entity.CurrentLevelTaskCount < 1 ? 0 : entity.CurrentLevelTotalTaskGemValue / entity.CurrentLevelTaskCount,
            BoardTimeSpentMs = entity.CurrentLevelBoardTimeMs,
            TaskCount = entity.CurrentLevelTaskCount,
            CompletedTimestamp = CurrentUnixMs,
        };
    }

    public void ResetPlayerLevelStatistics()
    {
        entity.CurrentLevelTotalTaskGemValue = 0;
        entity.CurrentLevelTaskCount = 0;
        entity.CurrentLevelBoardTimeMs = 0;
        entity.BoardTimeTrackingStartMs = 0;
    }
}

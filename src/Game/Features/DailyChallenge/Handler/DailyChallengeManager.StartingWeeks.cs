/*
 * Keeps CurrentWeekHandler in step with the running week. StartNewDay calls UpdateCurrentWeek
 * before it creates the day handler, whose constructor reads CurrentWeekHandler. The start of the
 * week decides whether the handler stays or is replaced.
 */
namespace RibbonRoom;

// Starts the reward track of each week.
public sealed partial class DailyChallengeManager
{
    private void UpdateCurrentWeek(long nowMs)
    {
        var startTime = GetCurrentDayOrWeekStartMs(
            SavedChallenges.DailyChallengeWeekEntityList.Select(week => week.StartUnix),
            FeatureCalendar.MsPerWeek,
            Config.GetWeekStartMs(nowMs),
            nowMs
        );
        // Without a handler, null never equals the start, so a week without a track is looked up
        // again on the next new day.
        if (CurrentWeekHandler?.StartTimeMs == startTime)
            return;
        CurrentWeekHandler?.EndWeek();
        var config = FindWeekConfig(startTime);
        // An empty list gets no handler, because PointsForFinalReward reads the last reward.
        if (config is { DailyChallengeWeekType: DailyChallengeWeekType.SimpleWeek, RewardList.Count: > 0 })
            CurrentWeekHandler = new(config, startTime);
        else
            CurrentWeekHandler = null;
        StartFeatureHandler(CurrentWeekHandler);
    }

    /// <summary>Returns the rewards of the week. A started week keeps its rewards, even if the config has changed.</summary>
    private DailyChallengeWeekConfig? FindWeekConfig(long weekStartMs)
    {
        var startedWeek = SavedChallenges.DailyChallengeWeekEntityList.Find(week =>
            week.Rewards != null && DailyChallengeEntity.IsSameDayOrWeek(week.StartUnix, weekStartMs, FeatureCalendar.MsPerWeek)
        );
        if (startedWeek == null)
        {
            // The middle is 3.5 days from either end, so a start shifted by some hours still finds
            // this week.
            var timeSafelyInsideWeek = weekStartMs + FeatureCalendar.MsPerWeek / 2;
            return Config.GetWeekConfig(timeSafelyInsideWeek);
        }
        return new()
        {
            WeekID = startedWeek.WeekID,
            DailyChallengeWeekType = DailyChallengeWeekType.SimpleWeek,
            RewardList = startedWeek.Rewards!,
        };
    }
}

/*
 * Ends the bookkeeping of the previous session and starts that of a new one.
 * StartSessionAndGetPreviousStartMs first works out the total play time from the old averages,
 * then resets the session values, and then derives new averages from that total. It must run once
 * per session, since another call would add the last duration again.
 */
namespace RibbonRoom;

// Counts the sessions and the days on which the player has played, and their average length.
public partial class InstallationSave
{
    /// <returns>The start time of the previous session.</returns>
    public long StartSessionAndGetPreviousStartMs()
    {
        long previousSessionStart = SessionStart;
        long secondsPlayed = GetSecondsPlayedInAllSessions();
        ResetSessionValues();
        CountSession(secondsPlayed, previousSessionStart);
        // Must come after CountSession: a boundary raised earlier would be at least SessionStart,
        // and no new day would ever count.
        TimeBoundaryForMetricUpdate = Math.Max(TimeBoundaryForMetricUpdate, SessionStart);
        return previousSessionStart;
    }

    private void ResetSessionValues()
    {
        FpsEntity = new SessionFpsEntity();
        SessionStart = DateUtils.GetCurrentUnixMilliseconds();
        SessionInterstitialImpression = 0;
        SessionRewardedImpression = 0;
        SentDay0EventKeys ??= [];
    }

    private void CountSession(long secondsPlayedBefore, long previousSessionStart)
    {
        // SessionCount does not include the new session yet. With 3 sessions, an old average of
        // 100 s and a last session of 400 s, the total is 2 * 100 + 400 = 600 and the new average
        // 600 / 3 = 200.
        AvgSessionLength = secondsPlayedBefore / Math.Max(1, SessionCount);
        SessionCount++;
        if (IsFirstSessionOfNewDay(previousSessionStart))
            PlayDayCount++;
        AvgDailyPlaytime = secondsPlayedBefore / Math.Max(1, PlayDayCount);
    }

    private bool IsFirstSessionOfNewDay(long previousSessionStart)
    {
        var isFirstSession = previousSessionStart == 0;
        var isOtherDay = previousSessionStart / DateUtils.MsPerDay != SessionStart / DateUtils.MsPerDay;
        var wasClockSetBack = SessionStart <= TimeBoundaryForMetricUpdate;
        return !isFirstSession && isOtherDay && !wasClockSetBack;
    }

    private long GetSecondsPlayedInAllSessions()
    {
        // The saved average does not include the session that has just ended.
        long secondsInEarlierSessions = Math.Max(0, SessionCount - 1) * AvgSessionLength;
        long secondsInLastSession = LastSessionTimes.GetPreviousSessionDurationMs() / 1000;
        return secondsInEarlierSessions + secondsInLastSession;
    }
}

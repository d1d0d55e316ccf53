/*
 * Returns the earlier sessions with ends that do not reach into the session that followed.
 * LoadPreviousSessions extends the stored history by the latest session, and
 * CorrectPreviousSessions works on a copy of it, backwards from the current session. While the
 * current session is offline, the list is kept for a later call.
 */
namespace ConfigSdk;

// Keeps the clock times of earlier sessions, so that they can be corrected when the server's time is known.
public partial class TimeCorrectionHandler
{
    private const string PreviousSessionsKey = "previousSessionData";
    private const int MaxPreviousSessions = 100;

    private readonly bool _savesPreviousSessions;
    private List<SessionClockTimes> _previousSessions = [];

    public async Task<List<SessionClockTimes>> FetchTimeAndCorrectPreviousSessions()
    {
        await FetchServerTime();
        if (_savesPreviousSessions)
            TryCorrectCalculatedTime();
        return CorrectPreviousSessions();
    }

    /// <summary>
    /// Returns the clock times of earlier sessions, corrected if the server's time is known. Corrected sessions are returned only once.
    /// </summary>
    public List<SessionClockTimes> CorrectPreviousSessions()
    {
        List<SessionClockTimes> sessions = [.. _previousSessions];
        if (!_currentSession.isSessionOnline)
            return sessions;
        CorrectSessionsThatEndTooLate(sessions, _currentSession);
        _previousSessions.Clear();
        return sessions;
    }

    /// <summary>
    /// Expects the sessions oldest first, with followingSession after the last of them.
    /// </summary>
    private static void CorrectSessionsThatEndTooLate(List<SessionClockTimes> sessions, SessionClockTimes followingSession)
    {
        var nextSession = followingSession;
        for (var i = sessions.Count - 1; i >= 0; i--)
        {
            var nextSessionDuration = nextSession.uptime - nextSession.sessionStartUptime;
            // With a calculated time of 5000 and an uptime that rose from 100 to 700, the session
            // started at 4400. The one before it may end at 4400 at the latest and is otherwise
            // set to 4399.
            var nextStart = nextSession.calculatedTime - nextSessionDuration;
            var end = sessions[i].calculatedTime;
            if (end > nextStart)
            {
                var correctedEnd = nextStart - 1;
                sessions[i] = sessions[i] with { calculatedTime = correctedEnd, sessionTimeCorrection = correctedEnd - end };
            }
            nextSession = sessions[i];
        }
    }

    private void LoadPreviousSessions(SessionClockTimes? previousSession)
    {
        _previousSessions = ConfigSdkStore.GetJson<List<SessionClockTimes>>(PreviousSessionsKey) ?? [];
        if (previousSession is null)
            return;
        // Appending keeps the list oldest first, and TakeLast drops the oldest entry once there
        // are more than 100.
        _previousSessions = [.. _previousSessions.Append(previousSession.Value).TakeLast(MaxPreviousSessions)];
        ConfigSdkStore.SetJson(PreviousSessionsKey, _previousSessions);
    }
}

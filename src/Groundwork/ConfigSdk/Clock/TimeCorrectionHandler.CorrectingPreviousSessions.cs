/*
 * Moves back the recorded ends of earlier sessions that would overlap a later one, once the
 * current session has the server's time. The constructor fills the list from the store and adds
 * the session saved last. A caller then gets a corrected copy, or an unchanged one while the
 * server has not answered.
 */
namespace ConfigSdk;

// Keeps the clock times of earlier sessions, so that they can be corrected when the server's time is known.
public partial class TimeCorrectionHandler
{
    private const string PreviousSessionsStoreKey = "previousSessionData";
    private const int MaxSavedPreviousSessions = 100;

    private readonly bool _savesPreviousSessions;
    private List<SessionTimesOnAllClocks> _previousSessions = [];

    public async Task<List<SessionTimesOnAllClocks>> FetchServerTimeAndCorrectPreviousSessions()
    {
        await FetchServerTimeAndMarkSessionOnline();
        // The current session's calculated time sets the limit for the earlier ones, so it has to
        // be based on the server's time before they are compared.
        if (_savesPreviousSessions)
            TryReplaceCalculatedTimeByServerTime();
        return CorrectTimesOfPreviousSessions();
    }

    /// <summary>
    /// Returns the clock times of earlier sessions, corrected if the server's time is known. Corrected sessions are returned only once.
    /// </summary>
    public List<SessionTimesOnAllClocks> CorrectTimesOfPreviousSessions()
    {
        List<SessionTimesOnAllClocks> sessions = [.. _previousSessions];
        if (!_currentSession.isSessionOnline)
            return sessions;
        CorrectOverlappingSessions(sessions, _currentSession);
        _previousSessions.Clear();
        return sessions;
    }

    private static void CorrectOverlappingSessions(List<SessionTimesOnAllClocks> sessions, SessionTimesOnAllClocks followingSession)
    {
        var nextSession = followingSession;
        // Runs from newest to oldest, because a corrected end also moves the start of that
        // session, which limits the one before it.
        for (var i = sessions.Count - 1; i >= 0; i--)
        {
            var nextSessionDuration = nextSession.uptime - nextSession.sessionStartUptime;
            var nextStart = nextSession.calculatedTime - nextSessionDuration;
            var end = sessions[i].calculatedTime;
            // Example: the next session has the calculated time 1000 and ran from uptime 400 to
            // 500, so it began at 900. An end of 950 becomes 899, with a correction of -51.
            if (end > nextStart)
            {
                var correctedEnd = nextStart - 1;
                sessions[i] = sessions[i] with { calculatedTime = correctedEnd, sessionTimeCorrection = correctedEnd - end };
            }
            nextSession = sessions[i];
        }
    }

    private void LoadPreviousSessions(SessionTimesOnAllClocks? previousSession)
    {
        _previousSessions = ConfigSdkKeyValueStore.GetJson<List<SessionTimesOnAllClocks>>(PreviousSessionsStoreKey) ?? [];
        if (previousSession is null)
            return;
        _previousSessions = [.. _previousSessions.Append(previousSession.Value).TakeLast(MaxSavedPreviousSessions)];
        ConfigSdkKeyValueStore.SetJson(PreviousSessionsStoreKey, _previousSessions);
    }
}

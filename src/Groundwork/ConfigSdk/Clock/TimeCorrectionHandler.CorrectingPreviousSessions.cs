namespace ConfigSdk;

// Keeps the clock times of earlier sessions, so that they can be corrected when the server's time is known.
public partial class TimeCorrectionHandler
{
    private const string PreviousSessionsStoreKey = "previousSessionData";
    private const int MaxSavedPreviousSessions = 100;

    private readonly bool _savesPreviousSessions;
    private List<SessionTimesByClock> _previousSessions = [];

    public async Task<List<SessionTimesByClock>> FetchServerTimeAndCorrectPreviousSessions()
    {
        await FetchServerTimeAndMarkSessionOnline();
        if (_savesPreviousSessions)
            TryReplaceCalculatedTimeByServerTime();
        return CorrectTimesOfPreviousSessions();
    }

    /// <summary>
    /// Returns the clock times of earlier sessions, corrected if the server's time is known. Corrected sessions are returned only once.
    /// </summary>
    public List<SessionTimesByClock> CorrectTimesOfPreviousSessions()
    {
        List<SessionTimesByClock> sessions = [.. _previousSessions];
        if (!_currentSession.isSessionOnline)
            return sessions;
        CorrectOverlappingSessions(sessions, _currentSession);
        _previousSessions.Clear();
        return sessions;
    }

    private static void CorrectOverlappingSessions(List<SessionTimesByClock> sessions, SessionTimesByClock followingSession)
    {
        var nextSession = followingSession;
        for (var i = sessions.Count - 1; i >= 0; i--)
        {
            var nextSessionDuration = nextSession.uptime - nextSession.sessionStartUptime;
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

    private void LoadPreviousSessions(SessionTimesByClock? previousSession)
    {
        _previousSessions = ConfigSdkStore.GetJson<List<SessionTimesByClock>>(PreviousSessionsStoreKey) ?? [];
        if (previousSession is null)
            return;
        _previousSessions = [.. _previousSessions.Append(previousSession.Value).TakeLast(MaxSavedPreviousSessions)];
        ConfigSdkStore.SetJson(PreviousSessionsStoreKey, _previousSessions);
    }
}

/*
 * Asks for the server's time until an answer arrives or the handler is disabled. The session times
 * are calculated after the first attempt even if it fails, so that an offline session can start. A
 * later answer corrects them and ends the loop.
 */
namespace ConfigSdk;

public partial class TimeCorrectionHandler
{
    private async Task FetchServerTimeWithRetries()
    {
        await FetchServerTimeAndMarkSessionOnline();
        RecalculateSessionTimes();
        while (!_currentSession.isSessionOnline && _isEnabled)
        {
            await Async.Delay(SecondsBetweenServerTimeRequests);
            await FetchServerTimeAndMarkSessionOnline();
            var wasCalculatedTimeReplaced = TryReplaceCalculatedTimeByServerTime();
            if (wasCalculatedTimeReplaced)
                _currentSession.localTime = _serverUnixSeconds;
        }
    }

    private async Task FetchServerTimeAndMarkSessionOnline()
    {
        var response = await AnalyticsServerRequests.SendGetRequest("/time");
        var serverTime = AnalyticsServerRequests.ParseResponse<ServerTimeResponse>(response);
        if (serverTime is null)
            return;
        _currentSession.isSessionOnline = true;
        _serverUnixSeconds = serverTime.ts / 1000.0;
    }

    /// <summary>Replaces the calculated time by the server's time, only once in a session.</summary>
    private bool TryReplaceCalculatedTimeByServerTime()
    {
        // A correction above 0.01 seconds marks the replacement as done. With a calculated time of
        // 1000 and a server time of 1060, the correction becomes 60, and a second call returns
        // false.
        if (!_currentSession.isSessionOnline || Math.Abs(_currentSession.sessionTimeCorrection) > 0.01)
            return false;
        _currentSession.sessionTimeCorrection = _serverUnixSeconds - _currentSession.calculatedTime;
        _currentSession.calculatedTime = _serverUnixSeconds;
        return true;
    }
}

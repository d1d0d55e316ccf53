namespace RibbonRoom;

/// <summary>
/// Raises an event when the local day changes. Also keeps the server time up to date between the responses of the server.
/// </summary>
public sealed class DayAndServerTimeTracker
{
    private const double AnalyticsSaveIntervalSeconds = 10;

    private DateTime _localDayStart = DateUtils.GetStartOfToday(useUTC: false);
    private double _serverTimeUpdatedAtUptime = Device.SystemUptime;
    private double _analyticsSavedAtUptime = double.NegativeInfinity;

    public void UpdateDayAndServerTime()
    {
        var before = _localDayStart;
        _localDayStart = DateUtils.GetStartOfToday(useUTC: false);
        if (_localDayStart != before)
            EventBus<MetaEvents.DayChanged>.Raise(new());
        AdvanceServerTime();
    }

    public void SaveServerTime(BackendApiModels.SaveUploadResponse? response)
    {
        if (response is not { time: > 0 } || SDKController.Instance?.AnalyticsSaveData is not { } analytics)
            return;
        analytics.LastServerTime = response.time;
        _serverTimeUpdatedAtUptime = Device.SystemUptime;
        LogManager.Log("LastServerTime: " + response.time);
        analytics.Save();
    }

    // Uses the system uptime instead of counting frames, because there are no frames while the window is minimized or the computer sleeps.
    private void AdvanceServerTime()
    {
        if (ConfigClient.AnalyticsSaveData is not { } analytics)
            return;
        var passedWholeMs = (long)((Device.SystemUptime - _serverTimeUpdatedAtUptime) * 1000);
        // Advances the server time only if the server has already sent it. Until then, it stays 0.
        if (analytics.LastServerTime > 0)
            analytics.LastServerTime += passedWholeMs;
        _serverTimeUpdatedAtUptime += passedWholeMs / 1000.0;
        SaveAnalyticsIfDue();
    }

    private void SaveAnalyticsIfDue()
    {
        if (Device.ProgramUptime - _analyticsSavedAtUptime <= AnalyticsSaveIntervalSeconds)
            return;
        _analyticsSavedAtUptime = Device.ProgramUptime;
        ConfigClient.WriteAnalyticsSaveData(canWait: true);
    }
}

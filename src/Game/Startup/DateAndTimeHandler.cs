namespace RibbonRoom;

/// <summary>Announces when the local day changes, and keeps the server time moving between the server's answers.</summary>
public sealed class DateAndTimeHandler
{
    private const double AnalyticsSaveIntervalSeconds = 10;

    private DateTime _localDay = DateUtils.GetDayStartTime(useUTC: false);
    private double _serverTimeCountedAt = Device.SystemUptime;
    private double _lastAnalyticsSave = double.NegativeInfinity;

    public void Process()
    {
        var before = _localDay;
        _localDay = DateUtils.GetDayStartTime(useUTC: false);
        if (_localDay != before)
            EventBus<MetaEvent.DayChanged>.Raise(new());
        UpdateServerTimeInLocal();
    }

    public void ProcessServerTime(ApiModels.DataSaveResponse? response)
    {
        if (response is not { time: > 0 } || SDKController.Instance?.AnalyticsEntity is not { } analytics)
            return;
        (analytics.LastServerTime, _serverTimeCountedAt) = (response.time, Device.SystemUptime);
        LogManager.Log("LastServerTime: " + response.time);
        analytics.Save();
    }

    // Counted from the machine's uptime, not from frames: none comes while the window is minimised or the computer sleeps.
    private void UpdateServerTimeInLocal()
    {
        if (ConfigClient.AnalyticsEntity is not { } analytics)
            return;
        var passedMs = (long)((Device.SystemUptime - _serverTimeCountedAt) * 1000);
        // Until the server has told it, it is not known, and stays 0.
        if (analytics.LastServerTime > 0)
            analytics.LastServerTime += passedMs;
        _serverTimeCountedAt += passedMs / 1000.0;

        if (Device.Uptime - _lastAnalyticsSave <= AnalyticsSaveIntervalSeconds)
            return;
        _lastAnalyticsSave = Device.Uptime;
        ConfigClient.SaveAnalyticsEntity(canWait: true);
    }
}

namespace RibbonRoom;

/// <summary>Raises an event when a new local day begins. Also keeps the known server time up to date.</summary>
public sealed class NewDayNotifier
{
    private const double ServerTimeSaveIntervalSeconds = 10;

    private DateTime _localDayStart = DateUtils.GetStartOfToday(useUTC: false);
    private double _uptimeAtLastServerTimeUpdate = Device.SystemUptimeSeconds;
    private double _uptimeAtLastServerTimeSave = double.NegativeInfinity;

    public void UpdateDayAndServerTime()
    {
        var before = _localDayStart;
        _localDayStart = DateUtils.GetStartOfToday(useUTC: false);
        if (_localDayStart != before)
            EventBus<HomeScreenEvents.DayChanged>.Raise(new());
        AdvanceServerTime();
    }

    public void SaveServerTimeFromResponse(BackendApiModels.SaveUploadResponse? response)
    {
        if (response is not { time: > 0 } || Installation.SavedData is not { } analytics)
            return;
        analytics.LastServerTime = response.time;
        _uptimeAtLastServerTimeUpdate = Device.SystemUptimeSeconds;
        LogManager.Log("LastServerTime: " + response.time);
        analytics.Save();
    }

    // Advances the known server time by the passed system uptime. Frame times can't be used, because there are no frames while the window
    // is minimized or the computer sleeps.
    private void AdvanceServerTime()
    {
        if (Installation.SavedData is not { } analytics)
            return;
        var passedWholeMs = (long)((Device.SystemUptimeSeconds - _uptimeAtLastServerTimeUpdate) * 1000);
        // The time is 0 until the server has sent it.
        if (analytics.LastServerTime > 0)
            analytics.LastServerTime += passedWholeMs;
        _uptimeAtLastServerTimeUpdate += passedWholeMs / 1000.0;
        SaveServerTimeIfDue();
    }

    private void SaveServerTimeIfDue()
    {
        if (Device.ProgramUptimeSeconds - _uptimeAtLastServerTimeSave <= ServerTimeSaveIntervalSeconds)
            return;
        _uptimeAtLastServerTimeSave = Device.ProgramUptimeSeconds;
        ConfigClient.WriteInstallationSave(canWaitForOtherChanges: true);
    }
}

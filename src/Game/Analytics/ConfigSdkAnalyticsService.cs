namespace RibbonRoom;

/// <summary>Sends reports to the event service. They are stored on disk first and then sent in batches.</summary>
internal sealed class ConfigSdkAnalyticsService : IAnalyticsService
{
    public const string ServiceUrlSettingName = "VeskEventAddress";
    public const string ServiceSecretSettingName = "VeskEventSecret";
    private const string AppName = "ribbonroom";

    private const float FlushDelaySeconds = 1;

    private bool _isFlushScheduled;

    /// <summary>Returns null if no URL is set for the service.</summary>
    public static ConfigSdkAnalyticsService? CreateIfConfigured() => AppSettings.Get(ServiceUrlSettingName) == "" ? null : new();

    // Always ready: reports that are created offline are stored on disk.
    public Task<bool> ConnectToService() => Task.FromResult(true);

    public void SetPlayerId(string id) => StartEventCollector(id);

    public void SetUserProperty(string name, string value) => AnalyticsEventCollector.SetUserProperty(name, value);

    public void Send(string reportName, IReadOnlyList<AnalyticsController.ReportValue> values)
    {
        // The name of this screen is added to all later events.
        if (reportName == "screen_view")
            AnalyticsEventCollector.SetCurrentScreen(values.First(value => value.ValueName == "screen_name").GetText());
        AnalyticsEventCollector.LogEvent(
            reportName,
            [.. values.Select(value => new AnalyticsEventParameter(value.ValueName, value.RawValue))]
        );
        if (!_isFlushScheduled)
            FlushAfterDelay().FireAndForget();
    }

    private static void StartEventCollector(string playerId)
    {
        AnalyticsEventCollector.InitializeCollector(
            playerId,
            AppName,
            App.Version,
            advertisingId: null,
            enabled: true,
            AppSettings.Get(ServiceSecretSettingName)
        );
        AdsAndAnalyticsController.Instance?.Node.AddComponent<ConfigSdkFrameUpdater>();
    }

    /// <summary>Writes the reports to disk after a short delay, so that a crash only loses the latest ones.</summary>
    private async Task FlushAfterDelay()
    {
        _isFlushScheduled = true;
        await Async.DelayInRealTime(FlushDelaySeconds);
        _isFlushScheduled = false;
        KeyValueStoreWriter.WriteStoreInBackground().FireAndForget();
    }
}

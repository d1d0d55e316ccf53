namespace RibbonRoom;

/// <summary>Sends reports to the event service, which stores them and sends them in batches.</summary>
internal sealed class ReportCollector : IReportService
{
    public const string UrlSetting = "VeskEventAddress";
    public const string SecretSetting = "VeskEventSecret";
    private const string AppName = "ribbonroom";

    private const float FlushDelaySeconds = 1;

    private bool _isFlushDue;

    /// <summary>Returns null if no URL is set for the service.</summary>
    public static ReportCollector? CreateIfConfigured() => Settings.Get(UrlSetting) == "" ? null : new();

    // Always ready: reports that are created offline are stored on disk.
    public Task<bool> Connect() => Task.FromResult(true);

    public void SetPlayerId(string id)
    {
        EventCollectorService.Init(id, AppName, App.Version, advertisingId: null, enabled: true, Settings.Get(SecretSetting));
        SDKController.Instance?.Node.AddComponent<ConfigSdkUpdater>();
    }

    public void SetProperty(string name, string value) => EventCollectorService.SetUserProperty(name, value);

    public void Send(string report, IReadOnlyList<ReportController.EventParam> values)
    {
        // All later events contain the name of this screen.
        if (report == "screen_view")
            EventCollectorService.SetCurrentScreen(values.First(value => value.Key == "screen_name").GetText());
        EventCollectorService.LogEvent(report, [.. values.Select(value => new CollectedParam(value.Key, value.RawValue))]);
        if (!_isFlushDue)
            FlushAfterDelay().FireAndForget();
    }

    /// <summary>Writes the reports to disk after a short delay, so that a crash only loses the latest ones.</summary>
    private async Task FlushAfterDelay()
    {
        _isFlushDue = true;
        await Async.DelayInRealTime(FlushDelaySeconds);
        _isFlushDue = false;
        DataSaveWrapper.FlushStoreInBackground().FireAndForget();
    }
}

namespace RibbonRoom;

/// <summary>Hands the reports to the service for events, which stores them and sends them in batches.</summary>
internal sealed class ReportCollector : IReportService
{
    public const string UrlSetting = "VeskEventAddress";
    public const string SecretSetting = "VeskEventSecret";
    private const string AppName = "ribbonroom";

    private const float FlushDelaySeconds = 1;

    private bool _isFlushDue;

    /// <summary>Null until the service has an address.</summary>
    public static ReportCollector? CreateIfConfigured() => Settings.Get(UrlSetting) == "" ? null : new();

    // What is reported offline waits on the disk, so there is nothing to ask first.
    public Task<bool> Connect() => Task.FromResult(true);

    public void SetPlayerId(string id)
    {
        EventCollectorService.Init(id, AppName, App.Version, advertisingId: null, enabled: true, Settings.Get(SecretSetting));
        SDKController.Instance?.Node.AddComponent<ConfigSdkUpdater>();
    }

    public void SetProperty(string name, string value) => EventCollectorService.SetUserProperty(name, value);

    public void Send(string report, IReadOnlyList<ReportController.EventParam> values)
    {
        // Every event names the screen on which it happened.
        if (report == "screen_view")
            EventCollectorService.SetCurrentScreen(values.First(value => value.Key == "screen_name").GetText());
        EventCollectorService.LogEvent(report, [.. values.Select(value => new CollectedParam(value.Key, value.RawValue))]);
        if (!_isFlushDue)
            FlushSoon().FireAndForget();
    }

    /// <summary>A crash costs at most the reports of the last moment.</summary>
    private async Task FlushSoon()
    {
        _isFlushDue = true;
        await Async.DelayInRealTime(FlushDelaySeconds);
        _isFlushDue = false;
        DataSaveWrapper.FlushStoreInBackground().FireAndForget();
    }
}

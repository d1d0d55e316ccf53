using System.Globalization;

namespace RibbonRoom;

/// <summary>Connects the game to the analytics service: the event service if its URL is set, or the log for developers.</summary>
public sealed partial class AnalyticsController : Component
{
    public const string FirstLoadTimeReportStoreKey = "is_sent_first_scene_load_time";

    private const string ReportedNotificationPermissionKey = "tavrel.permission.notification";

    public AnalyticsServiceStatus AnalyticsServiceStatus { get; set; } = AnalyticsServiceStatus.INIT_FAILED;

    /// <summary>The service that receives the reports. Null if there is none, or if it did not accept the connection.</summary>
    public PlatformPlugin<IAnalyticsService>? AnalyticsService { get; private set; }

    public bool IsReadyToReport() => AnalyticsServiceStatus == AnalyticsServiceStatus.INIT_SUCCESS;

    public bool HasReportingFailed() => AnalyticsServiceStatus == AnalyticsServiceStatus.INIT_FAILED;

    public async Task Initialize(InstallationSave? analyticsSave)
    {
        if (AnalyticsService is not { } reports || AnalyticsServiceStatus != AnalyticsServiceStatus.WAITING)
            return;
        var isConnected = await reports.CallPluginAndLogErrors(service => service.ConnectToService());
        if (!isConnected)
        {
            StopReporting();
            LogManager.LogAlways($"Firebase status: {AnalyticsServiceStatus.INIT_FAILED}");
            return;
        }
        reports.TryCallPlugin(service => service.SetPlayerId(analyticsSave?.IdentifierEntity.DeviceID ?? Device.Id));
        AnalyticsServiceStatus = AnalyticsServiceStatus.INIT_SUCCESS;
        LogManager.LogAlways($"Firebase status: {AnalyticsServiceStatus}");
        var wasFirstLoadTimeReported = KeyValueStore.GetInt(FirstLoadTimeReportStoreKey) >= 1;
        if (!wasFirstLoadTimeReported)
            SetUserPropertiesOfFirstSession();
        UpdateUserProperties();
        await ReportNotificationPermission();
    }

    /// <summary>Returns true if the service accepts reports.</summary>
    public async Task<bool> WaitUntilServiceResponds()
    {
        await Async.WaitUntil(() => AnalyticsServiceStatus != AnalyticsServiceStatus.WAITING, DestroyToken);
        return IsReadyToReport();
    }

    /// <summary>Like <see cref="WaitUntilServiceResponds"/>, but also waits until the player has a save.</summary>
    public async Task<bool> WaitForServiceAndPlayerSave()
    {
        await Async.WaitUntil(() => HasReportingFailed() || (IsReadyToReport() && CurrentGame.Player is not null), DestroyToken);
        return IsReadyToReport();
    }

    protected override void OnCreate()
    {
        var reports = new PlatformPlugin<IAnalyticsService>(() =>
            PlatformServices.Current.AnalyticsServiceFactory?.Invoke()
            ?? ConfigSdkAnalyticsService.CreateIfConfigured() as IAnalyticsService
            ?? (App.IsDeveloperMode ? new LogOnlyAnalyticsService() : null)
        );
        // If the service is not available now, no reports are sent until the game restarts.
        var isServiceAvailable = reports.TryCreatePlugin();
        if (!isServiceAvailable)
            return;
        AnalyticsService = reports;
        AnalyticsServiceStatus = AnalyticsServiceStatus.WAITING;
        foreach (var report in AnalyticsReportGroup.AllReports)
            report.SubscribeToReportedEvent();
    }

    protected override void OnDestroy() => StopReporting();

    private void StopReporting()
    {
        AnalyticsServiceStatus = AnalyticsServiceStatus.INIT_FAILED;
        if (AnalyticsService is null)
            return;
        AnalyticsService = null;
        foreach (var report in AnalyticsReportGroup.AllReports)
            report.UnsubscribeFromReportedEvent();
    }

    /// <summary>One value of a report: a whole number, a decimal number or a text.</summary>
    public readonly record struct ReportValue
    {
        public ReportValue(string key, long value) => (ValueName, RawValue) = (key, value);

        public ReportValue(string key, double value) => (ValueName, RawValue) = (key, value);

        public ReportValue(string key, string value) => (ValueName, RawValue) = (key, value);

        public string ValueName { get; }

        public object RawValue { get; }

        public string GetText() => Convert.ToString(RawValue, CultureInfo.InvariantCulture) ?? "";

        public override string ToString() => $" [ {ValueName} {GetText()} ] ";
    }
}

public enum AnalyticsServiceStatus
{
    WAITING,
    INIT_SUCCESS,
    INIT_FAILED,
}

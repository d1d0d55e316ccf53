using System.Globalization;

namespace RibbonRoom;

/// <summary>
/// Sends reports to the event service if its URL is set, and to the log for developers. Without any service, the reports of
/// <see cref="ReportTable"/> do not listen to the event bus, so they cost no time.
/// </summary>
public sealed partial class ReportController : Component
{
    public const string FirstLoadReportSentKey = "is_sent_first_scene_load_time";

    private const string NotificationPermissionKey = "tavrel.permission.notification";

    /// <summary>Creates the report service. A platform build that has one sets this before the game starts.</summary>
    public static Func<IReportService?>? PlatformReportServiceFactory { get; set; }

    public ReportStatus ReportStatus { get; set; } = ReportStatus.INIT_FAILED;

    /// <summary>Null if there is no service, or if it did not accept the connection.</summary>
    public PlatformPlugin<IReportService>? ReportService { get; private set; }

    public bool IsReportingReady() => ReportStatus == ReportStatus.INIT_SUCCESS;

    public bool IsReportingFailed() => ReportStatus == ReportStatus.INIT_FAILED;

    public async Task Initialize(AnalyticsEntity? analyticsEntity)
    {
        if (ReportService is not { } reports || ReportStatus != ReportStatus.WAITING)
            return;
        var isConnected = await reports.CallAndLogErrors(service => service.Connect());
        if (!isConnected)
        {
            StopListening();
            LogManager.LogAlways($"Firebase status: {ReportStatus}");
            return;
        }
        reports.TryCall(service => service.SetPlayerId(analyticsEntity?.IdentifierEntity.DeviceID ?? Device.Id));
        ReportStatus = ReportStatus.INIT_SUCCESS;
        LogManager.LogAlways($"Firebase status: {ReportStatus}");
        if (Store.GetInt(FirstLoadReportSentKey) < 1)
            SetFirstSessionProperties();
        UpdateUserProperties();
        await ReportNotificationPermission();
    }

    /// <summary>Waits until the service has responded. Returns true if it accepts reports.</summary>
    public async Task<bool> WaitUntilInitialized()
    {
        await Async.WaitUntil(() => ReportStatus != ReportStatus.WAITING, DestroyToken);
        return IsReportingReady();
    }

    /// <summary>
    /// Like <see cref="WaitUntilInitialized"/>, but also waits for the player's save, which a new player gets with the first board.
    /// </summary>
    public async Task<bool> WaitForPlayer()
    {
        await Async.WaitUntil(() => IsReportingFailed() || (IsReportingReady() && CurrentGame.Player is not null), DestroyToken);
        return IsReportingReady();
    }

    protected override void OnCreate()
    {
        var reports = new PlatformPlugin<IReportService>(() =>
            PlatformReportServiceFactory?.Invoke()
            ?? ReportCollector.CreateIfConfigured() as IReportService
            ?? (App.IsDeveloperMode ? new LogOnlyReportService() : null)
        );
        // If the service is not available now, no reports are sent until the game restarts.
        var isServiceAvailable = reports.CallAndLogErrors(_ => true);
        if (!isServiceAvailable)
            return;
        ReportService = reports;
        ReportStatus = ReportStatus.WAITING;
        foreach (var report in ReportTable.AllReports)
            report.StartListening();
    }

    protected override void OnDestroy() => StopListening();

    private async Task ReportNotificationPermission()
    {
        var isReady = await WaitForPlayer();
        if (!isReady)
            return;
        int allowed = CurrentGame.Player!.Settings.IsNotificationDisabled ? 0 : 1;
        if (Store.GetInt(NotificationPermissionKey, -1) == allowed)
            return;
        Store.SetInt(NotificationPermissionKey, allowed);
        EventBus<ReportEvents.NotificationPermissionChanged>.Raise(new(allowed == 1));
    }

    private void StopListening()
    {
        ReportStatus = ReportStatus.INIT_FAILED;
        if (ReportService is null)
            return;
        ReportService = null;
        foreach (var report in ReportTable.AllReports)
            report.StopListening();
    }

    /// <summary>One value of a report: a whole number, a decimal number or a text.</summary>
    public readonly record struct EventParam
    {
        public EventParam(string key, long value) => (Key, RawValue) = (key, value);

        public EventParam(string key, double value) => (Key, RawValue) = (key, value);

        public EventParam(string key, string value) => (Key, RawValue) = (key, value);

        public string Key { get; }

        public object RawValue { get; }

        public string GetText() => Convert.ToString(RawValue, CultureInfo.InvariantCulture) ?? "";

        public override string ToString() => $" [ {Key} {GetText()} ] ";
    }
}

public enum ReportStatus
{
    WAITING,
    INIT_SUCCESS,
    INIT_FAILED,
}

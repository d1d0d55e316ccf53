using System.Globalization;

namespace RibbonRoom;

/// <summary>
/// Reports the play to whoever listens: the service for events where its address is set, and the log for developers. Where nobody
/// does, no row of a <see cref="ReportTable"/> is on the event bus, so that a player's game pays nothing for them.
/// </summary>
public sealed partial class ReportController : Component
{
    public const string FirstLoadSentKey = "is_sent_first_scene_load_time";

    private const string NotificationPermissionKey = "tavrel.permission.notification";

    /// <summary>A build that has a service for reports sets this before the game starts.</summary>
    public static Func<IReportService?>? PlatformReportService { get; set; }

    public ReportStatus ReportStatus { get; set; } = ReportStatus.INIT_FAILED;

    /// <summary>None where nobody listens.</summary>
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
        if (Store.GetInt(FirstLoadSentKey) < 1)
            SetFirstSessionProperties();
        UpdateUserProperties();
        await ReportNotificationPermission();
    }

    /// <summary>Answers whether reports are taken, as soon as that is known.</summary>
    public async Task<bool> WaitUntilInitialized()
    {
        await Async.WaitUntil(() => ReportStatus != ReportStatus.WAITING, DestroyToken);
        return IsReportingReady();
    }

    /// <summary>As <see cref="WaitUntilInitialized"/>, and then waits for the player's record, which a new player gets with the first board.</summary>
    public async Task<bool> WaitForPlayer()
    {
        await Async.WaitUntil(() => IsReportingFailed() || (IsReportingReady() && CurrentGame.Player is not null), DestroyToken);
        return IsReportingReady();
    }

    protected override void OnCreate()
    {
        var reports = new PlatformPlugin<IReportService>(() =>
            PlatformReportService?.Invoke()
            ?? ReportCollector.CreateIfConfigured() as IReportService
            ?? (App.IsDeveloper ? new LogOnlyReportService() : null)
        );
        // Whoever is not there now hears nothing in this run.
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

    /// <summary>One value of a report: a whole number, a fraction or a text.</summary>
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

/// <summary>How the start of the analytics service went.</summary>
public enum ReportStatus
{
    WAITING,
    INIT_SUCCESS,
    INIT_FAILED,
}

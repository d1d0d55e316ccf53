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
    public static Func<IReports?>? PlatformReports { get; set; }

    public ReportStatus ReportStatus { get; set; } = ReportStatus.INIT_FAILED;

    /// <summary>None where nobody listens.</summary>
    public PlatformPlugin<IReports>? Reports { get; private set; }

    public bool IsReportingReady() => ReportStatus == ReportStatus.INIT_SUCCESS;

    public bool IsReportingFailed() => ReportStatus == ReportStatus.INIT_FAILED;

    public async Task Initialize(AnalyticsEntity? analyticsEntity)
    {
        if (Reports is not { } reports || ReportStatus != ReportStatus.WAITING)
            return;
        if (!await reports.Ask(service => service.Connect()))
        {
            StopListening();
            LogManager.LogToAll($"Firebase status: {ReportStatus}");
            return;
        }
        reports.Tell(service => service.SetUserID(analyticsEntity?.IdentifierEntity.DeviceID ?? Device.Id));
        ReportStatus = ReportStatus.INIT_SUCCESS;
        LogManager.LogToAll($"Firebase status: {ReportStatus}");
        if (Store.GetInt(FirstLoadSentKey) < 1)
            IntroducePlayer();
        UpdatePropertiesImmediate();
        await ReportNotificationPermission();
    }

    /// <summary>Answers whether reports are taken, as soon as that is known.</summary>
    public async Task<bool> WaitInitialize()
    {
        await Async.Until(() => ReportStatus != ReportStatus.WAITING, Life);
        return IsReportingReady();
    }

    /// <summary>As <see cref="WaitInitialize"/>, and then waits for the player's record, which a new player gets with the first board.</summary>
    public async Task<bool> WaitEntity()
    {
        await Async.Until(() => IsReportingFailed() || (IsReportingReady() && CurrentGame.Player is not null), Life);
        return IsReportingReady();
    }

    protected override void OnCreate()
    {
        var reports = new PlatformPlugin<IReports>(() =>
            PlatformReports?.Invoke() ?? ReportCollector.Open() as IReports ?? (App.IsDeveloper ? new ReportLog() : null)
        );
        // Whoever is not there now hears nothing in this run.
        if (!reports.Ask(_ => true))
            return;
        Reports = reports;
        ReportStatus = ReportStatus.WAITING;
        foreach (var report in ReportTable.All)
            report.Listen();
    }

    protected override void OnDestroy() => StopListening();

    private async Task ReportNotificationPermission()
    {
        if (!await WaitEntity())
            return;
        int allowed = CurrentGame.Player!.Settings.IsNotificationDisabled ? 0 : 1;
        if (Store.GetInt(NotificationPermissionKey, -1) == allowed)
            return;
        Store.SetInt(NotificationPermissionKey, allowed);
        EventBus<ReportEvent.NotificationPermission>.Raise(new(allowed == 1));
    }

    private void StopListening()
    {
        ReportStatus = ReportStatus.INIT_FAILED;
        if (Reports is null)
            return;
        Reports = null;
        foreach (var report in ReportTable.All)
            report.StopListening();
    }

    /// <summary>One value of a report: a whole number, a fraction or a text.</summary>
    public readonly record struct EventParam
    {
        public EventParam(string key, long value) => (Key, Val) = (key, value);

        public EventParam(string key, double value) => (Key, Val) = (key, value);

        public EventParam(string key, string value) => (Key, Val) = (key, value);

        public string Key { get; }

        public object Val { get; }

        public string Value() => Convert.ToString(Val, CultureInfo.InvariantCulture) ?? "";

        public override string ToString() => $" [ {Key} {Value()} ] ";
    }
}

/// <summary>How the start of the analytics service went.</summary>
public enum ReportStatus
{
    WAITING,
    INIT_SUCCESS,
    INIT_FAILED,
}

namespace RibbonRoom;

/// <summary>
/// Reports the errors of the config SDK. Errors that occur before the report service is ready are sent together with the next error.
/// </summary>
public class ConfigFailureReporter : IConfigExceptionLogger
{
    private readonly List<ReportEvents.ErrorOccurred> _pendingReports = [];

    public ConfigFailureReporter() => ConfigExceptionHandler.Initialize(this);

    public void ReportFailure(ConfigError errorName, string message, int code)
    {
        var report = new ReportEvents.ErrorOccurred($"{errorName}", "vesk", message, code);
        ReportEvents.ErrorOccurred[] dueReports;
        lock (_pendingReports)
        {
            var status = SDKController.Instance?.ReportController.ReportStatus ?? ReportStatus.WAITING;
            switch (status)
            {
                case ReportStatus.WAITING:
                    _pendingReports.Add(report);
                    return;
                case ReportStatus.INIT_FAILED:
                    _pendingReports.Clear();
                    return;
                default:
                    dueReports = [report, .. _pendingReports];
                    _pendingReports.Clear();
                    break;
            }
        }
        foreach (var dueReport in dueReports)
            EventBus<ReportEvents.ErrorOccurred>.Raise(dueReport);
    }
}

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
            if (status == ReportStatus.INIT_FAILED)
                _pendingReports.Clear();
            else if (status == ReportStatus.WAITING)
                _pendingReports.Add(report);
            if (status != ReportStatus.INIT_SUCCESS)
                return;
            dueReports = [report, .. _pendingReports];
            _pendingReports.Clear();
        }
        foreach (var dueReport in dueReports)
            EventBus<ReportEvents.ErrorOccurred>.Raise(dueReport);
    }
}

/*
 * Collects config errors while analytics is waiting and raises them with the first error after
 * that. The lock covers the status check and the list, while the events are raised outside it from
 * a separate array.
 */
namespace RibbonRoom;

/// <summary>
/// Reports the errors of the config SDK. Errors that occur before the report service is ready are sent together with the next error.
/// </summary>
public class ConfigFailureReporter : IConfigErrorReceiver
{
    private readonly List<AnalyticsEvents.ErrorOccurred> _pendingReports = [];

    public ConfigFailureReporter() => ConfigErrorReporter.Initialize(this);

    public void ReportConfigError(ConfigError errorName, string message, int code)
    {
        var report = new AnalyticsEvents.ErrorOccurred($"{errorName}", "vesk", message, code);
        AnalyticsEvents.ErrorOccurred[] dueReports;
        lock (_pendingReports)
        {
            // If there is no controller yet, the error is treated as waiting and kept.
            var status = SDKController.Instance?.AnalyticsController.AnalyticsStatus ?? AnalyticsStatus.WAITING;
            switch (status)
            {
                case AnalyticsStatus.WAITING:
                    _pendingReports.Add(report);
                    return;
                case AnalyticsStatus.INIT_FAILED:
                    // Nothing can be sent after a failed start, so clearing keeps the list from
                    // growing.
                    _pendingReports.Clear();
                    return;
                default:
                    // Copied into an array before the list is cleared, with the newest error
                    // first.
                    dueReports = [report, .. _pendingReports];
                    _pendingReports.Clear();
                    break;
            }
        }
        foreach (var dueReport in dueReports)
            EventBus<AnalyticsEvents.ErrorOccurred>.Raise(dueReport);
    }
}

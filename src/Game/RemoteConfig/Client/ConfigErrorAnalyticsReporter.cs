/*
 * Buffers config errors until the analytics status is known, then raises them as events.
 * ReportConfigError adds the report under the lock and raises whatever AddReportAndTakeDueReports
 * returns after the lock is released, so receivers don't run while it is held.
 */
namespace RibbonRoom;

/// <summary>
/// Reports the errors of the config SDK. Errors that occur before the report service is ready are reported together with the next error.
/// </summary>
public class ConfigErrorAnalyticsReporter : IConfigErrorReceiver
{
    private readonly List<AnalyticsEvents.ErrorOccurred> _pendingReports = [];

    public ConfigErrorAnalyticsReporter() => ConfigErrorReporter.Initialize(this);

    public void ReportConfigError(ConfigError errorName, string message, int code)
    {
        var report = new AnalyticsEvents.ErrorOccurred($"{errorName}", "vesk", message, code);
        AnalyticsEvents.ErrorOccurred[] dueReports;
        lock (_pendingReports)
            dueReports = AddReportAndTakeDueReports(report);
        foreach (var dueReport in dueReports)
            EventBus<AnalyticsEvents.ErrorOccurred>.Raise(dueReport);
    }

    private AnalyticsEvents.ErrorOccurred[] AddReportAndTakeDueReports(AnalyticsEvents.ErrorOccurred report)
    {
        // A missing controller counts as WAITING, so early errors are kept.
        var status = AdsAndAnalyticsController.Instance?.AnalyticsController.AnalyticsServiceStatus ?? AnalyticsServiceStatus.WAITING;
        if (status == AnalyticsServiceStatus.WAITING)
        {
            _pendingReports.Add(report);
            return [];
        }
        // The new report goes first, followed by the older ones: with A and B pending, C yields C,
        // A, B. After a failed initialization, all of them are dropped.
        AnalyticsEvents.ErrorOccurred[] dueReports = status == AnalyticsServiceStatus.INIT_FAILED ? [] : [report, .. _pendingReports];
        _pendingReports.Clear();
        return dueReports;
    }
}

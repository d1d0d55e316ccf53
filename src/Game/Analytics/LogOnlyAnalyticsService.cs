namespace RibbonRoom;

/// <summary>
/// A replacement for the analytics service that sends nothing. Developers can read the reports in the log, to which the game writes all
/// reports.
/// </summary>
internal sealed class LogOnlyAnalyticsService : IAnalyticsService
{
    public Task<bool> Connect() => Task.FromResult(true);

    public void SetPlayerId(string id) { }

    public void SetProperty(string name, string value) { }

    public void Send(string reportName, IReadOnlyList<AnalyticsController.ReportValue> values) { }
}

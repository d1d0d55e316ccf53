namespace RibbonRoom;

/// <summary>
/// A report service for developers that sends nothing. They can read the reports in the log, where the game writes all reports.
/// </summary>
internal sealed class LogOnlyAnalyticsService : IAnalyticsService
{
    public Task<bool> Connect() => Task.FromResult(true);

    public void SetPlayerId(string id) { }

    public void SetProperty(string name, string value) { }

    public void Send(string reportName, IReadOnlyList<AnalyticsController.ReportValue> values) { }
}

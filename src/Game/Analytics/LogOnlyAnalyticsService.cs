/*
 * Accepts the connection at once and silently discards ids, properties and reports, so callers can
 * use it like any other service.
 */
namespace RibbonRoom;

/// <summary>Replaces the analytics service, but sends no reports.</summary>
internal sealed class LogOnlyAnalyticsService : IAnalyticsService
{
    public Task<bool> ConnectToService() => Task.FromResult(true);

    public void SetPlayerId(string id) { }

    public void SetUserProperty(string name, string value) { }

    public void Send(string reportName, IReadOnlyList<AnalyticsController.ReportValue> values) { }
}

namespace RibbonRoom;

/// <summary>
/// Does nothing, because all reports are also written to the log. Lets developers read the reports without a real service.
/// </summary>
internal sealed class LogOnlyReportService : IReportService
{
    public Task<bool> Connect() => Task.FromResult(true);

    public void SetPlayerId(string id) { }

    public void SetProperty(string name, string value) { }

    public void Send(string report, IReadOnlyList<ReportController.EventParam> values) { }
}

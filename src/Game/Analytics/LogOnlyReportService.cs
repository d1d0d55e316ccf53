namespace RibbonRoom;

/// <summary>Lets a developer read the reports in the log, into which they all go, where no service takes them.</summary>
internal sealed class LogOnlyReportService : IReportService
{
    public Task<bool> Connect() => Task.FromResult(true);

    public void SetPlayerId(string id) { }

    public void SetProperty(string name, string value) { }

    public void Send(string report, IReadOnlyList<ReportController.EventParam> values) { }
}

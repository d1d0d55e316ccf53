namespace RibbonRoom;

/// <summary>Reports the SDK's failures. Those from before the reports have started go out after the next one.</summary>
public class ConfigFailureReporter : IConfigExceptionLogger
{
    private readonly List<ReportEvent.GenericErrorEvent> _waiting = [];

    public ConfigFailureReporter() => ConfigExceptionHandler.Initialize(this);

    public void ReportFailure(ConfigError errorName, string message, int code)
    {
        var report = new ReportEvent.GenericErrorEvent($"{errorName}", "vesk", message, code);
        ReportEvent.GenericErrorEvent[] due;
        lock (_waiting)
        {
            var status = SDKController.Instance?.ReportController.ReportStatus ?? ReportStatus.WAITING;
            if (status == ReportStatus.INIT_FAILED)
                _waiting.Clear();
            else if (status == ReportStatus.WAITING)
                _waiting.Add(report);
            if (status != ReportStatus.INIT_SUCCESS)
                return;
            due = [report, .. _waiting];
            _waiting.Clear();
        }
        foreach (var one in due)
            EventBus<ReportEvent.GenericErrorEvent>.Raise(one);
    }
}

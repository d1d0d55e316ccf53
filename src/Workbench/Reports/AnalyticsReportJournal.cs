namespace Workbench;

/// <summary>Records the analytics reports that a game sends.</summary>
public sealed class AnalyticsReportJournal
{
    private readonly List<RecordedReport> _reports = [];
    private readonly HashSet<RecordedReport> _reportsReturnedByEarlierCalls = new(ReferenceEqualityComparer.Instance);

    /// <summary>All reports, including those from before a restart.</summary>
    public IReadOnlyList<RecordedReport> Reports => _reports;

    public event Action<RecordedReport>? ReportAdded;

    /// <summary>The last reported properties of the player.</summary>
    public Dictionary<string, string> ReportedPlayerProperties { get; } = [];

    /// <summary>Returns the reports since the last call. If names are given, returns only reports with these names.</summary>
    public IReadOnlyList<RecordedReport> GetReportsSinceLastCall(params string[] names)
    {
        var requestedEntries = _reports.Where(entry => names.Length == 0 || names.Contains(entry.Name));
        var newEntries = requestedEntries.Where(entry => !_reportsReturnedByEarlierCalls.Contains(entry)).ToList();
        _reportsReturnedByEarlierCalls.UnionWith(newEntries);
        return newEntries;
    }

    /// <summary>Records all reports after the next start of the game. If a report service is configured, it still receives them.</summary>
    internal void ConnectToGame()
    {
        PlatformServices.Current.AnalyticsServiceFactory = () =>
            new Listener(this, isAttribution: false, ConfigSdkAnalyticsService.CreateIfConfigured());
        PlatformServices.Current.AttributionServiceFactory = () => new Listener(this, isAttribution: true, service: null);
    }

    private void AddReport(RecordedReport report)
    {
        _reports.Add(report);
        ReportAdded?.Invoke(report);
    }

    /// <param name="Name">The name in the report table.</param>
    /// <param name="Values">The values in the order of the report table.</param>
    /// <param name="WasSentToAttributionService">
    /// True if the report was sent to the attribution service, which knows which advertisement brought the player.
    /// </param>
    public sealed record RecordedReport(
        string Name,
        IReadOnlyList<AnalyticsController.ReportValue> Values,
        bool WasSentToAttributionService
    )
    {
        public object? this[string value] => Values.FirstOrDefault(param => param.ValueName == value).RawValue;

        public override string ToString() => FormatValues(Values);

        /// <summary>Returns the report without the values that are part of many reports.</summary>
        public string ToShortString() =>
            FormatValues(
                Values.Where(value =>
                    value.ValueName != "event_timestamp" && !AnalyticsReportGroup.IsValueAboutPlayer(Name, value.ValueName)
                )
            );

        private string FormatValues(IEnumerable<AnalyticsController.ReportValue> values)
        {
            var name = WasSentToAttributionService ? $"(attribution) {Name}" : Name;
            return string.Join(' ', values.Select(value => $"{value.ValueName}={value.GetText()}").Prepend(name));
        }
    }

    private sealed class Listener(AnalyticsReportJournal journal, bool isAttribution, IAnalyticsService? service) : IAdAttributionService
    {
        public Task<bool> ConnectToService() => service?.ConnectToService() ?? Task.FromResult(true);

        public Task<IReadOnlyDictionary<string, string>> GetAttributionData() =>
            Task.FromResult(AdAttributionController.OrganicAttributionData);

        public void SetPlayerId(string id) => service?.SetPlayerId(id);

        public void SetUserProperty(string name, string value)
        {
            journal.ReportedPlayerProperties[name] = value;
            service?.SetUserProperty(name, value);
        }

        public void Send(string reportName, IReadOnlyList<AnalyticsController.ReportValue> values)
        {
            journal.AddReport(new(reportName, values, isAttribution));
            service?.Send(reportName, values);
        }
    }
}

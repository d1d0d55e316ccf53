namespace Workbench;

/// <summary>Records the reports that a game sends.</summary>
public sealed class ReportJournal
{
    private readonly List<Entry> _entries = [];
    private readonly HashSet<Entry> _takenEntries = new(ReferenceEqualityComparer.Instance);

    /// <summary>All reports, including those from before a restart.</summary>
    public IReadOnlyList<Entry> Entries => _entries;

    public event Action<Entry>? EntryAdded;

    /// <summary>The last reported properties of the player.</summary>
    public Dictionary<string, string> PlayerProperties { get; } = [];

    /// <summary>Returns the reports since the last call, either all or only those with these names.</summary>
    public IReadOnlyList<Entry> TakeNewEntries(params string[] names)
    {
        var requestedEntries = _entries.Where(entry => names.Length == 0 || names.Contains(entry.Name));
        var newEntries = requestedEntries.Where(entry => !_takenEntries.Contains(entry)).ToList();
        _takenEntries.UnionWith(newEntries);
        return newEntries;
    }

    /// <summary>Records reports from the next start of the game on. A configured report service still receives them.</summary>
    internal void ConnectToGame()
    {
        AnalyticsController.PlatformAnalyticsServiceFactory = () =>
            new Listener(this, isAttribution: false, BatchingAnalyticsService.CreateIfConfigured());
        AttributionController.PlatformAttributionServiceFactory = () => new Listener(this, isAttribution: true, service: null);
    }

    private void AddEntry(Entry entry)
    {
        _entries.Add(entry);
        EntryAdded?.Invoke(entry);
    }

    /// <param name="Name">The name in the report table.</param>
    /// <param name="Values">The values in the order of the report table.</param>
    /// <param name="WasSentToAttributionService">
    /// True if the report was sent to the attribution service, which knows which advertisement brought the player.
    /// </param>
    public sealed record Entry(string Name, IReadOnlyList<AnalyticsController.ReportValue> Values, bool WasSentToAttributionService)
    {
        public object? this[string value] => Values.FirstOrDefault(param => param.ValueName == value).RawValue;

        public override string ToString() => FormatValues(Values);

        /// <summary>Returns the report without the values that are part of many reports.</summary>
        public string ToShortString() =>
            FormatValues(
                Values.Where(value => value.ValueName != "event_timestamp" && !AnalyticsReportGroup.IsPlayerValue(Name, value.ValueName))
            );

        private string FormatValues(IEnumerable<AnalyticsController.ReportValue> values)
        {
            var name = WasSentToAttributionService ? $"(attribution) {Name}" : Name;
            return string.Join(' ', values.Select(value => $"{value.ValueName}={value.GetText()}").Prepend(name));
        }
    }

    private sealed class Listener(ReportJournal journal, bool isAttribution, IAnalyticsService? service) : IAttributionService
    {
        public Task<bool> Connect() => service?.Connect() ?? Task.FromResult(true);

        public Task<IReadOnlyDictionary<string, string>> GetAttributionData() =>
            Task.FromResult(AttributionController.OrganicAttributionData);

        public void SetPlayerId(string id) => service?.SetPlayerId(id);

        public void SetProperty(string name, string value)
        {
            journal.PlayerProperties[name] = value;
            service?.SetProperty(name, value);
        }

        public void Send(string report, IReadOnlyList<AnalyticsController.ReportValue> values)
        {
            journal.AddEntry(new(report, values, isAttribution));
            service?.Send(report, values);
        }
    }
}

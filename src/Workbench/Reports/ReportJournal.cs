namespace Workbench;

/// <summary>Keeps what the game reports, for whoever arranged its play.</summary>
public sealed class ReportJournal
{
    private readonly List<Entry> _entries = [];
    private readonly HashSet<Entry> _read = new(ReferenceEqualityComparer.Instance);

    /// <summary>All of this game, also over its restarts.</summary>
    public IReadOnlyList<Entry> Entries => _entries;

    public event Action<Entry>? Written;

    /// <summary>What was last said of the player.</summary>
    public Dictionary<string, string> Properties { get; } = [];

    /// <summary>What was reported and not yet taken, of all kinds or of those named.</summary>
    public IReadOnlyList<Entry> Take(params string[] names) =>
        [.. _entries.Where(entry => (names.Length == 0 || names.Contains(entry.Name)) && _read.Add(entry))];

    /// <summary>From the next start of the game on. A service for events gets its reports all the same.</summary>
    internal void Listen()
    {
        ReportController.PlatformReports = () => new Listener(this, isAttribution: false, ReportCollector.Open());
        AttributionController.PlatformAttribution = () => new Listener(this, isAttribution: true, service: null);
    }

    private void Write(Entry entry)
    {
        _entries.Add(entry);
        Written?.Invoke(entry);
    }

    /// <summary>One report.</summary>
    /// <param name="Name">Its name in the table.</param>
    /// <param name="Values">In their order.</param>
    /// <param name="IsAttribution">It went to the service that knows which advertisement brought the player.</param>
    public sealed record Entry(string Name, IReadOnlyList<ReportController.EventParam> Values, bool IsAttribution)
    {
        public object? this[string value] => Values.FirstOrDefault(param => param.Key == value).Val;

        public override string ToString() => Write(Values);

        /// <summary>Without the values that go with many reports.</summary>
        public string ToShortString() =>
            Write(Values.Where(value => value.Key != "event_timestamp" && !ReportTable.IsCommon(Name, value.Key)));

        private string Write(IEnumerable<ReportController.EventParam> values) =>
            string.Join(
                ' ',
                values.Select(value => $"{value.Key}={value.Value()}").Prepend(IsAttribution ? $"(attribution) {Name}" : Name)
            );
    }

    private sealed class Listener(ReportJournal journal, bool isAttribution, IReports? service) : IAttribution
    {
        public Task<bool> Connect() => service?.Connect() ?? Task.FromResult(true);

        public Task<IReadOnlyDictionary<string, string>> GetConversionData() => Task.FromResult(AttributionController.OrganicAnswer);

        public void SetUserID(string id) => service?.SetUserID(id);

        public void SetProperty(string name, string value)
        {
            journal.Properties[name] = value;
            service?.SetProperty(name, value);
        }

        public void Send(string report, IReadOnlyList<ReportController.EventParam> values)
        {
            journal.Write(new(report, values, isAttribution));
            service?.Send(report, values);
        }
    }
}

namespace Workbench;

/// <summary>Keeps what the game reports, for whoever arranged its play.</summary>
public sealed class ReportJournal : IReports
{
    private readonly List<Entry> _entries = [];
    private readonly HashSet<Entry> _read = new(ReferenceEqualityComparer.Instance);

    /// <summary>All of this game, also over its restarts.</summary>
    public IReadOnlyList<Entry> Entries => _entries;

    /// <summary>What was last said of the player.</summary>
    public Dictionary<string, string> Properties { get; } = [];

    public Task<bool> Connect() => Task.FromResult(true);

    public void SetUserID(string id) { }

    public void SetProperty(string name, string value) => Properties[name] = value;

    public void Send(string report, IReadOnlyList<FirebaseController.EventParam> values) => _entries.Add(new(report, values));

    /// <summary>What was reported and not yet taken, of all kinds or of those named.</summary>
    public IReadOnlyList<Entry> Take(params string[] names) =>
        [.. _entries.Where(entry => (names.Length == 0 || names.Contains(entry.Name)) && _read.Add(entry))];

    /// <summary>One report.</summary>
    public sealed record Entry(string Name, IReadOnlyList<FirebaseController.EventParam> Values)
    {
        public object? this[string value] => Values.FirstOrDefault(param => param.Key == value).Val;

        public override string ToString() => Write(Values);

        /// <summary>Without the values that go with many reports.</summary>
        public string ToShortString() =>
            Write(Values.Where(value => value.Key != "event_timestamp" && !ReportTable.IsCommon(Name, value.Key)));

        private string Write(IEnumerable<FirebaseController.EventParam> values) =>
            string.Join(' ', values.Select(value => $"{value.Key}={value.Value()}").Prepend(Name));
    }
}

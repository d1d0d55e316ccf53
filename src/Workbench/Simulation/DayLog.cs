using System.Text;

namespace Workbench;

/// <summary>What one day of a player's life with the game brought.</summary>
public sealed class DayLogEntry(int day, DateTime date)
{
    public int DayNumber { get; } = day;
    public DateTime Date { get; } = date;
    public int Level { get; set; }
    public List<double> PlaySessionMinutes { get; } = [];
    public int CompletedTaskCount { get; set; }
    public List<string> NewContent { get; } = [];

    /// <summary>Whether any of it is more than one more popup: things, a friend, a feature or an event.</summary>
    public bool HasMajorNewContent { get; set; }

    /// <summary>The popups that each coming home brought.</summary>
    public List<string> HomeScreenPopups { get; } = [];

    /// <summary>What each giver paid, by currency.</summary>
    public SortedDictionary<string, SortedDictionary<string, int>> GainsByCurrency { get; } = [];

    public Dictionary<string, int> EndBalances { get; } = [];
}

/// <summary>A page for each day: what was new, who paid what, and what stood in the purse at night.</summary>
public sealed class DayLog
    : IEventReceiver<ReportEvents.CoinsReceived>,
        IEventReceiver<ReportEvents.GemsReceived>,
        IEventReceiver<ReportEvents.EnergyReceived>,
        IEventReceiver<ReportEvents.BoosterReceived>,
        IEventReceiver<ReportEvents.TaskCompleted>
{
    private static readonly string[] Currencies = ["coins", "gems", "energy", "boosters"];

    private readonly HashSet<string> _seenContent = [],
        _seenMajorContent = [];

    public List<DayLogEntry> Entries { get; } = [];

    private DayLogEntry CurrentEntry => Entries[^1];

    /// <summary>A new start of the game hears nobody from before.</summary>
    public void RegisterForEvents()
    {
        EventBus<ReportEvents.CoinsReceived>.Register(this);
        EventBus<ReportEvents.GemsReceived>.Register(this);
        EventBus<ReportEvents.EnergyReceived>.Register(this);
        EventBus<ReportEvents.BoosterReceived>.Register(this);
        EventBus<ReportEvents.TaskCompleted>.Register(this);
    }

    public void OnEvent(ReportEvents.CoinsReceived e) => AddGain(e.Reason, "coins", e.Amount);

    public void OnEvent(ReportEvents.GemsReceived e) => AddGain(e.Reason, "gems", e.Amount);

    public void OnEvent(ReportEvents.EnergyReceived e) => AddGain(e.Reason, "energy", e.Amount);

    public void OnEvent(ReportEvents.BoosterReceived e) => AddGain(e.Reason, "boosters", e.Amount);

    public void OnEvent(ReportEvents.TaskCompleted e) => CurrentEntry.CompletedTaskCount++;

    /// <summary>Something that the player may meet for the first time.</summary>
    public void LogSeenContent(string name)
    {
        if (_seenContent.Add(name))
            CurrentEntry.NewContent.Add(name);
    }

    /// <summary>Things to merge, a friend, a feature or an event: what makes a day worth remembering.</summary>
    public void LogSeenMajorContent(string name)
    {
        if (!_seenMajorContent.Add(name))
            return;
        CurrentEntry.HasMajorNewContent = true;
        LogSeenContent(name);
    }

    /// <summary>The purse at the end of each week, and the days that brought nothing remarkable.</summary>
    public string CreateSummary()
    {
        var text = new StringBuilder();
        foreach (var entry in Entries.Where(entry => entry.DayNumber % 7 == 0))
            text.Append($"week {entry.DayNumber / 7}: level {entry.Level}, {DescribeEndBalances(entry)}\n");
        var daysWithoutNews = Entries.Where(entry => !entry.HasMajorNewContent).Select(entry => entry.DayNumber).ToList();
        var firstDay = daysWithoutNews.Count == 0 ? "none" : $"{daysWithoutNews[0]}";
        text.Append($"first day without news: {firstDay}; all: {string.Join(' ', daysWithoutNews)}\n");
        return text.ToString();
    }

    /// <summary>The last page, as far as it is written.</summary>
    public string DescribeLastDay()
    {
        var entry = CurrentEntry;
        var text = new StringBuilder()
            .Append($"day {entry.DayNumber}, {entry.Date:ddd d MMM}: level {entry.Level}, {entry.CompletedTaskCount} tasks, sittings of ")
            .AppendJoin(" + ", entry.PlaySessionMinutes.Select(minutes => $"{minutes:F0}"))
            .Append($" min; at night {DescribeEndBalances(entry)}\n")
            .Append($"  new: {JoinNames(entry.NewContent)}\n  coming home: {JoinNames(entry.HomeScreenPopups, " | ")}\n");
        foreach (var currency in Currencies)
        {
            if (!entry.GainsByCurrency.TryGetValue(currency, out var gainsByReason))
                continue;
            text.Append($"  {currency, -8} +{gainsByReason.Values.Sum()}: ")
                .AppendJoin(", ", gainsByReason.OrderByDescending(gain => gain.Value).Select(gain => $"{gain.Key} {gain.Value}"))
                .Append('\n');
        }
        return text.ToString();
    }

    private static string DescribeEndBalances(DayLogEntry entry) =>
        string.Join(", ", entry.EndBalances.Select(balance => $"{balance.Value} {balance.Key}"));

    private static string JoinNames(List<string> names, string separator = ", ") => names.Count == 0 ? "-" : string.Join(separator, names);

    private void AddGain(string reason, string currency, float amount)
    {
        if (amount <= 0)
            return;
        if (!CurrentEntry.GainsByCurrency.TryGetValue(currency, out var gainsByReason))
        {
            gainsByReason = [];
            CurrentEntry.GainsByCurrency[currency] = gainsByReason;
        }
        var readableReason = reason.TrimEnd('0', '1', '2', '3', '4', '5', '6', '7', '8', '9', '_', '.');
        // What was made on the board has no other giver.
        if (readableReason == "")
            readableReason = "board";
        gainsByReason[readableReason] = gainsByReason.GetValueOrDefault(readableReason) + (int)amount;
    }
}

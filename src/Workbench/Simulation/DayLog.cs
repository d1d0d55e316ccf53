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
        foreach (var page in Entries.Where(page => page.DayNumber % 7 == 0))
            text.Append(
                $"week {page.DayNumber / 7}: level {page.Level}, {string.Join(", ", page.EndBalances.Select(each => $"{each.Value} {each.Key}"))}\n"
            );
        var quiet = Entries.Where(page => !page.HasMajorNewContent).Select(page => page.DayNumber).ToList();
        return text.Append($"first day without news: {(quiet.Count == 0 ? "none" : quiet[0])}; all: {string.Join(' ', quiet)}\n")
            .ToString();
    }

    /// <summary>The last page, as far as it is written.</summary>
    public string DescribeLastDay()
    {
        var page = CurrentEntry;
        var text = new StringBuilder()
            .Append($"day {page.DayNumber}, {page.Date:ddd d MMM}: level {page.Level}, {page.CompletedTaskCount} tasks, sittings of ")
            .AppendJoin(" + ", page.PlaySessionMinutes.Select(minutes => $"{minutes:F0}"))
            .Append($" min; at night {string.Join(", ", page.EndBalances.Select(each => $"{each.Value} {each.Key}"))}\n")
            .Append($"  new: {JoinNames(page.NewContent)}\n  coming home: {JoinNames(page.HomeScreenPopups, " | ")}\n");
        foreach (var currency in Currencies)
            if (page.GainsByCurrency.TryGetValue(currency, out var givers))
                text.Append($"  {currency, -8} +{givers.Values.Sum()}: ")
                    .AppendJoin(", ", givers.OrderByDescending(giver => giver.Value).Select(giver => $"{giver.Key} {giver.Value}"))
                    .Append('\n');
        return text.ToString();
    }

    private static string JoinNames(List<string> names, string separator = ", ") => names.Count == 0 ? "-" : string.Join(separator, names);

    private void AddGain(string reason, string currency, float amount)
    {
        if (amount <= 0)
            return;
        if (!CurrentEntry.GainsByCurrency.TryGetValue(currency, out var givers))
            CurrentEntry.GainsByCurrency[currency] = givers = [];
        var giver = reason.TrimEnd('0', '1', '2', '3', '4', '5', '6', '7', '8', '9', '_', '.');
        // What was made on the board has no other giver.
        if (giver == "")
            giver = "board";
        givers[giver] = givers.GetValueOrDefault(giver) + (int)amount;
    }
}

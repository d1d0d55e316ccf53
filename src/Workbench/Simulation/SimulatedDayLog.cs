using System.Text;

namespace Workbench;

/// <summary>What happened on one simulated day.</summary>
public sealed class SimulatedDayLogEntry(int day, DateTime date)
{
    public int DayNumber { get; } = day;
    public DateTime Date { get; } = date;
    public int PlayerLevel { get; set; }
    public List<double> PlaySessionMinutes { get; } = [];
    public int CompletedTaskCount { get; set; }
    public List<string> NewContentNames { get; } = [];

    /// <summary>True if the new content includes items, a character, a feature or an event, and not only popups.</summary>
    public bool HasMajorNewContent { get; set; }

    /// <summary>The popups that opened on the home screen, an entry for each play session.</summary>
    public List<string> HomeScreenPopupsOfEachSession { get; } = [];

    /// <summary>The gained amounts of each currency, by the reason for the gain.</summary>
    public SortedDictionary<string, SortedDictionary<string, int>> GainsByCurrencyAndReason { get; } = [];

    public Dictionary<string, int> EndOfDayBalances { get; } = [];
}

/// <summary>
/// Records for each simulated day the new content, the gained currencies by reason, and the balances at the end of the day.
/// </summary>
public sealed class SimulatedDayLog
    : IEventReceiver<AnalyticsEvents.CoinsReceived>,
        IEventReceiver<AnalyticsEvents.GemsReceived>,
        IEventReceiver<AnalyticsEvents.EnergyReceived>,
        IEventReceiver<AnalyticsEvents.BoosterReceived>,
        IEventReceiver<AnalyticsEvents.TaskCompleted>
{
    private static readonly string[] Currencies = ["coins", "gems", "energy", "boosters"];

    private readonly HashSet<string> _seenContent = [],
        _seenMajorContent = [];

    public List<SimulatedDayLogEntry> Entries { get; } = [];

    private SimulatedDayLogEntry CurrentEntry => Entries[^1];

    /// <summary>Call it after each start of the game, because the start clears the event bus.</summary>
    public void RegisterForEvents()
    {
        EventBus<AnalyticsEvents.CoinsReceived>.Register(this);
        EventBus<AnalyticsEvents.GemsReceived>.Register(this);
        EventBus<AnalyticsEvents.EnergyReceived>.Register(this);
        EventBus<AnalyticsEvents.BoosterReceived>.Register(this);
        EventBus<AnalyticsEvents.TaskCompleted>.Register(this);
    }

    public void OnEvent(AnalyticsEvents.CoinsReceived e) => AddCurrencyGain(e.Reason, "coins", e.Amount);

    public void OnEvent(AnalyticsEvents.GemsReceived e) => AddCurrencyGain(e.Reason, "gems", e.Amount);

    public void OnEvent(AnalyticsEvents.EnergyReceived e) => AddCurrencyGain(e.Reason, "energy", e.Amount);

    public void OnEvent(AnalyticsEvents.BoosterReceived e) => AddCurrencyGain(e.Reason, "boosters", e.Amount);

    public void OnEvent(AnalyticsEvents.TaskCompleted e) => CurrentEntry.CompletedTaskCount++;

    /// <summary>Records this content if the player sees it for the first time.</summary>
    public void LogSeenContent(string name)
    {
        if (_seenContent.Add(name))
            CurrentEntry.NewContentNames.Add(name);
    }

    /// <summary>Records an item, character, feature or event if the player sees it for the first time.</summary>
    public void LogSeenMajorContent(string name)
    {
        if (!_seenMajorContent.Add(name))
            return;
        CurrentEntry.HasMajorNewContent = true;
        LogSeenContent(name);
    }

    public string CreateSummary()
    {
        var text = new StringBuilder();
        foreach (var entry in Entries.Where(entry => entry.DayNumber % 7 == 0))
            text.Append($"week {entry.DayNumber / 7}: level {entry.PlayerLevel}, {DescribeEndBalances(entry)}\n");
        var daysWithoutNews = Entries.Where(entry => !entry.HasMajorNewContent).Select(entry => entry.DayNumber).ToList();
        var firstDay = daysWithoutNews.Count == 0 ? "none" : $"{daysWithoutNews[0]}";
        text.Append($"first day without news: {firstDay}; all: {string.Join(' ', daysWithoutNews)}\n");
        return text.ToString();
    }

    /// <summary>Describes the last day in the log, which may not be over yet.</summary>
    public string DescribeLastDay()
    {
        var entry = CurrentEntry;
        var text = new StringBuilder()
            .Append(
                $"day {entry.DayNumber}, {entry.Date:ddd d MMM}: level {entry.PlayerLevel}, {entry.CompletedTaskCount} tasks, sittings of "
            )
            .AppendJoin(" + ", entry.PlaySessionMinutes.Select(minutes => $"{minutes:F0}"))
            .Append($" min; at night {DescribeEndBalances(entry)}\n")
            .Append($"  new: {JoinNames(entry.NewContentNames)}\n  coming home: {JoinNames(entry.HomeScreenPopupsOfEachSession, " | ")}\n");
        foreach (var currency in Currencies)
        {
            if (!entry.GainsByCurrencyAndReason.TryGetValue(currency, out var gainsByReason))
                continue;
            text.Append($"  {currency, -8} +{gainsByReason.Values.Sum()}: ")
                .AppendJoin(", ", gainsByReason.OrderByDescending(gain => gain.Value).Select(gain => $"{gain.Key} {gain.Value}"))
                .Append('\n');
        }
        return text.ToString();
    }

    private static string DescribeEndBalances(SimulatedDayLogEntry entry) =>
        string.Join(", ", entry.EndOfDayBalances.Select(balance => $"{balance.Value} {balance.Key}"));

    private static string JoinNames(List<string> names, string separator = ", ") => names.Count == 0 ? "-" : string.Join(separator, names);

    private void AddCurrencyGain(string reason, string currency, float amount)
    {
        if (amount <= 0)
            return;
        if (!CurrentEntry.GainsByCurrencyAndReason.TryGetValue(currency, out var gainsByReason))
        {
            gainsByReason = [];
            CurrentEntry.GainsByCurrencyAndReason[currency] = gainsByReason;
        }
        var reasonWithoutNumber = reason.TrimEnd('0', '1', '2', '3', '4', '5', '6', '7', '8', '9', '_', '.');
        // For items that were made on the board, the reason is only a number, which has been removed.
        var isItemFromBoard = reasonWithoutNumber == "";
        var readableReason = isItemFromBoard ? "board" : reasonWithoutNumber;
        gainsByReason[readableReason] = gainsByReason.GetValueOrDefault(readableReason) + (int)amount;
    }
}

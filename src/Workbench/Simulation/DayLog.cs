using System.Text;

namespace Workbench;

/// <summary>What one day of a player's life with the game brought.</summary>
public sealed class DayPage(int day, DateTime date)
{
    public int Day { get; } = day;
    public DateTime Date { get; } = date;
    public int Level { get; set; }
    public List<double> Sittings { get; } = [];
    public int Tasks { get; set; }
    public List<string> News { get; } = [];

    /// <summary>Whether any of it is more than one more popup: things, a friend, a feature or an event.</summary>
    public bool IsRemarkable { get; set; }

    /// <summary>The popups that each coming home brought.</summary>
    public List<string> Welcomes { get; } = [];

    /// <summary>What each giver paid, by currency.</summary>
    public SortedDictionary<string, SortedDictionary<string, int>> Gains { get; } = [];

    public Dictionary<string, int> Purse { get; } = [];
}

/// <summary>A page for each day: what was new, who paid what, and what stood in the purse at night.</summary>
public sealed class DayLog
    : IEventReceiver<ReportEvent.CoinGet>,
        IEventReceiver<ReportEvent.GemGet>,
        IEventReceiver<ReportEvent.EnergyGet>,
        IEventReceiver<ReportEvent.BoosterGet>,
        IEventReceiver<ReportEvent.ItemTaskDone>
{
    private static readonly string[] Currencies = ["coins", "gems", "energy", "boosters"];

    private readonly HashSet<string> _known = [],
        _discovered = [];

    public List<DayPage> Days { get; } = [];

    private DayPage Today => Days[^1];

    /// <summary>A new start of the game hears nobody from before.</summary>
    public void Listen()
    {
        EventBus<ReportEvent.CoinGet>.Register(this);
        EventBus<ReportEvent.GemGet>.Register(this);
        EventBus<ReportEvent.EnergyGet>.Register(this);
        EventBus<ReportEvent.BoosterGet>.Register(this);
        EventBus<ReportEvent.ItemTaskDone>.Register(this);
    }

    public void OnEvent(ReportEvent.CoinGet e) => Gain(e.Trigger, "coins", e.Amount);

    public void OnEvent(ReportEvent.GemGet e) => Gain(e.Trigger, "gems", e.Amount);

    public void OnEvent(ReportEvent.EnergyGet e) => Gain(e.Trigger, "energy", e.Amount);

    public void OnEvent(ReportEvent.BoosterGet e) => Gain(e.Trigger, "boosters", e.Amount);

    public void OnEvent(ReportEvent.ItemTaskDone e) => Today.Tasks++;

    /// <summary>Something that the player may meet for the first time.</summary>
    public void Meet(string name)
    {
        if (_known.Add(name))
            Today.News.Add(name);
    }

    /// <summary>Things to merge, a friend, a feature or an event: what makes a day worth remembering.</summary>
    public void Discover(string name)
    {
        if (!_discovered.Add(name))
            return;
        Today.IsRemarkable = true;
        Meet(name);
    }

    /// <summary>The purse at the end of each week, and the days that brought nothing remarkable.</summary>
    public string Summary()
    {
        var text = new StringBuilder();
        foreach (var page in Days.Where(page => page.Day % 7 == 0))
            text.Append(
                $"week {page.Day / 7}: level {page.Level}, {string.Join(", ", page.Purse.Select(each => $"{each.Value} {each.Key}"))}\n"
            );
        var quiet = Days.Where(page => !page.IsRemarkable).Select(page => page.Day).ToList();
        return text.Append($"first day without news: {(quiet.Count == 0 ? "none" : quiet[0])}; all: {string.Join(' ', quiet)}\n")
            .ToString();
    }

    /// <summary>The last page, as far as it is written.</summary>
    public string Report()
    {
        var page = Today;
        var text = new StringBuilder()
            .Append($"day {page.Day}, {page.Date:ddd d MMM}: level {page.Level}, {page.Tasks} tasks, sittings of ")
            .AppendJoin(" + ", page.Sittings.Select(minutes => $"{minutes:F0}"))
            .Append($" min; at night {string.Join(", ", page.Purse.Select(each => $"{each.Value} {each.Key}"))}\n")
            .Append($"  new: {Listed(page.News)}\n  coming home: {Listed(page.Welcomes, " | ")}\n");
        foreach (var currency in Currencies)
            if (page.Gains.TryGetValue(currency, out var givers))
                text.Append($"  {currency, -8} +{givers.Values.Sum()}: ")
                    .AppendJoin(", ", givers.OrderByDescending(giver => giver.Value).Select(giver => $"{giver.Key} {giver.Value}"))
                    .Append('\n');
        return text.ToString();
    }

    private static string Listed(List<string> names, string separator = ", ") => names.Count == 0 ? "-" : string.Join(separator, names);

    private void Gain(string trigger, string currency, float amount)
    {
        if (amount <= 0)
            return;
        if (!Today.Gains.TryGetValue(currency, out var givers))
            Today.Gains[currency] = givers = [];
        var giver = trigger.TrimEnd('0', '1', '2', '3', '4', '5', '6', '7', '8', '9', '_', '.');
        // What was made on the board has no other giver.
        if (giver == "")
            giver = "board";
        givers[giver] = givers.GetValueOrDefault(giver) + (int)amount;
    }
}

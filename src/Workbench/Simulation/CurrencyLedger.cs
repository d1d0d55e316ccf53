using System.Text;
using System.Text.RegularExpressions;

namespace Workbench;

/// <summary>Where coins, gems and energy came from and where they went, level by level, as the reports tell it.</summary>
public sealed partial class CurrencyLedger
    : IEventReceiver<EntityUpdateEvent.EnergyConsume>,
        IEventReceiver<EntityUpdateEvent.EnergyRegain>,
        IEventReceiver<ReportEvent.EnergyGet>
{
    private static readonly string[] Currencies = ["coins", "gems", "energy"];

    private readonly HeadlessGame _game;
    private readonly Dictionary<(int Level, string Currency, bool IsGain), Dictionary<string, double>> _pages = [];
    private readonly Dictionary<string, int> _start;
    private int _regained;

    /// <summary>Made after the start of a game that has kept its journal from before, and before anything is played.</summary>
    public CurrencyLedger(HeadlessGame game)
    {
        (_game, _start) = (game, Currencies.ToDictionary(currency => currency, currency => Balance(game, currency)));
        game.KeepJournal().Written += Enter;
        EventBus<EntityUpdateEvent.EnergyConsume>.Register(this);
        EventBus<EntityUpdateEvent.EnergyRegain>.Register(this);
        EventBus<ReportEvent.EnergyGet>.Register(this);
    }

    /// <summary>What came or went unreported.</summary>
    public IEnumerable<string> Gaps =>
        Currencies.Where(currency => Missing(currency) != 0).Select(currency => $"{currency}: {Missing(currency):+0;-0} unreported");

    public void OnEvent(EntityUpdateEvent.EnergyConsume e) => Add("energy", isGain: false, "spawner", Math.Abs(e.Amount));

    public void OnEvent(EntityUpdateEvent.EnergyRegain e) => _regained += IsPlayersOwn(e.Turn) ? e.Amount : 0;

    public void OnEvent(ReportEvent.EnergyGet e)
    {
        if (IsPlayersOwn(e.EventEntity))
            Add("energy", isGain: true, Readable(e.Trigger), e.Amount);
    }

    public string Report()
    {
        var text = new StringBuilder();
        foreach (int level in _pages.Keys.Select(page => page.Level).Distinct().Order())
        foreach (string currency in Currencies)
        {
            var (gains, costs) = (Line(level, currency, isGain: true), Line(level, currency, isGain: false));
            if (gains != "" || costs != "")
                text.Append($"{level, 5}  {currency, -6}  {gains, -80}  {costs}".TrimEnd()).Append('\n');
        }
        foreach (string currency in Currencies)
        {
            var (start, gains, costs, left) = (
                _start[currency],
                Sum(currency, isGain: true),
                Sum(currency, isGain: false),
                Balance(_game, currency)
            );
            string returned = currency == "energy" ? $" + {_regained} with time" : "";
            text.Append($"{currency}: {start} + {gains}{returned} - {costs} = {left}\n");
        }
        return text.ToString();
    }

    private static int Balance(HeadlessGame game, string currency) =>
        currency switch
        {
            "coins" => game.User.Coin,
            "gems" => game.User.Gem,
            _ => game.User.Energy,
        };

    /// <summary>Triggers end in the number of a task or a level, or name a product.</summary>
    [GeneratedRegex(@"(_\d+)+$|(?<=^purchase)_.*")]
    private static partial Regex Details();

    /// <summary>What a chest or bag gave is reported by the kind of that item.</summary>
    private static string Readable(string trigger) =>
        trigger.Split('_') is [var set, var level]
        && int.TryParse(set, out int setID)
        && int.TryParse(level, out int itemLevel)
        && CurrentGame.MainBoard.GetExactItemData(new ItemInfo(setID, itemLevel)) is { } item
            ? $"\"{Localizer.Instance.GetLocalizedBoardItemSting(item)}\""
            : Details().Replace(trigger, "");

    private void Enter(ReportJournal.Entry entry)
    {
        (string Currency, bool IsGain)? page = entry.Name switch
        {
            "coin_get" => ("coins", true),
            "coin_spend" => ("coins", false),
            "gem_get" => ("gems", true),
            "gem_spend" => ("gems", false),
            _ => null,
        };
        if (page is var (currency, isGain))
            Add(currency, isGain, Readable($"{entry["trigger"]}"), Convert.ToDouble(entry["amount"]));
    }

    private void Add(string currency, bool isGain, string trigger, double amount)
    {
        if (amount == 0)
            return;
        var key = (_game.User.Level, currency, isGain);
        if (!_pages.TryGetValue(key, out var page))
            _pages[key] = page = [];
        page[trigger] = page.GetValueOrDefault(trigger) + amount;
    }

    private string Line(int level, string currency, bool isGain) =>
        _pages.TryGetValue((level, currency, isGain), out var page)
            ? $"{(isGain ? "+" : "-")}{page.Values.Sum():0}: "
                + string.Join(", ", page.OrderByDescending(entry => entry.Value).Select(entry => $"{entry.Key} {entry.Value:0.#}"))
            : "";

    // A coin that was merged from several sources is reported in fractions.
    private int Sum(string currency, bool isGain) =>
        (int)
            Math.Round(
                _pages.Where(page => page.Key.Currency == currency && page.Key.IsGain == isGain).Sum(page => page.Value.Values.Sum())
            );

    private int Missing(string currency) =>
        Balance(_game, currency)
        - _start[currency]
        - Sum(currency, isGain: true)
        + Sum(currency, isGain: false)
        - (currency == "energy" ? _regained : 0);

    /// <summary>Some board weeks live on the player's energy.</summary>
    private static bool IsPlayersOwn(EventEntity? turn) => turn is not { UseDefaultEnergy: false };
}

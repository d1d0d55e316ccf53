/*
 * Adds up the gains and costs of coins, gems and energy by player level and reason, and compares
 * the sums with the real balances. Coins and gems come from the analytics report journal, energy
 * from event bus subscriptions. Both ways end in AddAmount, except that regenerated energy goes to
 * a counter of its own. The constructor takes the start balances before it subscribes, so changes
 * up to that point belong to the start. CreateReport and UnreportedBalanceChanges only read what
 * has been collected.
 */
using System.Text;
using System.Text.RegularExpressions;

namespace Workbench;

/// <summary>Records for each player level why coins, gems and energy were gained and spent, as the game reports it.</summary>
public sealed partial class CurrencyLedger
    : IEventReceiver<PlayerDataEvents.CurrencyChanged>,
        IEventReceiver<PlayerDataEvents.EnergyRegenerated>,
        IEventReceiver<AnalyticsEvents.EnergyReceived>
{
    private static readonly string[] Currencies = ["coins", "gems", "energy"];

    private readonly HeadlessGame _game;
    /// <summary>
    /// The outer key holds the player's level when the amount arrived, the inner key is the
    /// readable reason. Costs are stored as positive amounts, so IsGain alone carries the
    /// direction.
    /// </summary>
    private readonly Dictionary<(int Level, string Currency, bool IsGain), Dictionary<string, double>> _amountsByPlayerLevelAndReason = [];
    private readonly Dictionary<string, int> _startBalances;
    /// <summary>
    /// Has no reason and no player level, so it is missing from the lines by level. AppendTotals
    /// and GetUnreportedAmount must both include it, or energy would not add up.
    /// </summary>
    private int _regeneratedEnergy;

    /// <summary>Create the ledger right after the game has started. The report journal must be started before the game.</summary>
    public CurrencyLedger(HeadlessGame game)
    {
        _game = game;
        _startBalances = Currencies.ToDictionary(currency => currency, currency => GetBalance(game, currency));
        game.StartAnalyticsReportJournal().ReportAdded += OnReportAdded;
        EventBus<PlayerDataEvents.CurrencyChanged>.Register(this);
        EventBus<PlayerDataEvents.EnergyRegenerated>.Register(this);
        EventBus<AnalyticsEvents.EnergyReceived>.Register(this);
    }

    /// <summary>Currencies whose balance changed without a report.</summary>
    public IEnumerable<string> UnreportedBalanceChanges =>
        Currencies
            .Where(currency => GetUnreportedAmount(currency) != 0)
            .Select(currency => $"{currency}: {GetUnreportedAmount(currency):+0;-0} unreported");

    /// <summary>
    /// Takes only spent energy from this event. Coin and gem costs arrive through the report
    /// journal, so adding them here as well would count them twice.
    /// </summary>
    public void OnEvent(PlayerDataEvents.CurrencyChanged e)
    {
        if (e.SpentEnergy > 0)
            AddAmount("energy", isGain: false, "spawner", e.SpentEnergy);
    }

    /// <summary>
    /// Energy of a board week that has its own supply is skipped, because _regeneratedEnergy is set
    /// against the player's main energy balance.
    /// </summary>
    public void OnEvent(PlayerDataEvents.EnergyRegenerated e)
    {
        if (UsesMainBoardEnergy(e.EventEntity))
            _regeneratedEnergy += e.Amount;
    }

    public void OnEvent(AnalyticsEvents.EnergyReceived e)
    {
        if (UsesMainBoardEnergy(e.BoardWeekEntity))
            AddAmount("energy", isGain: true, GetReadableReason(e.Reason), e.Amount);
    }

    public string CreateReport()
    {
        var text = new StringBuilder();
        AppendAmountsByPlayerLevel(text);
        AppendTotals(text);
        return text.ToString();
    }

    private void AppendAmountsByPlayerLevel(StringBuilder text)
    {
        foreach (int level in _amountsByPlayerLevelAndReason.Keys.Select(key => key.Level).Distinct().Order())
        foreach (string currency in Currencies)
        {
            var gains = DescribeAmounts(level, currency, isGain: true);
            var costs = DescribeAmounts(level, currency, isGain: false);
            // Level and currency pairs without amounts get no line. Gains are padded to align the
            // costs, and TrimEnd removes that padding when there are no costs.
            if (gains != "" || costs != "")
                text.Append($"{level, 5}  {currency, -6}  {gains, -80}  {costs}".TrimEnd()).Append('\n');
        }
    }

    private void AppendTotals(StringBuilder text)
    {
        foreach (string currency in Currencies)
        {
            // Energy might read "energy: 100 + 30 + 10 with time - 50 = 90". The last number is
            // the real balance, not the result of the sum, so a line that doesn't add up points to
            // an unreported change.
            int start = _startBalances[currency];
            int gains = GetTotalAmount(currency, isGain: true);
            int costs = GetTotalAmount(currency, isGain: false);
            string regained = currency == "energy" ? $" + {_regeneratedEnergy} with time" : "";
            text.Append($"{currency}: {start} + {gains}{regained} - {costs} = {GetBalance(_game, currency)}\n");
        }
    }

    /// <summary>
    /// Any name other than coins or gems reads the energy balance, so a further currency needs its
    /// own case here.
    /// </summary>
    private static int GetBalance(HeadlessGame game, string currency) =>
        currency switch
        {
            "coins" => game.User.Coin,
            "gems" => game.User.Gem,
            _ => game.User.Energy,
        };

    /// <summary>Matches the end of a reason, which the ledger ignores: the number of a task or a level, or the name of a product.</summary>
    [GeneratedRegex(@"(_\d+)+$|(?<=^purchase)_.*")]
    private static partial Regex ReasonDetailsRegex();

    /// <summary>Replaces the code of an item that gave the currency, such as "11_3", by the item's name.</summary>
    private static string GetReadableReason(string reason)
    {
        // Only two numbers joined by one underscore count as an item code: "11_3" is level 3 of
        // set 11, while "11_3_2" is not looked up.
        if (reason.Split('_') is [var set, var level] && int.TryParse(set, out int setId) && int.TryParse(level, out int itemLevel))
        {
            var item = CurrentGame.MainBoardData.GetItemData(new ItemInfo(setId, itemLevel));
            if (item != null)
                return $"\"{Localizer.Instance.GetItemName(item)}\"";
        }
        // Dropping the details lets similar reasons share one sum: "task_12_3" becomes "task". A
        // code without a matching item also ends up here, so "11_3" would become "11".
        return ReasonDetailsRegex().Replace(reason, "");
    }

    /// <summary>
    /// Reports with other names are ignored. The direction comes from the report's name, so the
    /// amount is expected to be positive for costs too.
    /// </summary>
    private void OnReportAdded(AnalyticsReportJournal.RecordedReport report)
    {
        switch (report.Name)
        {
            case "coin_get":
                AddReportedAmount("coins", isGain: true, report);
                break;
            case "coin_spend":
                AddReportedAmount("coins", isGain: false, report);
                break;
            case "gem_get":
                AddReportedAmount("gems", isGain: true, report);
                break;
            case "gem_spend":
                AddReportedAmount("gems", isGain: false, report);
                break;
        }
    }

    private void AddReportedAmount(string currency, bool isGain, AnalyticsReportJournal.RecordedReport report) =>
        AddAmount(currency, isGain, GetReadableReason($"{report["trigger"]}"), Convert.ToDouble(report["amount"]));

    private void AddAmount(string currency, bool isGain, string reason, double amount)
    {
        if (amount == 0)
            return;
        // Uses the level at this moment, so the same reason gets a separate sum at each player
        // level.
        var key = (_game.User.Level, currency, isGain);
        if (!_amountsByPlayerLevelAndReason.TryGetValue(key, out var amounts))
        {
            amounts = [];
            _amountsByPlayerLevelAndReason[key] = amounts;
        }
        amounts[reason] = amounts.GetValueOrDefault(reason) + amount;
    }

    /// <summary>
    /// Lists the largest amounts first, for example "+42: task 30, purchase 12.4". Returns an empty
    /// string if nothing was recorded, which the caller uses to leave out the line.
    /// </summary>
    private string DescribeAmounts(int playerLevel, string currency, bool isGain)
    {
        if (!_amountsByPlayerLevelAndReason.TryGetValue((playerLevel, currency, isGain), out var amounts))
            return "";
        var sign = isGain ? "+" : "-";
        var reasons = amounts.OrderByDescending(entry => entry.Value).Select(entry => $"{entry.Key} {entry.Value:0.#}");
        return $"{sign}{amounts.Values.Sum():0}: {string.Join(", ", reasons)}";
    }

    // The total is rounded, because the game splits the coins of a merged item between its sources.
    private int GetTotalAmount(string currency, bool isGain)
    {
        var amountsByReason = _amountsByPlayerLevelAndReason.Where(entry => entry.Key.Currency == currency && entry.Key.IsGain == isGain);
        // Rounds once, after adding up all levels and reasons. Parts of 3.4, 3.3 and 3.3 give 10,
        // whereas rounding each part first would give 9.
        return (int)Math.Round(amountsByReason.Sum(entry => entry.Value.Values.Sum()));
    }

    /// <summary>
    /// Subtracts everything known from the real change. With a start of 100, gains of 30, costs of
    /// 50 and 10 regenerated, a balance of 90 gives 0, and a balance of 95 gives 5 unreported.
    /// </summary>
    private int GetUnreportedAmount(string currency) =>
        GetBalance(_game, currency)
        - _startBalances[currency]
        - GetTotalAmount(currency, isGain: true)
        + GetTotalAmount(currency, isGain: false)
        - (currency == "energy" ? _regeneratedEnergy : 0);

    /// <summary>True on the main board, and in board weeks that have no energy of their own.</summary>
    private static bool UsesMainBoardEnergy(BoardWeekEntity? boardWeek) => boardWeek is not { UseDefaultEnergy: false };
}

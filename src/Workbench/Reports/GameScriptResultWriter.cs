using System.Text;
using System.Text.RegularExpressions;
using Newtonsoft.Json.Linq;

namespace Workbench;

/// <summary>
/// Runs a script and writes below each line the reports, the requests to online services and the saved changes that it caused. Balance
/// values are left out, because designers change them.
/// </summary>
public static partial class GameScriptResultWriter
{
    private const string Indent = "    ";

    // Reports whose values and number depend on the configured content, such as items and tasks.
    private static readonly HashSet<string> ContentDependentReportNames =
    [
        "board_items",
        "board_task_config",
        "daily_supply_shown",
        "device_info",
        "feature_value_enter",
        "hot_sales_shown",
        "installed_apps",
        "item_task_done",
        "item_task_shown",
        "item_unlocked",
        "pre_defined_attributes",
        "reward_spawn",
    ];

    [Command(
        "transcript FILE",
        "Replays the actions of a recorded transcript, and writes the new result below each of them.",
        "FILE  The transcript, such as tests/Analytics/day.txt"
    )]
    internal static int Run(CommandArguments arguments)
    {
        File.WriteAllText(
            arguments.PositionalArguments[0],
            RunScriptAndDescribeResults(File.ReadAllText(arguments.PositionalArguments[0]))
        );
        return 0;
    }

    /// <param name="scriptLines">The script lines, with or without the results of an earlier run.</param>
    public static string RunScriptAndDescribeResults(string scriptLines)
    {
        using var game = new HeadlessGame();
        var journal = game.StartAnalyticsReportJournal();
        var script = new GameScriptRunner(game, TextWriter.Null);
        var text = new StringBuilder();
        var saveDiff = new SaveDiff();
        CurrencyLedger? ledger = null;
        UserEntity? ledgerOwner = null;
        foreach (var line in scriptLines.Split('\n').Where(line => line != "" && !line.StartsWith(Indent)))
        {
            script.RunCommands(line);
            text.Append(line).Append('\n');
            List<string> results = [.. DescribeNewReports(game, journal)];
            var hasPlayerChanged = CurrentGame.Player?.User != ledgerOwner;
            if (hasPlayerChanged)
            {
                ledger = new(game);
                ledgerOwner = game.User;
            }
            results.AddRange(ledger?.UnreportedBalanceChanges ?? []);
            results.AddRange(DescribeNewServiceRequests(game));
            results.AddRange(saveDiff.GetChangesSinceLastCall());
            foreach (var result in results)
                text.Append(Indent).Append(result).Append('\n');
        }
        return text.ToString();
    }

    private static IEnumerable<string> DescribeNewReports(HeadlessGame game, AnalyticsReportJournal journal)
    {
        // If online services are simulated, only the reports that the attribution service received are listed.
        var newReports = journal
            .GetReportsSinceLastCall()
            .Where(report => game.OnlineServices == null || report.WasSentToAttributionService);
        return DescribeReports([.. newReports]);
    }

    /// <summary>Returns the new requests to online services, with the names of all JSON members that were sent.</summary>
    private static List<string> DescribeNewServiceRequests(HeadlessGame game)
    {
        if (game.OnlineServices == null)
            return [];
        var lines = game.OnlineServices.ReceivedRequests.ConvertAll(DescribeRequest);
        var reportNames = game
            .OnlineServices.ReceivedReports.Select(report => report.event_name)
            .Distinct()
            .Order(StringComparer.Ordinal)
            .ToList();
        if (reportNames.Count > 0)
            lines.Add($"arrived {string.Join(' ', reportNames)}");
        game.OnlineServices.ReceivedRequests.Clear();
        game.OnlineServices.ReceivedReports.Clear();
        return [.. lines.Distinct().Order(StringComparer.Ordinal)];
    }

    private static string DescribeRequest(HttpRequest request)
    {
        var path = NumberRegex().Replace(new Uri(request.Url).AbsolutePath, "#");
        var members =
            request.Body == null ? [] : JObject.Parse(request.Body).Properties().Where(member => HasNonDefaultValue(member.Value));
        return $"asked {request.Method} {path}{string.Concat(members.Select(member => $" {member.Name}"))}";
    }

    private static bool HasNonDefaultValue(JToken value) =>
        value is JContainer { HasValues: true } || $"{value}" is not ("" or "0" or "False" or "[]");

    /// <summary>Returns one line for each report in alphabetical order, with only the name if its values depend on the content.</summary>
    public static IEnumerable<string> DescribeReports(IReadOnlyList<AnalyticsReportJournal.RecordedReport> reports) =>
        reports
            .Where(report => !ContentDependentReportNames.Contains(report.Name))
            .Select(DescribeReport)
            .Concat(reports.Select(report => report.Name).Where(ContentDependentReportNames.Contains).Distinct())
            .Order(StringComparer.Ordinal);

    private static string DescribeReport(AnalyticsReportJournal.RecordedReport report)
    {
        var text = new StringBuilder(report.WasSentToAttributionService ? "(attribution) " : "");
        text.Append(NumberRegex().Replace(report.Name, "#"));
        foreach (var value in report.Values)
        {
            if (AnalyticsReportGroup.IsValueAboutPlayer(report.Name, value.ValueName) || TimingValueNamesRegex().IsMatch(value.ValueName))
                continue;
            var valueText = $"{value.GetText()}";
            if (!DependsOnlyOnPlayerActions(value.ValueName))
                valueText = RoundNumbersToMagnitude(value.ValueName, valueText);
            var isOneWord = valueText.Any(char.IsLetterOrDigit) && !valueText.Contains(' ') && !valueText.Contains('"');
            if (isOneWord)
                text.Append($" {value.ValueName}={valueText}");
        }
        return text.ToString();
    }

    /// <summary>Reduces numbers to their magnitude, except single digits, which count steps and attempts.</summary>
    private static string RoundNumbersToMagnitude(string key, string text)
    {
        return NumberRegex().Replace(text, number => RoundNumber(number.Value));

        string RoundNumber(string number)
        {
            var isSmallCount = number.Length == 1 && !ConfigDependentValueNamesRegex().IsMatch(key);
            if (number == "0" || isSmallCount)
                return number;
            var digits = number.Split('.', ',')[0];
            var isIdOrTimestamp = digits.Length >= 8;
            if (isIdOrTimestamp)
                return "#";
            return digits.TrimStart('0') == "" ? "0" : "1".PadRight(digits.Length, '0');
        }
    }

    /// <summary>True if the value depends only on the player's actions.</summary>
    private static bool DependsOnlyOnPlayerActions(string valueName) =>
        valueName.StartsWith("is_") || valueName.StartsWith("cnt_") || valueName.EndsWith("_result");

    [GeneratedRegex("duration$|^LOG_|^splash_time$")]
    private static partial Regex TimingValueNamesRegex();

    /// <summary>Names of values that depend on balance values such as prices.</summary>
    [GeneratedRegex("amount|item|price|gem|coin|energy|reward")]
    private static partial Regex ConfigDependentValueNamesRegex();

    /// <summary>Matches numbers, and the 32 hexadecimal digits of purchase IDs.</summary>
    [GeneratedRegex(@"[0-9a-f]{32}|\d+([.,]\d+)*")]
    private static partial Regex NumberRegex();
}

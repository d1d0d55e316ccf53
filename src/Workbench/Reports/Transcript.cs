using System.Text;
using System.Text.RegularExpressions;
using Newtonsoft.Json.Linq;

namespace Workbench;

/// <summary>
/// A script with what came of each line, indented below it: the reports, what was asked of the makers' services, and what has changed on the disk. What a
/// designer may change is left out: amounts, prices and whatever else is a number. It tells which deed is reported, how often and for what reason,
/// that no coin, gem or energy comes or goes without a report, and that the deed is on the disk.
/// </summary>
public static partial class Transcript
{
    private const string Indent = "    ";

    // The designers decide what these say, and how many come.
    private static readonly HashSet<string> ContentDependentReports =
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

    [Command("transcript FILE", "Plays the lines of such a file again, and writes below each what now becomes of it.")]
    internal static int Run(CommandArguments arguments)
    {
        File.WriteAllText(arguments.PositionalWords[0], PlayAndDescribe(File.ReadAllText(arguments.PositionalWords[0])));
        return 0;
    }

    /// <param name="transcript">The lines to play, with or without what they reported before.</param>
    public static string PlayAndDescribe(string transcript)
    {
        using var game = new HeadlessGame();
        var journal = game.StartReportJournal();
        var script = new GameScript(game, TextWriter.Null);
        var text = new StringBuilder();
        var saved = new SaveDiff();
        UserEntity? player = null;
        CurrencyLedger? books = null;
        foreach (var line in transcript.Split('\n').Where(line => line != "" && !line.StartsWith(Indent)))
        {
            script.Play(line);
            text.Append(line).Append('\n');
            // Of what a service for events takes, it is enough to see that it arrives.
            var told = DescribeReports([.. journal.TakeNewEntries().Where(report => game.Services == null || report.WasSentToAttribution)]);
            // Whoever starts anew begins new books.
            if (CurrentGame.Player?.User == player)
                told = told.Concat(books?.UnreportedChanges ?? []);
            else
                (player, books) = (game.User, new(game));
            foreach (var report in told.Concat(TakeServiceRequests(game)).Concat(saved.TakeChanges()))
                text.Append(Indent).Append(report).Append('\n');
        }
        return text.ToString();
    }

    /// <summary>What was asked of the makers' services, with the names of all that they were told.</summary>
    private static List<string> TakeServiceRequests(HeadlessGame game)
    {
        var requests = (game.Services?.ReceivedRequests ?? []).ConvertAll(request =>
            $"asked {request.Method} {Path(request.Url)}{Told(request.Body)}"
        );
        var arrived = (game.Services?.ReceivedReports ?? [])
            .Select(report => report.event_name)
            .Distinct()
            .Order(StringComparer.Ordinal)
            .ToList();
        if (arrived.Count > 0)
            requests.Add($"arrived {string.Join(' ', arrived)}");
        game.Services?.ReceivedRequests.Clear();
        game.Services?.ReceivedReports.Clear();
        return [.. requests.Distinct().Order(StringComparer.Ordinal)];

        static string Path(string url) => NumberRegex().Replace(new Uri(url).AbsolutePath, "#");

        static string Told(string? body) =>
            body is null
                ? ""
                : string.Concat(
                    JObject
                        .Parse(body)
                        .Properties()
                        .Where(part =>
                            part.Value is JContainer { HasValues: true } || $"{part.Value}" is not ("" or "0" or "False" or "[]")
                        )
                        .Select(part => $" {part.Name}")
                );
    }

    /// <summary>In alphabetical order; of what the designers decide only the names.</summary>
    public static IEnumerable<string> DescribeReports(IReadOnlyList<ReportJournal.Entry> reports) =>
        reports
            .Where(report => !ContentDependentReports.Contains(report.Name))
            .Select(DescribeReport)
            .Concat(reports.Select(report => report.Name).Where(ContentDependentReports.Contains).Distinct())
            .Order(StringComparer.Ordinal);

    private static string DescribeReport(ReportJournal.Entry report) =>
        string.Concat(
            report
                .Values.Where(value => !ReportTable.IsPlayerValue(report.Name, value.Key))
                .Where(value => !TimingValuesRegex().IsMatch(value.Key))
                .Select(value => (value.Key, Text: $"{value.GetText()}"))
                .Select(value => (value.Key, Text: IsPlayerActionValue(value.Key) ? value.Text : RoundNumbers(value.Key, value.Text)))
                .Where(value => value.Text.Any(char.IsLetterOrDigit) && !value.Text.Contains(' ') && !value.Text.Contains('"'))
                .Select(value => $" {value.Key}={value.Text}")
                .Prepend((report.WasSentToAttribution ? "(attribution) " : "") + NumberRegex().Replace(report.Name, "#"))
        );

    /// <summary>Small ones count steps and tries; of others only the size is told. How long something took is up to the machine.</summary>
    private static string RoundNumbers(string key, string text) =>
        NumberRegex()
            .Replace(text, number => number.Value == "0" || (number.Length == 1 && !BalanceValuesRegex().IsMatch(key)) ? number.Value
                : number.Value.Split('.', ',')[0] is { Length: < 8 } digits
                    ? (digits.TrimStart('0') == "" ? "0" : "1".PadRight(digits.Length, '0'))
                : "#");

    /// <summary>It follows from what was done, and from nothing else.</summary>
    private static bool IsPlayerActionValue(string value) =>
        value.StartsWith("is_") || value.StartsWith("cnt_") || value.EndsWith("_result");

    [GeneratedRegex("duration$|^LOG_|^splash_time$")]
    private static partial Regex TimingValuesRegex();

    /// <summary>The designers decide how much there is of these.</summary>
    [GeneratedRegex("amount|item|price|gem|coin|energy|reward")]
    private static partial Regex BalanceValuesRegex();

    /// <summary>Also the ones that a store gives its orders.</summary>
    [GeneratedRegex(@"[0-9a-f]{32}|\d+([.,]\d+)*")]
    private static partial Regex NumberRegex();
}

/*
 * Writes one line for each analytics report to the console, sorted by ordinal comparison so that
 * the order is the same in each culture.
 */
namespace Workbench;

public static class AnalyticsReportList
{
    [Command("reports", "Lists all analytics reports of the game, with the names and types of their values.")]
    internal static int Run(CommandArguments arguments)
    {
        Console.Write(DescribeAllReports());
        return 0;
    }

    public static string DescribeAllReports() =>
        string.Concat(AnalyticsReportGroup.AllReports.Select(report => $"{report}\n").Order(StringComparer.Ordinal));
}

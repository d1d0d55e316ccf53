/*
 * Prints the report table as text, one report per line, in an ordinal order that does not depend
 * on the order of the table.
 */
namespace Workbench;

public static class ReportList
{
    [Command("reports", "Lists what the game reports of its play, with the values and their kinds in order.")]
    internal static int Run(CommandArguments arguments)
    {
        Console.Write(DescribeAllReports());
        return 0;
    }

    public static string DescribeAllReports() =>
        string.Concat(ReportTable.AllReports.Select(report => $"{report}\n").Order(StringComparer.Ordinal));
}

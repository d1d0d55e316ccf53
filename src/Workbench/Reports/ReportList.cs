namespace Workbench;

public static class ReportList
{
    [Command("reports", "Lists what the game reports of its play, with the values and their kinds in order.")]
    internal static int Run(Arguments arguments)
    {
        Console.Write(Write());
        return 0;
    }

    public static string Write() => string.Concat(ReportTable.All.Select(report => $"{report}\n").Order(StringComparer.Ordinal));
}

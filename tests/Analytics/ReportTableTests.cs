namespace Tests.AnalyticsTests;

public class ReportTableTests
{
    /// <summary>Whoever reads the reports relies on names, kinds and order. After a change that is meant: <c>./dev reports</c>.</summary>
    [Fact]
    public void TheReportsAreThoseThatTheirReadersKnow() =>
        Assert.Equal(
            File.ReadAllLines(Path.Combine(AppContext.BaseDirectory, "Analytics", "reports.txt")),
            ReportList.Write().Split('\n')[..^1]
        );
}

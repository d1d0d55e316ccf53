namespace Tests.AnalyticsTests;

public class ReportTableTests
{
    /// <summary>Whoever reads the reports relies on names, kinds and order; a new report disturbs nobody. After a change that is meant: <c>./dev reports</c>.</summary>
    [Fact]
    public void TheReportsAreThoseThatTheirReadersKnow() =>
        Assert.Empty(
            File.ReadAllLines(Path.Combine(AppContext.BaseDirectory, "Analytics", "reports.txt")).Except(ReportList.Write().Split('\n'))
        );

    /// <summary>What became of each line of a play. After a change that is meant: <c>./dev transcript tests/Analytics/day.txt</c>.</summary>
    [Theory]
    [InlineData("day")]
    [InlineData("online")]
    public void EachDeedIsReportedAndOnTheDiskAsItWas(string play)
    {
        var day = File.ReadAllText(Path.Combine(AppContext.BaseDirectory, "Analytics", $"{play}.txt"));
        Assert.Equal(day.Split('\n'), Transcript.Write(day).Split('\n'));
    }
}

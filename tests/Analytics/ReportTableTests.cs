using Tests.DiariesTests;

namespace Tests.AnalyticsTests;

public class ReportTableTests
{
    // The machine has measured them, or designers have set them.
    private static readonly string[] s_ofOthers =
    [
        "app_pause",
        "device_info",
        "installed_apps",
        "special_task_done",
        "time_limited_task_done",
        "time_limited_task_shown",
    ];

    /// <summary>Whoever reads the reports relies on names, kinds and order; a new report disturbs nobody. After a change that is meant: <c>./dev reports</c>.</summary>
    [Fact]
    public void TheReportsAreThoseThatTheirReadersKnow() =>
        Assert.Empty(
            File.ReadAllLines(Path.Combine(AppContext.BaseDirectory, "Analytics", "reports.txt"))
                .Except(ReportList.DescribeAllReports().Split('\n'))
        );

    /// <summary>What became of each line of a play. After a change that is meant: <c>./dev transcript tests/Analytics/day.txt</c>.</summary>
    [Theory]
    [InlineData("day")]
    [InlineData("online")]
    public void EachDeedIsReportedAndOnTheDiskAsItWas(string play)
    {
        var day = File.ReadAllText(Path.Combine(AppContext.BaseDirectory, "Analytics", $"{play}.txt"));
        Assert.Equal(day.Split('\n'), Transcript.PlayAndDescribe(day).Split('\n'));
    }

    /// <summary>Each report hears of something whose parts can be told from each other, and then of the same with nothing in it.</summary>
    [Fact]
    public void EachReportTellsWhatItWasGiven()
    {
        using var game = new HeadlessGame();
        var journal = game.StartReportJournal();
        game.ReturnAt(9);
        game.RunFor(2);
        game.CallCheat("ClearBoard", "Spawners=true");
        game.PutItem("11_3", 2, 4);
        // More than a row of the report holds.
        for (var level = 1; level <= 9; level++)
            game.Master.BoardEntity.Inventory.AddToInventory(ItemEntityFactory.Create(new(12, level), "DP"));
        game.Master.BoardEntity.BoardTask.ActiveTasks.Clear();
        journal.TakeNewEntries();
        foreach (var isFull in (bool[])[true, false])
        {
            foreach (var report in ReportTable.AllReports.Where(report => !s_ofOthers.Contains(report.Name)))
            {
                var told = new Sample(isFull).Of(report.GetType().GetGenericArguments()[0]);
                report.GetType().GetMethod(nameof(IEventReceiver<>.OnEvent))!.Invoke(report, [told]);
            }
            game.RunFor(3);
        }
        var reports = journal.TakeNewEntries().Select(report => report.ToShortString()).Distinct();
        Diary.Compare("reports", string.Join('\n', reports.Order(StringComparer.Ordinal)));
    }
}

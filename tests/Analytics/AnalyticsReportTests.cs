using Tests.DiariesTests;
using static Tests.ItemCodes;

namespace Tests.AnalyticsTests;

public class AnalyticsReportTests
{
    // Reports whose values depend on the computer or on balance values.
    private static readonly string[] s_namesOfReportsWithVaryingValues =
    [
        "app_pause",
        "device_info",
        "installed_apps",
        "special_task_done",
        "time_limited_task_done",
        "time_limited_task_shown",
    ];

    /// <summary>The services that receive the reports depend on their fields. After an intended change, run <c>./dev reports</c>.</summary>
    [Fact]
    public void NoRecordedReportHasChangedItsNameOrFields() =>
        Assert.Empty(
            File.ReadAllLines(Path.Combine(AppContext.BaseDirectory, "Analytics", "reports.txt"))
                .Except(AnalyticsReportList.DescribeAllReports().Split('\n'))
        );

    /// <summary>
    /// Below each step, the scripts list the reports and saved changes that it caused. After an intended change, run <c>./dev transcript
    /// tests/Analytics/day.txt</c>.
    /// </summary>
    [Theory]
    [InlineData("day")]
    [InlineData("online")]
    public void TheReportsAndSavesOfAScriptMatchItsTranscript(string scriptName)
    {
        var transcript = File.ReadAllText(Path.Combine(AppContext.BaseDirectory, "Analytics", $"{scriptName}.txt"));
        Assert.Equal(transcript.Split('\n'), GameScriptResultWriter.RunScriptAndDescribeResults(transcript).Split('\n'));
    }

    /// <summary>Each report is created from an event with different values, and then from an empty one.</summary>
    [Fact]
    public void EachReportContainsTheValuesOfItsEvent()
    {
        using var game = new HeadlessGame();
        var journal = game.StartAnalyticsReportJournal();
        game.StartAtLevel(9);
        game.RunFor(2);
        PrepareBoardAndInventoryForTheirReports();
        journal.GetReportsSinceLastCall();

        SendSampleEventToEachReport(isFull: true);
        SendSampleEventToEachReport(isFull: false);
        var reports = journal.GetReportsSinceLastCall().Select(report => report.ToShortString()).Distinct();
        SnapshotRecorder.CompareWithRecordedSnapshot("reports", string.Join('\n', reports.Order(StringComparer.Ordinal)));

        void PrepareBoardAndInventoryForTheirReports()
        {
            game.CallCheat("ClearBoard", "Spawners=true");
            game.PutItem(MakeupLevel3, 2, 4);
            const int MoreItemsThanTheReportHasFields = 9;
            for (var level = 1; level <= MoreItemsThanTheReportHasFields; level++)
                game.GameRoot.PlayerSave.Inventory.AddToInventory(ItemEntityFactory.Create(new(HairSetId, level), "DP"));
            game.GameRoot.PlayerSave.BoardTask.ActiveTasks.Clear();
        }

        void SendSampleEventToEachReport(bool isFull)
        {
            foreach (
                var report in AnalyticsReportGroup.AllReports.Where(report => !s_namesOfReportsWithVaryingValues.Contains(report.Name))
            )
            {
                var sampleEvent = new SampleObjectFactory(isFull).Create(report.GetType().GetGenericArguments()[0]);
                report.GetType().GetMethod(nameof(IEventReceiver<>.OnEvent))!.Invoke(report, [sampleEvent]);
            }
            game.RunFor(3);
        }
    }
}

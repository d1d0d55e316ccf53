namespace Tests.AnalyticsTests;

/// <summary>Values that are calculated for a report.</summary>
public sealed class ReportValueTests : IDisposable
{
    private readonly HeadlessGame _game = new();

    public ReportValueTests() => _game.Start();

    private BoardEntity Player => _game.Master.BoardEntity;

    public void Dispose() => _game.Dispose();

    /// <summary>The codes "12_1" to "12_4" are levels of one item chain, and two items merge to one of the next level.</summary>
    /// <param name="tasks">The goals of each task. Tasks are separated by ";", and goals by "+". "S" marks a special task.</param>
    /// <param name="items">The items on the board. "~" marks an item in jelly, and "+" one in the inventory.</param>
    /// <param name="ratio">The progress of all tasks together.</param>
    [Theory]
    [InlineData("", "12_3", 0, ",,,,,,,,", ",,,,,,,,")]
    [InlineData("12_3", "12_2 12_2", 1, "1,,,,,,,,", "1.000,,,,,,,,")]
    [InlineData("12_3", "12_2 ~12_2", 0.5, "1,,,,,,,,", "0.500,,,,,,,,")]
    [InlineData("12_3", "12_2 +12_2", 1, "1,,,,,,,,", "1.000,,,,,,,,")]
    [InlineData("12_3", "12_4", 0, "1,,,,,,,,", "0.000,,,,,,,,")]
    [InlineData("12_2;12_2", "12_2", 0.5, "1,2,,,,,,,", "1.000,1.000,,,,,,,")]
    [InlineData("12_3+12_1", "12_1 12_2", 0.6, "1,,,,,,,,", "0.600,,,,,,,,")]
    [InlineData("12_1+12_1", "12_1 12_1", 1, "1,,,,,,,,", "1.000,,,,,,,,")]
    [InlineData("S12_1;12_1", "12_1", 0.5, "2,,,,,,,1,", "1.000,,,,,,,1.000,")]
    [InlineData("12_1;12_1;12_1;12_1;12_1;12_1;12_1", "", 0, "1,2,3,4,5,6,,,", "0.000,0.000,0.000,0.000,0.000,0.000,,,")]
    public void TheProgressOfTheOpenTasksIsCalculatedFromTheItemsOnTheBoard(
        string tasks,
        string items,
        float ratio,
        string numbers,
        string progresses
    )
    {
        Player.BoardTask.ActiveTasks =
        [
            .. tasks.Split(';', StringSplitOptions.RemoveEmptyEntries).Select((task, index) => CreateTask(task, index + 1)),
        ];
        Player.Positions.ForEach(position => position.Item = null);
        foreach (var (index, item) in items.Split(' ', StringSplitOptions.RemoveEmptyEntries).Index())
        {
            var kind = ItemKeyParser.ParseItemInfo(item.TrimStart('~', '+'));
            var entity = new ItemEntity
            {
                SetID = kind.SetID,
                Level = kind.Level,
                IsJelly = item[0] == '~',
            };
            if (item[0] == '+')
                Player.Inventory.InventoryItems.Add(entity);
            else
                Player.Positions[index].Item = entity;
        }
        var progress = ActiveTaskProgress.Calculate(Player);
        Assert.Equal(ratio, progress.Ratio);
        Assert.Equal(numbers, progress.TaskNumbers);
        Assert.Equal(progresses, progress.TaskProgresses);
    }

    [Fact]
    public void AnItemThatATaskWantsCountsMoreThanAnItemOfTheSameSet()
    {
        var tasks = new[] { CreateTask("12_1", 1), CreateTask("12_4", 2) };
        Assert.Equal("active_task_item_match", ShopReports.GetTaskMatch(new(12, 4), tasks));
        Assert.Equal("active_task_item_set_match", ShopReports.GetTaskMatch(new(12, 2), tasks));
        Assert.Equal("no_match", ShopReports.GetTaskMatch(new(11, 1), tasks));
    }

    [Theory]
    [InlineData("?env=qa&qr_tester_media=qr_tester_rew", "qa", "qr_tester_rew")]
    [InlineData("?env=dev&env=prod", "prod", "")]
    [InlineData("?env=dev&env=staging", "", "")]
    [InlineData("?ENV=dev", "", "")]
    [InlineData("?a=1?env=dev", "", "")]
    [InlineData("?env&qr_tester_media=x", "", "")]
    public void TheLastValueOfAParameterInALinkCounts(string query, string environment, string source)
    {
        Settings.Overrides["LaunchAddress"] = "ribbonroom://open" + query;
        var link = new DeeplinkController();
        link.Initialize();
        Assert.Equal((environment, source), (link.EnvironmentName, link.TesterMediaSource));
    }

    [Fact]
    public void ATransactionIdIsReportedInPartsOf100Characters()
    {
        string id = new('x', 250);
        Assert.Equal([100, 100, 50], Enumerable.Range(0, 3).Select(part => PurchaseReports.GetTransactionIdPart(id, part).Length));
        Assert.Equal("", PurchaseReports.GetTransactionIdPart("", 0));
    }

    [Fact]
    public void TheSpentEnergyIsReportedForEachMultiplier() =>
        Assert.Equal(
            """{"x1":"35","x2":"8","x4":"0","x8":"0","x16":"0"}""",
            SystemReports.BuildEnergySpendsJson(new() { [1] = 35, [2] = 8 })
        );

    private static BoardTaskItem CreateTask(string goals, int number) =>
        new(
            number,
            preCondition: false,
            0,
            [
                .. goals
                    .TrimStart('S')
                    .Split('+')
                    .Select(ItemKeyParser.ParseItemInfo)
                    .Select(kind => new BoardTaskGoal(kind.SetID, kind.Level, 1)),
            ],
            0,
            0,
            0
        )
        {
            BoardTaskType = goals[0] == 'S' ? BoardTaskType.Special : BoardTaskType.Default,
        };
}

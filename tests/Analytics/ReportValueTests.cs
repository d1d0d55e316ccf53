/*
 * Checks the calculations behind single report values: the progress of tasks, the match of shop
 * items with tasks, link parameters, parts of transaction IDs and spent energy. The progress tests
 * set the active tasks, lay out the board with ReplaceBoardItems and compare the total and both
 * texts in AssertTaskProgress. An item is weighed by how many items of level 1 it is worth,
 * doubling with each level, and progress is the weight at hand divided by the weight wanted. The
 * other tests call the calculating code directly.
 */
using static Tests.ItemCodes;

namespace Tests.AnalyticsTests;

/// <summary>Values that are calculated for a report.</summary>
public sealed class ReportValueTests : IDisposable
{
    private readonly HeadlessGame _game = new();

    /// <summary>
    /// xUnit creates a new instance for each test case, so each one has a freshly started game.
    /// </summary>
    public ReportValueTests() => _game.Start();

    private BoardEntity Player => _game.Master.BoardEntity;

    public void Dispose() => _game.Dispose();

    [Fact]
    public void WithoutTasksThereIsNoProgress()
    {
        Player.BoardTask.ActiveTasks = [];
        ReplaceBoardItems(Hair3);
        // Eight commas separate nine empty places. The total is 0 although there is nothing to
        // divide by.
        AssertTaskProgress(0, numbers: ",,,,,,,,", progresses: ",,,,,,,,");
    }

    [Fact]
    public void ItemsThatMergeToTheWantedOneCompleteATask()
    {
        Player.BoardTask.ActiveTasks = [CreateTask(Hair3, 1)];
        ReplaceBoardItems(Hair2, Hair2);
        // Two Hair2 are worth 2 + 2 = 4, just what one Hair3 needs, so the task counts as complete
        // before the merge.
        AssertTaskProgress(1, numbers: "1,,,,,,,,", progresses: "1.000,,,,,,,,");
    }

    [Fact]
    public void AnItemInJellyDoesNotCountForATask()
    {
        Player.BoardTask.ActiveTasks = [CreateTask(Hair3, 1)];
        ReplaceBoardItems(Hair2, Hair2);
        // Must follow ReplaceBoardItems, which puts the item there. Only the other Hair2 counts,
        // so the progress is 2 of 4.
        Player.Positions[0].Item!.IsJelly = true;
        AssertTaskProgress(0.5f, numbers: "1,,,,,,,,", progresses: "0.500,,,,,,,,");
    }

    [Fact]
    public void AnItemInTheInventoryCountsForATask()
    {
        Player.BoardTask.ActiveTasks = [CreateTask(Hair3, 1)];
        ReplaceBoardItems(Hair2);
        Player.Inventory.InventoryItems.Add(CreateItem(Hair2));
        // One Hair2 on the board and one in the inventory give 2 + 2 of 4.
        AssertTaskProgress(1, numbers: "1,,,,,,,,", progresses: "1.000,,,,,,,,");
    }

    [Fact]
    public void AnItemAboveTheWantedLevelDoesNotCountForATask()
    {
        Player.BoardTask.ActiveTasks = [CreateTask(Hair3, 1)];
        ReplaceBoardItems(Hair4);
        // A Hair4 cannot be merged into a Hair3, so it adds nothing, however much it is worth.
        AssertTaskProgress(0, numbers: "1,,,,,,,,", progresses: "0.000,,,,,,,,");
    }

    [Fact]
    public void AnItemThatTwoTasksWantCountsForEachOfThemButOnceInTheTotal()
    {
        Player.BoardTask.ActiveTasks = [CreateTask(Hair2, 1), CreateTask(Hair2, 2)];
        ReplaceBoardItems(Hair2);
        // For each task alone the Hair2 is enough, 2 of 2. Together they want 4, and the one item
        // counts once, so the total is 2 of 4.
        AssertTaskProgress(0.5f, numbers: "1,2,,,,,,,", progresses: "1.000,1.000,,,,,,,");
    }

    [Fact]
    public void AnItemOfAHigherLevelCountsMoreThanOneOfALowerLevel()
    {
        // A Hair3 is worth four Hair1, and a Hair2 is worth two.
        Player.BoardTask.ActiveTasks = [CreateTask($"{Hair3}+{Hair1}", 1)];
        ReplaceBoardItems(Hair1, Hair2);
        // The items at hand are worth 1 + 2 = 3 of the wanted 4 + 1 = 5, which gives 0.6.
        AssertTaskProgress((1 + 2) / (4 + 1f), numbers: "1,,,,,,,,", progresses: "0.600,,,,,,,,");
    }

    [Fact]
    public void ATaskThatWantsTheSameItemTwiceNeedsTwoItems()
    {
        Player.BoardTask.ActiveTasks = [CreateTask($"{Hair1}+{Hair1}", 1)];
        ReplaceBoardItems(Hair1, Hair1);
        // The goals want 1 + 1 = 2, and both items are needed to reach it.
        AssertTaskProgress(1, numbers: "1,,,,,,,,", progresses: "1.000,,,,,,,,");
    }

    [Fact]
    public void ASpecialTaskIsReportedInTheEighthPlace()
    {
        var specialTask = CreateTask(Hair1, 1);
        specialTask.BoardTaskType = BoardTaskType.Special;
        // The special task comes first in the list but must not take the first place, which goes
        // to the ordinary task with number 2. Both want the single Hair1, so the total is 1 of 2.
        Player.BoardTask.ActiveTasks = [specialTask, CreateTask(Hair1, 2)];
        ReplaceBoardItems(Hair1);
        AssertTaskProgress(0.5f, numbers: "2,,,,,,,1,", progresses: "1.000,,,,,,,1.000,");
    }

    [Fact]
    public void OnlySixOrdinaryTasksAreReported()
    {
        Player.BoardTask.ActiveTasks = [.. Enumerable.Range(1, 7).Select(number => CreateTask(Hair1, number))];
        ReplaceBoardItems();
        // The seventh task is left out and does not move on into the seventh place, which belongs
        // to another kind of task.
        AssertTaskProgress(0, numbers: "1,2,3,4,5,6,,,", progresses: "0.000,0.000,0.000,0.000,0.000,0.000,,,");
    }

    /// <summary>Leaves only these items on the board.</summary>
    private void ReplaceBoardItems(params string[] items)
    {
        // The board of a new game is full, and items left on it could count for the tasks. The
        // inventory is not touched.
        Player.Positions.ForEach(position => position.Item = null);
        foreach (var (index, item) in items.Index())
            Player.Positions[index].Item = CreateItem(item);
    }

    /// <summary>
    /// Turns a code such as "12_4" into an item with set 12 and level 4. Everything else keeps its
    /// default, so the item is not in jelly.
    /// </summary>
    private static ItemEntity CreateItem(string code)
    {
        var item = ItemKeyParser.ParseItemInfo(code);
        return new() { SetID = item.SetID, Level = item.Level };
    }

    /// <summary>Both texts have nine places: six for ordinary tasks, and one for each other kind.</summary>
    /// <param name="total">The progress of all tasks together.</param>
    private void AssertTaskProgress(float total, string numbers, string progresses)
    {
        var progress = ActiveTaskProgress.Calculate(Player);
        Assert.Equal(total, progress.TotalProgress);
        Assert.Equal(numbers, progress.TaskNumbersText);
        Assert.Equal(progresses, progress.TaskProgressText);
    }

    [Fact]
    public void ShopReportsDistinguishItemsThatATaskWantsFromOthersOfTheSameSet()
    {
        var tasks = new[] { CreateTask("12_1", 1), CreateTask("12_4", 2) };
        // The item 12_4 shares its set with the first task and equals the goal of the second; the
        // exact match must win. The item 12_2 shares only the set, and 11_1 nothing.
        Assert.Equal("active_task_item_match", ShopReports.GetItemMatchWithTasks(new(12, 4), tasks));
        Assert.Equal("active_task_item_set_match", ShopReports.GetItemMatchWithTasks(new(12, 2), tasks));
        Assert.Equal("no_match", ShopReports.GetItemMatchWithTasks(new(11, 1), tasks));
    }

    /// <summary>
    /// The last value is chosen before it is checked: dev followed by staging gives no environment
    /// instead of falling back to dev. Names depend on case, so ENV is ignored. A second question
    /// mark belongs to the value of a, so no env is found there. A name without a value gives an
    /// empty text, and the source x is not accepted.
    /// </summary>
    [Theory]
    [InlineData("?env=qa&qr_tester_media=qr_tester_rew", "qa", "qr_tester_rew")]
    [InlineData("?env=dev&env=prod", "prod", "")]
    [InlineData("?env=dev&env=staging", "", "")]
    [InlineData("?ENV=dev", "", "")]
    [InlineData("?a=1?env=dev", "", "")]
    [InlineData("?env&qr_tester_media=x", "", "")]
    public void IfALinkRepeatsAParameterItsLastValueIsUsed(string query, string environment, string source)
    {
        // The address has to be overridden before Initialize, which takes the parameters from it.
        Settings.OverriddenValues["LaunchAddress"] = "ribbonroom://open" + query;
        var link = new DeeplinkController();
        link.Initialize();
        Assert.Equal((environment, source), (link.EnvironmentName, link.TesterMediaSource));
    }

    [Fact]
    public void ATransactionIdIsReportedInPartsOf100Characters()
    {
        // Parts are counted from 0, and the last one holds the rest: 250 characters give 100, 100
        // and 50. An empty ID gives an empty part, not an exception.
        string id = new('x', 250);
        Assert.Equal([100, 100, 50], Enumerable.Range(0, 3).Select(part => PurchaseReports.GetTransactionIdPart(id, part).Length));
        Assert.Equal("", PurchaseReports.GetTransactionIdPart("", 0));
    }

    /// <summary>
    /// Multipliers without an entry still appear, with "0", so the text has the same five keys in
    /// the same order whatever was spent. The amounts are written as strings.
    /// </summary>
    [Fact]
    public void TheSpentEnergyIsReportedForEachMultiplier() =>
        Assert.Equal(
            """{"x1":"35","x2":"8","x4":"0","x8":"0","x16":"0"}""",
            SystemReports.BuildSpentEnergyJson(new() { [1] = 35, [2] = 8 })
        );

    /// <summary>
    /// Goals are joined with "+", and each becomes a goal for one item: the same code twice gives
    /// two goals, not one with an amount of 2. The number is what the progress text shows for the
    /// task. The kind starts as Default and can be changed afterwards, as the test of the special
    /// task does.
    /// </summary>
    private static BoardTaskItem CreateTask(string goals, int number) =>
        new(
            number,
            preCondition: false,
            0,
            [.. goals.Split('+').Select(ItemKeyParser.ParseItemInfo).Select(kind => new BoardTaskGoal(kind.SetID, kind.Level, 1))],
            0,
            0,
            0
        )
        {
            BoardTaskType = BoardTaskType.Default,
        };
}

/*
 * Checks values that are calculated for reports: the progress of the active tasks, how a bought
 * item matches tasks, deeplink parameters, parts of a transaction ID and the energy spent. The
 * progress tests set the player's tasks first, then fill the board with ReplaceBoardItems, and let
 * AssertTaskProgress compare the total and the two comma-separated texts. The other tests call the
 * calculation directly and do not change the player.
 */
using static Tests.ItemCodes;

namespace Tests.AnalyticsTests;

public sealed class CalculatedReportValueTests : IDisposable
{
    private readonly HeadlessGame _game = new();

    public CalculatedReportValueTests() => _game.Start();

    private PlayerSave Player => _game.GameRoot.PlayerSave;

    public void Dispose() => _game.Dispose();

    [Fact]
    public void TheReportedTaskProgressIsZeroWithoutTasks()
    {
        // Without tasks there is nothing to divide by, and the total must still be 0 even though
        // an item lies on the board.
        Player.BoardTask.ActiveTasks = [];
        ReplaceBoardItems(HairLevel3);
        AssertTaskProgress(total: 0, progressByTaskNumber: []);
    }

    [Fact]
    public void ItemsThatCanMergeIntoTheWantedItemCountAsACompletedTask()
    {
        Player.BoardTask.ActiveTasks = [CreateTask(HairLevel3, taskNumber: 1)];
        // No merge takes place. Each Hair2 is worth half of a Hair3, so the pair counts as 2 + 2
        // of the 4 that are needed.
        ReplaceBoardItems(HairLevel2, HairLevel2);
        AssertTaskProgress(total: 1, progressByTaskNumber: new() { [1] = 1 });
    }

    [Fact]
    public void AnItemInJellyDoesNotCountForATask()
    {
        Player.BoardTask.ActiveTasks = [CreateTask(HairLevel3, taskNumber: 1)];
        ReplaceBoardItems(HairLevel2, HairLevel2);
        // The board is filled from position 0, so this is the first Hair2. The jelly has to be set
        // after the filling, which creates new items.
        Player.Positions[0].Item!.IsJelly = true;
        // A Hair3 is merged from two Hair2, but one of them is in jelly.
        AssertTaskProgress(total: 0.5f, progressByTaskNumber: new() { [1] = 0.5f });
    }

    [Fact]
    public void AnItemInTheInventoryCountsForATask()
    {
        Player.BoardTask.ActiveTasks = [CreateTask(HairLevel3, taskNumber: 1)];
        ReplaceBoardItems(HairLevel2);
        // The board and the inventory each supply half of the Hair3, so the task is complete only
        // if both are added up.
        Player.Inventory.InventoryItems.Add(CreateItem(HairLevel2));
        AssertTaskProgress(total: 1, progressByTaskNumber: new() { [1] = 1 });
    }

    [Fact]
    public void AnItemAboveTheWantedLevelDoesNotCountForATask()
    {
        Player.BoardTask.ActiveTasks = [CreateTask(HairLevel3, taskNumber: 1)];
        // A higher item cannot be split into lower ones, so the Hair4 gives no partial progress
        // either.
        ReplaceBoardItems(HairLevel4);
        AssertTaskProgress(total: 0, progressByTaskNumber: new() { [1] = 0 });
    }

    [Fact]
    public void AnItemWantedByTwoTasksCountsForBothButOnlyOnceInTheTotal()
    {
        Player.BoardTask.ActiveTasks = [CreateTask(HairLevel2, taskNumber: 1), CreateTask(HairLevel2, taskNumber: 2)];
        ReplaceBoardItems(HairLevel2);
        // Together, the tasks need two items, and the board has one.
        AssertTaskProgress(total: 0.5f, progressByTaskNumber: new() { [1] = 1, [2] = 1 });
    }

    [Fact]
    public void AnItemOfAHigherLevelCountsMoreThanOneOfALowerLevel()
    {
        // A Hair3 is worth four Hair1, and a Hair2 is worth two.
        Player.BoardTask.ActiveTasks = [CreateTask($"{HairLevel3}+{HairLevel1}", taskNumber: 1)];
        // The Hair1 fulfils its own goal, and the Hair2 is half of the Hair3. That makes 3 of 5,
        // or 0.6.
        ReplaceBoardItems(HairLevel1, HairLevel2);
        // The "f" makes this a division of floats. With integers, 3 / 5 would be 0.
        const float Progress = (1 + 2) / (4 + 1f);
        AssertTaskProgress(total: Progress, progressByTaskNumber: new() { [1] = Progress });
    }

    [Fact]
    public void ATaskThatWantsTheSameItemTwiceNeedsTwoItems()
    {
        Player.BoardTask.ActiveTasks = [CreateTask($"{HairLevel1}+{HairLevel1}", taskNumber: 1)];
        ReplaceBoardItems(HairLevel1, HairLevel1);
        AssertTaskProgress(total: 1, progressByTaskNumber: new() { [1] = 1 });
    }

    [Fact]
    public void ASpecialTaskIsReportedSeparatelyFromOrdinaryTasks()
    {
        var specialTask = CreateTask(HairLevel1, taskNumber: 1);
        specialTask.BoardTaskType = BoardTaskType.Special;
        // The one Hair1 completes each task when seen alone, but the total counts it once for two
        // wanted items, which gives 0.5. The special task must be missing from the ordinary
        // places.
        Player.BoardTask.ActiveTasks = [specialTask, CreateTask(HairLevel1, taskNumber: 2)];
        ReplaceBoardItems(HairLevel1);
        AssertTaskProgress(total: 0.5f, progressByTaskNumber: new() { [2] = 1 }, specialTask: (Number: 1, Progress: 1));
    }

    [Fact]
    public void OnlySixOrdinaryTasksAreReported()
    {
        const int ReportedTasks = 6;
        // Seven tasks are created, one more than there are places. The seventh must be left out
        // instead of taking a place meant for another kind.
        Player.BoardTask.ActiveTasks = [.. Enumerable.Range(1, ReportedTasks + 1).Select(number => CreateTask(HairLevel1, number))];
        ReplaceBoardItems();

        AssertTaskProgress(total: 0, Enumerable.Range(1, ReportedTasks).ToDictionary(number => number, _ => 0f));
    }

    private void ReplaceBoardItems(params string[] itemCodes)
    {
        // All positions are emptied first, so nothing from the start of the game can count.
        // Calling the method without codes leaves an empty board.
        Player.Positions.ForEach(position => position.Item = null);
        foreach (var (index, item) in itemCodes.Index())
            Player.Positions[index].Item = CreateItem(item);
    }

    private static ItemEntity CreateItem(string itemCode)
    {
        var item = ItemKeyConverter.ParseItemInfo(itemCode);
        return new() { SetID = item.SetID, Level = item.Level };
    }

    /// <param name="total">The progress of all tasks together.</param>
    /// <param name="progressByTaskNumber">The progress of each ordinary task that is reported, by the number of the task.</param>
    private void AssertTaskProgress(
        float total,
        Dictionary<int, float> progressByTaskNumber,
        (int Number, float Progress)? specialTask = null
    )
    {
        // Six places are for ordinary tasks, and one for each other kind.
        const int Places = 9,
            PlaceOfSpecialTask = 7;
        // Places that are not filled stay null, and string.Join writes them as empty text. The
        // result therefore has nine places and eight commas, however few tasks there are.
        var (numbers, progresses) = (new string[Places], new string[Places]);
        // Places are given in the order in which the dictionary is written, so a test must list
        // its tasks in the order of the active tasks.
        foreach (var (place, (number, progress)) in progressByTaskNumber.Index())
            (numbers[place], progresses[place]) = ($"{number}", $"{progress:0.000}");
        if (specialTask is { } special)
            (numbers[PlaceOfSpecialTask], progresses[PlaceOfSpecialTask]) = ($"{special.Number}", $"{special.Progress:0.000}");

        var reported = ActiveTaskProgress.Calculate(Player);
        Assert.Equal(total, reported.TotalProgress);
        Assert.Equal(string.Join(',', numbers), reported.TaskNumbersText);
        Assert.Equal(string.Join(',', progresses), reported.TaskProgressText);
    }

    [Fact]
    public void ShopReportsSayWhetherATaskWantsTheBoughtItem()
    {
        // The Hair4 is wanted itself. The Hair2 is not, but it shares its set with wanted items,
        // and the makeup item shares nothing.
        var tasks = new[] { CreateTask(HairLevel1, taskNumber: 1), CreateTask(HairLevel4, taskNumber: 2) };
        Assert.Equal("active_task_item_match", DescribeMatchOfBoughtItem(HairLevel4));
        Assert.Equal("active_task_item_set_match", DescribeMatchOfBoughtItem(HairLevel2));
        Assert.Equal("no_match", DescribeMatchOfBoughtItem(MakeupLevel1));

        string DescribeMatchOfBoughtItem(string item) =>
            ShopReports.DescribeHowItemMatchesTasks(ItemKeyConverter.ParseItemInfo(item), tasks);
    }

    [Fact]
    public void ADeeplinkCanSetTheEnvironmentAndTheMediaSource()
    {
        var link = OpenDeeplink("?env=qa&qr_tester_media=qr_tester_rew");
        Assert.Equal("qa", link.ConfigEnvironmentName);
        Assert.Equal("qr_tester_rew", link.MediaSourceOverride);
    }

    [Fact]
    public void TheLastValueOfARepeatedDeeplinkParameterCountsEvenIfItIsInvalid()
    {
        Assert.Equal("prod", OpenDeeplink("?env=dev&env=prod").ConfigEnvironmentName);
        const string NoEnvironment = "";
        // The invalid last value also cancels the valid "dev" before it, so the link does not fall
        // back to an earlier value.
        Assert.Equal(NoEnvironment, OpenDeeplink("?env=dev&env=unknown").ConfigEnvironmentName);
    }

    /// <summary>
    /// After the first question mark, a second one is ordinary text, so "a" has the value
    /// "1?env=dev" and there is no "env". The first argument only explains a failed assertion.
    /// </summary>
    [Theory]
    [InlineData("unknown environment", "?env=staging")]
    [InlineData("name in capital letters", "?ENV=dev")]
    [InlineData("second question mark", "?a=1?env=dev")]
    [InlineData("no value, and an unknown media source", "?env&qr_tester_media=x")]
    public void InvalidDeeplinkParametersAreIgnored(string mistake, string query)
    {
        var link = OpenDeeplink(query);
        Assert.True(link.ConfigEnvironmentName == "", mistake);
        Assert.True(link.MediaSourceOverride == "", mistake);
    }

    [Fact]
    public void ATransactionIdIsReportedInPartsOf100Characters()
    {
        // 250 characters fill two parts and leave 50 for the third, so the last part must be
        // shorter and not cause an exception.
        string id = new('x', 100 + 100 + 50);
        Assert.Equal([100, 100, 50], Enumerable.Range(0, 3).Select(part => PurchaseReports.GetTransactionIdPart(id, part).Length));
        Assert.Equal("", PurchaseReports.GetTransactionIdPart("", 0));
    }

    /// <summary>
    /// Only two multipliers have been used. The others must still appear with "0", so the report
    /// has the same keys each time, and the numbers are written as text.
    /// </summary>
    [Fact]
    public void SpentEnergyIsReportedSeparatelyForEachEnergyMultiplier() =>
        Assert.Equal(
            """{"x1":"35","x2":"8","x4":"0","x8":"0","x16":"0"}""",
            TechnicalReports.BuildSpentEnergyJson(new() { [1] = 35, [2] = 8 })
        );

    /// <summary>
    /// Codes joined by "+" each become a goal of their own. Naming the same item twice therefore
    /// creates two goals, and each needs an item.
    /// </summary>
    private static CustomerTask CreateTask(string wantedItemCodes, int taskNumber) =>
        new(
            taskNumber,
            preCondition: false,
            0,
            [.. wantedItemCodes.Split('+').Select(ItemKeyConverter.ParseItemInfo).Select(kind => new TaskGoal(kind.SetID, kind.Level, 1))],
            0,
            0,
            0
        )
        {
            BoardTaskType = BoardTaskType.Default,
        };

    private static DeeplinkController OpenDeeplink(string query)
    {
        // The address is set before Initialize is called, because that call evaluates it. No game
        // start is needed to read the parameters.
        AppSettings.SettingOverridesByName["LaunchAddress"] = "ribbonroom://open" + query;
        var link = new DeeplinkController();
        link.Initialize();
        return link;
    }
}
